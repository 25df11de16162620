#pragma once

#include <vector>

#include "engine/particle/ParticleEmitter.h"
#include "engine/render/RenderCommand.h"

namespace engine {

/// One quad for each particle of a system, all showing the same part of a texture.
class ParticleQuads {
public:
    /// Makes room for that many particles; what was there is lost.
    void allocate(size_t capacity);

    /// What the quads show from the next update on. The rectangle is told as sprite frames tell it.
    void setTextureRect(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                        const Size& untrimmedSize);

    void update(const ParticleEmitter& system, const ParticleData& particles, size_t count);
    void draw(Renderer* renderer, const ParticleEmitter& system, size_t count, const Mat4& transform,
              uint32_t flags);

    const std::vector<Quad>& getQuads() const { return quads_; }

private:
    std::vector<Quad> quads_;
    QuadCommand command_;

    // How far the picture reaches from a particle's middle, in halves of its size: less than 1 where a
    // transparent border was trimmed off.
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
