#pragma once

#include "engine/actions/ActionColor.h"

namespace engine {
class Label;
}

namespace lumora {

/// Returns the label at index `number` of a LabelPlus, or null for another node type or an invalid index.
engine::Label* getStackedLabel(engine::Node* node, int number);

/// Fades one label of a LabelPlus, starting from the opacity of the LabelPlus itself.
class LabelPlusOpacityAction : public engine::FadeTo {
public:
    static LabelPlusOpacityAction* create(float duration, uint8_t opacity, int number);
    bool init(float duration, uint8_t opacity, int number);
    LabelPlusOpacityAction* clone() const override { return create(duration_, end_, number_); }
    void update(float progress) override;

private:
    int number_ = 0;
};

/// Tints one label of a LabelPlus, starting from the colour of the LabelPlus itself.
class LabelPlusColorAction : public engine::TintTo {
public:
    static LabelPlusColorAction* create(float duration, engine::Color3B color, int number);
    bool init(float duration, engine::Color3B color, int number);
    LabelPlusColorAction* clone() const override { return create(duration_, end_, number_); }
    void update(float progress) override;

private:
    int number_ = 0;
};

}  // namespace lumora
