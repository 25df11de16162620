/*
 * Connects widgets to their stored images, settings and event handlers. The constructors register
 * tables whose setters often come from helpers: loadEach() spreads a frame set over several image
 * functions, while makeListener() and makeEditBoxCallback() turn a handler's target and name into
 * a callable. Both edit box events are stored in one ORVEditBoxDelegate, which delegateOf() finds
 * or installs. Some handlers are overridden to filter or redirect a property before the usual
 * handling.
 */
#include "lumora/loaders/WidgetLoaders.h"

#include <memory>

#include "engine/math/WholeNumber.h"
#include "engine/ui/Slider.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/SelectorLookup.h"

namespace lumora {
namespace {

using namespace kind;
using engine::CheckBox;
using engine::Slider;
using engine::TextureSource;
using engine::Widget;

// Resource types other than SpriteFrame are treated as files.
TextureSource sourceOf(const FramePath& frame) {
    return frame.resourceType == FramePath::ResourceType::SpriteFrame ? TextureSource::SpriteFrame
                                                                      : TextureSource::File;
}

/// Returns a setter that passes each image of a frame set to the function at the same index in `loads`. If
/// the set is shorter, the widget's remaining images are unchanged.
template <typename T>
auto loadEach(
    std::initializer_list<void (T::*)(const std::string&, TextureSource, const std::string&)> loads) {
    // The list is copied into a vector because the elements of an initializer_list end with the
    // call, while the returned setter lives on in a static table.
    return [loads = std::vector(loads)](T& node, const std::vector<FramePath>& frames) {
        // With three functions and two frames, i takes the values 0 and 1 and the third function
        // is not called. Frames beyond the last function are ignored in the same way.
        for (size_t i = 0; i < std::min(loads.size(), frames.size()); ++i)
            (node.*loads[i])(frames[i].path, sourceOf(frames[i]), frames[i].sheet);
    };
}

/// Returns a listener that calls the game's handler with the widget and the event type, or an empty function
/// if the handler's name cannot be resolved.
template <typename Event>
std::function<void(engine::RefCounted*, Event)> makeListener(
    const ORVReader& reader, const CallbacksData& callbacks,
    WidgetSelector (ORVSelectorResolver::*resolve)(engine::RefCounted*, const char*)) {
    // The `resolve` argument selects the resolver's method, so the same template serves check
    // boxes and sliders.
    const WidgetSelector selector = findSelector(reader, callbacks.target, callbacks.name, resolve);
    if (!selector)
        return nullptr;
    // WidgetSelector is one type for different widgets, so the handler receives the event as an
    // integer instead of the widget's own enum.
    return [call = bindSelector(callbacks.target, selector)](engine::RefCounted* sender, Event event) {
        call(sender, static_cast<int>(event));
    };
}

ORVEditBoxDelegate::Callback makeEditBoxCallback(const ORVReader& reader, const CallbacksData& callbacks) {
    const EditBoxSelector selector = findSelector(reader, callbacks.target, callbacks.name,
                                                  &ORVSelectorResolver::onResolveORVUIEditBoxSelector);
    // The explicit Callback gives the conditional a common type, to which nullptr converts as an
    // empty function.
    return selector ? ORVEditBoxDelegate::Callback(bindSelector(callbacks.target, selector)) : nullptr;
}

/// Returns the box's ORVEditBoxDelegate, installing a new one if it has none.
ORVEditBoxDelegate& delegateOf(ORVEditBox& box) {
    // The cast also gives null for a delegate of another class, which is then replaced below.
    if (ORVEditBoxDelegate* const delegate = dynamic_cast<ORVEditBoxDelegate*>(box.getDelegate()))
        return *delegate;
    auto delegate = std::make_unique<ORVEditBoxDelegate>();
    // The reference must be taken before the move, since the local pointer is empty afterwards.
    ORVEditBoxDelegate& view = *delegate;
    box.setDelegate(std::move(delegate));
    return view;
}

}  // namespace

WidgetLoader::WidgetLoader() {
    // The setting is stored as an integer: 0 turns it off, and another number, such as 1 or 2,
    // turns it on.
    static const PropertiesOf<Widget> properties{
        {integerLabeled, "bright", [](Widget& widget, int bright) { widget.setBright(bright != 0); }},
    };
    use(properties);
}

void WidgetLoader::onHandlePropTypeCallbacks(engine::Node* node, engine::Node* parent,
                                             const std::string& name, const CallbacksData* callbacks,
                                             ORVReader* reader) {
    // A null pointer ends here, and the property is not passed on at all.
    if (callbacks)
        NodeLoader::onHandlePropTypeCallbacks(node, parent, name, callbacks, reader);
}

AbstractCheckButtonLoader::AbstractCheckButtonLoader() {
    // The order of the functions is the order of the images in the stored set. For backgrounds,
    // index 0 is the normal image, 1 the selected one and 2 the disabled one. For frontCross,
    // index 0 is the cross and 1 the disabled cross.
    static const PropertiesOf<CheckBox> properties{
        {frameSet, "backgrounds",
         loadEach<CheckBox>({&CheckBox::loadBackgroundTexture, &CheckBox::loadSelectedBackgroundTexture,
                             &CheckBox::loadDisabledBackgroundTexture})},
        {frameSet, "frontCross",
         loadEach<CheckBox>({&CheckBox::loadCrossTexture, &CheckBox::loadDisabledCrossTexture})},
        {check, "isSelected", &CheckBox::setSelected},
    };
    use(properties);
}

CheckBoxLoader::CheckBoxLoader() {
    // The setter dereferences both pointers, so neither the callbacks nor the reader may be null.
    // If the handler's name cannot be resolved, the box is given an empty listener.
    static const PropertiesOf<CheckBox> properties{
        {callbacks, "clickEvent",
         [](CheckBox& box, const CallbacksData* callbacks, const ORVReader* reader) {
             box.setEventListener(makeListener<CheckBox::EventType>(
                 *reader, *callbacks, &ORVSelectorResolver::onResolveORVUICheckBoxSelector));
         }},
    };
    use(properties);
}

SliderLoader::SliderLoader() {
    // In the bar set, index 0 is the bar and index 1 the progress bar. The valueEvent setter needs
    // a reader and callbacks that are not null.
    static const PropertiesOf<Slider> properties{
        {frameSet, "bar", loadEach<Slider>({&Slider::loadBarTexture, &Slider::loadProgressBarTexture})},
        {frameSet, "ball",
         [](Slider& slider, const std::vector<FramePath>& frames) {
             // The first frame serves for all three ball images, and further frames are ignored.
             // An empty set leaves the ball unchanged.
             if (!frames.empty()) {
                 const std::string& path = frames[0].path;
                 slider.loadBallTextures(path, path, path, sourceOf(frames[0]), frames[0].sheet);
             }
         }},
        {percent, "percent", &Slider::setPercent},
        {callbacks, "valueEvent",
         [](Slider& slider, const CallbacksData* callbacks, const ORVReader* reader) {
             slider.setEventListener(makeListener<Slider::EventType>(
                 *reader, *callbacks, &ORVSelectorResolver::onResolveORVUISliderSelector));
         }},
    };
    use(properties);
}

engine::Node* SliderLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    Slider* const slider = Slider::create();
    // This is turned off at creation, before the property setters load the bar and ball textures.
    slider->setSizeFollowsTexture(false);
    return slider;
}

