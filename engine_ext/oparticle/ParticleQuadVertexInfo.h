#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/Vertex.h"

namespace engine {
class Texture;
}

namespace OPX {

/// Shape and texture coordinates of the quad that shows one picture.
struct OPX_PARTICLEQUAD_VERTEX_INFO {
    // Distances of the edges from the particle's centre, in units of half the untrimmed picture's width.
    float left = 1;
    float right = 1;
    float bottom = 1;
    float top = 1;
    engine::Tex2F uvBottomLeft;
    engine::Tex2F uvBottomRight;
    engine::Tex2F uvTopLeft;
    engine::Tex2F uvTopRight;

    /// Describes the part `rect` of `texture`; without a texture, `rect` has the size of the whole. The
    /// parameters mean the same as in SpriteFrame. `left` of the result is the left edge's position, so it is
    /// negative for a centred picture: change its sign to get the distance that drawing needs.
    static OPX_PARTICLEQUAD_VERTEX_INFO Create(const engine::Texture* texture, const engine::Rect& rect,
                                               bool rotated, engine::Vec2 offset,
                                               const engine::Size& untrimmedSize);
};

}  // namespace OPX
