/*
 * Gives each corner of the inherited quad a colour according to its position along a direction;
 * the shades between come from interpolation across the quad.
 */
#include "engine/sprite/LayerGradient.h"

#include <cmath>

namespace engine {

LayerGradient* LayerGradient::create() {
    return engine::create<LayerGradient>();
}

LayerGradient* LayerGradient::create(Color4B start, Color4B end, Vec2 vector) {
    LayerGradient* layer = create();
    if (layer) {
        layer->start_ = start;
        layer->end_ = end;
        layer->vector_ = vector;
    }
    return layer;
}

bool LayerGradient::init() {
    if (!LayerColor::init())
        return false;
    // White at full opacity is a neutral tint. The values set by LayerColor::init() would turn the
    // gradient black and invisible.
    setColor(Color3B::white);
    setOpacity(255);
    return true;
}

Color4F LayerGradient::colorAt(Vec2 corner) const {
    // Project the corner onto the vector: t is 0 at the rearmost corner and 1 at the foremost.
    const float length = std::fabs(vector_.x) + std::fabs(vector_.y);
    // For the vector (0, -1), a top corner gives 0.5 - 0.5 = 0 and a bottom corner 0.5 + 0.5 = 1.
    // A zero vector gives the start colour everywhere.
    const float t = length > 0 ? 0.5f + (corner - Vec2(0.5f, 0.5f)).dot(vector_) / length : 0;

    const Color4F from = toColor4F(start_), to = toColor4F(end_), tint = LayerColor::colorAt(corner);
    const auto mix = [t](float a, float b) { return a + (b - a) * t; };
    return {mix(from.r, to.r) * tint.r, mix(from.g, to.g) * tint.g, mix(from.b, to.b) * tint.b,
            mix(from.a, to.a) * tint.a};
}

}  // namespace engine
