#pragma once

#include "engine/math/Color.h"
#include "engine/sprite/Sprite.h"

namespace engine {

/// A light source for normal-mapped shaders, positioned above the plane of the sprites.
class LightSprite : public Sprite {
public:
    /// Returns null if the image cannot be loaded.
    static LightSprite* create(const std::string& file) {
        auto* light = engine::create<LightSprite>();
        return light->initWithFile(file) ? light : nullptr;
    }

    /// The height above the plane, in points.
    float height = 50;
    Color4F diffuse;
    Color4F ambient;
};

}  // namespace engine
