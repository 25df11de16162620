#pragma once

#include <vector>

#include "engine/particle/ParticleEmitter.h"
#include "engine/render/RenderCommand.h"

namespace engine {

/// One quad for each particle of a system, all showing the same part of a texture.
class ParticleQuads {
public:
    /// Allocates quads for `capacity` particles, discarding the previous ones.
    void allocate(size_t capacity);

    /// Sets the part of the texture that the quads show from the next update on. The parameters mean the same
    /// as in SpriteFrame.
    void setTextureRect(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                        const Size& untrimmedSize);

    void update(const ParticleEmitter& system, const ParticleData& particles, size_t count);
    void draw(Renderer* renderer, const ParticleEmitter& system, size_t count, const Mat4& transform,
              uint32_t flags);

    const std::vector<Quad>& getQuads() const { return quads_; }

private:
    std::vector<Quad> quads_;
    QuadCommand command_;

    // The image's extent from a particle's centre, in units of half the particle's size. It is less than 1 on
    // a side where a transparent border was trimmed.
    float left_ = 0;
    float right_ = 0;
    float bottom_ = 0;
    float top_ = 0;
    Tex2F topLeft_;
    Tex2F bottomLeft_;
    Tex2F topRight_;
    Tex2F bottomRight_;
};

}  // namespace engine
