/*
 * Describes the properties of controls and buttons as tables that pair a value kind and a stored
 * name with a setter. Each constructor builds its table once, as a static shared by all loaders of
 * that class, and registers it with use(). The ControlLoader constructor runs before those of the
 * button loaders, so the common control properties are registered first. Where a stored value does
 * not fit a setter directly, a small function or lambda in the table adapts it.
 */
#include "lumora/loaders/ControlLoaders.h"

#include "engine_ext/localization/LocalizationMgr.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/SelectorLookup.h"

namespace lumora {
namespace {

using namespace kind;
using engine::Control;
using engine::ControlButton;
using State = Control::State;

// The model is stored in any case, but the title changes only if the V2 model is not enabled. V2
// therefore wins in either order: read first, it blocks this title, and read second, it overwrites
// it.
void localizeTitle(ControlButton& button, const engine::LocalizationModel& model) {
    button.setLocalizationModel(model);
    if (model.enabled && !button.getLocalizationModelV2().enabled)
        button.setTitleForState(LocalizationMgr::getInstance()->getString(model), State::Normal);
}

void localizeTitleV2(ControlButton& button, const engine::LocalizationModelV2& model) {
    button.setLocalizationModelV2(model);
    if (model.enabled)
        button.setTitleForState(LocalizationMgrV2::getInstance()->getString(model), State::Normal);
}

/// Adds the properties for the button's appearance in one state. `number` is the suffix that identifies the
/// state in scene files.
void addLook(PropertiesOf<ControlButton>* properties, const std::string& number, State state) {
    // Turns a setter that takes a value and a state into one that takes only the value. Both
    // captures are by value, because the lambdas stay in the static table long after addLook() has
    // returned and references to its parameters would dangle.
    const auto inState = [state](auto setter) {
        return [state, setter](ControlButton& button, const auto& value) { (button.*setter)(value, state); };
    };
    properties->add({
        {string, "title|" + number, inState(&ControlButton::setTitleForState)},
        {fontTTF, "titleTTF|" + number, inState(&ControlButton::setTitleTTFForState)},
        {floatScale, "titleTTFSize|" + number, inState(&ControlButton::setTitleTTFSizeForState)},
        {color3, "titleColor|" + number, inState(&ControlButton::setTitleColorForState)},
        {spriteFrame, "backgroundSpriteFrame|" + number,
         [state](ControlButton& button, engine::SpriteFrame* frame) {
             // A null frame keeps the background that the button already has for this state.
             if (frame)
                 button.setBackgroundSpriteFrameForState(frame, state);
         }},
    });
}

PropertiesOf<ControlButton> makeButtonProperties() {
    PropertiesOf<ControlButton> properties{
        {check, "zoomOnTouchDown", &ControlButton::setZoomOnTouchDown},
        {floatValue, "scaleRatio", &ControlButton::setScaleRatio},
        {size, "preferedSize", &ControlButton::setPreferredSize},
        {point, "labelAnchorPoint", &ControlButton::setLabelAnchorPoint},
        {localization, "localization", localizeTitle},
        {localizationV2, "localizationV2", localizeTitleV2},
    };
    // The suffix becomes part of the name, so "title|2" sets the title of the highlighted state.
    addLook(&properties, "1", State::Normal);
    addLook(&properties, "2", State::Highlighted);
    addLook(&properties, "3", State::Disabled);
    return properties;
}

}  // namespace

ControlLoader::ControlLoader() {
    static const PropertiesOf<Control> properties{
        {check, "enabled", &Control::setEnabled},
        {check, "selected", &Control::setSelected},
        {blockControl, "ccControl",
         [](Control& control, const BlockControlData* handler) {
             // The selector is bound to the handler's target, and the same target is registered
             // with the control for the stored events.
             control.addTarget(handler->target, bindSelector(handler->target, handler->selector),
                               handler->controlEvents);
         }},
    };
    use(properties);
}

ControlButtonLoader::ControlButtonLoader() {
    static const PropertiesOf<ControlButton> properties = makeButtonProperties();
    use(properties);
}

ORVNodeButtonLoader::ORVNodeButtonLoader() {
    static const PropertiesOf<ORVNodeButton> properties{
        {check, "zoomOnTouchDown", &ORVNodeButton::setZoomOnTouchDown},
        {floatValue, "scaleRatio", &ORVNodeButton::setScaleRatio},
        {size, "preferedSize", &ORVNodeButton::setPreferredSize},
        {check, "swallowTouches", &ORVNodeButton::setSwallowsTouches},
        {check, "touchMoveCancel",
         [](ORVNodeButton& button, bool cancel) {
             // One setter takes both the flag and the distance, but the scene stores them as two
             // properties. Each lambda passes the current value of the other one along, so neither
             // overwrites what the other has set, whichever is read first.
             button.setTouchMovedCanceled(cancel, button.getTouchMoveCancelDistance());
         }},
        {floatValue, "touchMoveCancelDistance",
         [](ORVNodeButton& button, float distance) {
             button.setTouchMovedCanceled(button.isTouchMovedCanceled(), distance);
         }},
        {wise, "wiseOnTouchDown",
         [](ORVNodeButton& button, const WiseEventData& event) {
             button.setTouchDownAudioData(event.bankFile, event.eventName, event.params, event.flag);
         }},
        {wise, "wiseOnTouchUpInside",
         [](ORVNodeButton& button, const WiseEventData& event) {
             button.setTouchUpInsideAudioData(event.bankFile, event.eventName, event.params, event.flag);
         }},
    };
    use(properties);
}

}  // namespace lumora