void SliderLoader::onHandlePropTypePercent(engine::Node* node, engine::Node* parent, const std::string& name,
                                           int value, ORVReader* reader) {
    // A percent property with another name is handled as a check under that same name: 0 becomes
    // false, and another value, such as 100, becomes true.
    if (name == "percent") {
        WidgetLoader::onHandlePropTypePercent(node, parent, name, value, reader);
    } else {
        WidgetLoader::onHandlePropTypeCheck(node, parent, name, value != 0, reader);
    }
}

EditBoxLoader::EditBoxLoader() {
    // The fontSize value arrives as a float and goes through toInt() before it is set. The
    // background set has a single function, so only its first frame is used.
    static const PropertiesOf<ORVEditBox> properties{
        {string, "text", &ORVEditBox::setText},
        {string, "placeHolder", &ORVEditBox::setPlaceHolder},
        {fontTTF, "fontName", &ORVEditBox::setFontName},
        {floatScale, "fontSize",
         [](ORVEditBox& box, float fontSize) { box.setFontSize(engine::toInt(fontSize)); }},
        {color4, "fontColor", &ORVEditBox::setFontColor},
        {integer, "maxLength", &ORVEditBox::setMaxLength},
        {integerLabeled, "inputMode", &ORVEditBox::setInputMode},
        {check, "password",
         [](ORVEditBox& box, bool isPassword) {
             // The flag is only set here. A value of false leaves the box's input flag as it is.
             if (isPassword)
                 box.setInputFlag(ORVEditBox::passwordFlag);
         }},
        {frameSet, "background", loadEach<ORVEditBox>({&ORVEditBox::loadBackgroundTexture})},
        {floatValue, "insetLeft", &ORVEditBox::setInsetLeft},
        {floatValue, "insetTop", &ORVEditBox::setInsetTop},
        {floatValue, "insetRight", &ORVEditBox::setInsetRight},
        {floatValue, "insetBottom", &ORVEditBox::setInsetBottom},
        {callbacks, "textChangedEvent",
         [](ORVEditBox& box, const CallbacksData* callbacks, const ORVReader* reader) {
             // The textChangedEvent and returnEvent setters may run in either order: the first
             // installs the delegate and the second finds it again, so neither callback is lost. A
             // name that cannot be resolved stores an empty callback.
             delegateOf(box).setTextChangeEvent(makeEditBoxCallback(*reader, *callbacks));
         }},
        {callbacks, "returnEvent",
         [](ORVEditBox& box, const CallbacksData* callbacks, const ORVReader* reader) {
             delegateOf(box).setReturnEvent(makeEditBoxCallback(*reader, *callbacks));
         }},
    };
    use(properties);
}

}  // namespace lumora
