#include "lumora/actions/LabelPlusActions.h"

#include "engine/base/RefPtr.h"
#include "engine_ext/label/LabelPlus.h"

namespace lumora {

engine::Label* getStackedLabel(engine::Node* node, int number) {
    const LabelPlus* const labels = dynamic_cast<const LabelPlus*>(node);
    const bool exists = labels && number >= 0 && static_cast<size_t>(number) < labels->getLabelCount();
    return exists ? labels->getLabels().at(static_cast<size_t>(number)) : nullptr;
}

LabelPlusOpacityAction* LabelPlusOpacityAction::create(float duration, uint8_t opacity, int number) {
    return engine::create<LabelPlusOpacityAction>(duration, opacity, number);
}

bool LabelPlusOpacityAction::init(float duration, uint8_t opacity, int number) {
    number_ = number;
    return FadeTo::init(duration, opacity);
}

void LabelPlusOpacityAction::update(float progress) {
    if (engine::Label* const label = getStackedLabel(target_, number_))
        label->setOpacity(opacityAt(progress));
}

LabelPlusColorAction* LabelPlusColorAction::create(float duration, engine::Color3B color, int number) {
    return engine::create<LabelPlusColorAction>(duration, color, number);
}

bool LabelPlusColorAction::init(float duration, engine::Color3B color, int number) {
    number_ = number;
    return TintTo::init(duration, color);
}

void LabelPlusColorAction::update(float progress) {
    if (engine::Label* const label = getStackedLabel(target_, number_))
        label->setColor(colorAt(progress));
}

}  // namespace lumora
