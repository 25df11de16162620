#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/Vertex.h"

namespace engine {

/// Where the points of a picture stand in its texture, also when the picture is stored turned.
class TextureMapping {
public:
    /// The picture's place as sprite frames give it: upper left corner based, unrotated size.
    TextureMapping(const Rect& rect, bool rotated, const Size& textureSize) {
        if (textureSize.width <= 0 || textureSize.height <= 0)
            return;
        const Tex2F corner{rect.origin.x / textureSize.width, rect.origin.y / textureSize.height};
        if (rotated) {
            // Turned clockwise: the top edge stands on the right and runs downwards.
            origin_ = {corner.u + rect.size.height / textureSize.width, corner.v};
            across_ = {0, rect.size.width / textureSize.height};
            down_ = {-rect.size.height / textureSize.width, 0};
        } else {
            origin_ = corner;
            across_ = {rect.size.width / textureSize.width, 0};
            down_ = {0, rect.size.height / textureSize.height};
        }
    }

    /// `x` runs rightwards and `y` downwards through the picture, both from 0 to 1.
    Tex2F at(float x, float y) const {
        return {origin_.u + across_.u * x + down_.u * y, origin_.v + across_.v * x + down_.v * y};
    }

private:
    Tex2F origin_;
    Tex2F across_;
    Tex2F down_;
};

}  // namespace engine
