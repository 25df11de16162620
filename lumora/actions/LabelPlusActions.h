#pragma once

#include "engine/actions/ActionColor.h"

namespace engine {
class Label;
}

namespace lumora {

/// The label of that number in a LabelPlus; null for other nodes and numbers.
engine::Label* getStackedLabel(engine::Node* node, int number);

/// Fades one label of a LabelPlus, from the opacity that the whole node has.
class LabelPlusOpacityAction : public engine::FadeTo {
public:
    static LabelPlusOpacityAction* create(float duration, uint8_t opacity, int number);
    bool init(float duration, uint8_t opacity, int number);
    LabelPlusOpacityAction* clone() const override { return create(duration_, end_, number_); }
    void update(float progress) override;

private:
    int number_ = 0;
};

/// The same for its colour.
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
