#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/Vertex.h"

namespace engine {

class Texture;

/// The part of a texture that a particle shows.
struct ParticleFrame {
    /// The parameters mean the same as in SpriteFrame. Without a texture, `rect` counts as the whole of one.
    ParticleFrame(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                  const Size& untrimmedSize);

    // The image's extent from a particle's centre, in units of half the particle's size. It is less than 1 on
    // a side where a transparent border was trimmed.
    float left;
    float right;
    float bottom;
    float top;

    Tex2F topLeft;
    Tex2F bottomLeft;
    Tex2F topRight;
    Tex2F bottomRight;
};

}  // namespace engine
