#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/Vertex.h"

namespace engine {

/// Maps points of an image to texture coordinates, including for an image that is stored rotated.
class TextureMapping {
public:
    /// Takes `rect` in SpriteFrame's convention: measured from the upper left corner, with
    /// the unrotated size.
    TextureMapping(const Rect& rect, bool rotated, const Size& textureSize) {
        if (textureSize.width <= 0 || textureSize.height <= 0)
            return;
        const Tex2F corner{rect.origin.x / textureSize.width, rect.origin.y / textureSize.height};
        if (rotated) {
            // Rotated clockwise, the image's top edge is on the right and runs downwards.
            origin_ = {corner.u + rect.size.height / textureSize.width, corner.v};
            across_ = {0, rect.size.width / textureSize.height};
            down_ = {-rect.size.height / textureSize.width, 0};
        } else {
            origin_ = corner;
            across_ = {rect.size.width / textureSize.width, 0};
            down_ = {0, rect.size.height / textureSize.height};
        }
    }

    /// Returns the texture coordinates of a point. `x` runs rightwards and `y` downwards, both from 0 to 1.
    Tex2F at(float x, float y) const {
        return {origin_.u + across_.u * x + down_.u * y, origin_.v + across_.v * x + down_.v * y};
    }

private:
    Tex2F origin_;
    Tex2F across_;
    Tex2F down_;
};

}  // namespace engine
