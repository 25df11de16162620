#pragma once

#include "engine/sprite/LayerColor.h"

namespace engine {

/// A layer filled with a linear gradient between two colours, from edge to edge. The node's own colour and
/// opacity tint both colours.
class LayerGradient : public LayerColor {
public:
    /// Creates a top-to-bottom gradient whose colours are both black.
    static LayerGradient* create();
    static LayerGradient* create(Color4B start, Color4B end, Vec2 vector = {0, -1});

    bool init() override;

    void setStartColor(Color3B color) { start_ = toColor4B(color, start_.a); }
    void setEndColor(Color3B color) { end_ = toColor4B(color, end_.a); }
    void setStartOpacity(uint8_t opacity) { start_.a = opacity; }
    void setEndOpacity(uint8_t opacity) { end_.a = opacity; }
    Color3B getStartColor() const { return {start_.r, start_.g, start_.b}; }
    Color3B getEndColor() const { return {end_.r, end_.g, end_.b}; }
    uint8_t getStartOpacity() const { return start_.a; }
    uint8_t getEndOpacity() const { return end_.a; }

    /// Sets the direction from the start colour to the end colour. The vector's length does not matter.
    void setVector(Vec2 vector) { vector_ = vector; }
    Vec2 getVector() const { return vector_; }

protected:
    Color4F colorAt(Vec2 corner) const override;

private:
    Color4B start_{0, 0, 0, 255};
    Color4B end_{0, 0, 0, 255};
    Vec2 vector_{0, -1};
};

}  // namespace engine
