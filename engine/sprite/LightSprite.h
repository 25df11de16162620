#pragma once

#include "engine/math/Color.h"
#include "engine/sprite/Sprite.h"

namespace engine {

/// A light that normal-mapped shaders read: it stands above the plane of the pictures.
class LightSprite : public Sprite {
public:
    /// Null when there is no such picture.
    static LightSprite* create(const std::string& file) {
        auto* light = engine::create<LightSprite>();
        return light->initWithFile(file) ? light : nullptr;
    }

    /// Points above the plane.
    float height = 50;
    Color4F diffuse;
    Color4F ambient;
};

}  // namespace engine
