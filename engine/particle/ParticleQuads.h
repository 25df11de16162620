#pragma once

#include <span>
#include <vector>

#include "engine/particle/ParticleEmitter.h"
#include "engine/particle/ParticleFrame.h"
#include "engine/render/RenderCommand.h"

namespace engine {

/// What the particles of a system look like, apart from their place, rotation and colour. The arrays have one
/// number for each particle.
struct ParticleShapes {
    /// The images that the particles can show. Without any, the quads have no area.
    std::span<const ParticleFrame> frames;
    const float* width = nullptr;
    const float* height = nullptr;
    /// Indices into `frames`, which are clamped. Null to show the first frame.
    const float* frameIndex = nullptr;
    /// The z coordinates. Null for 0.
    const float* depth = nullptr;
};

/// One quad for each particle of a system.
class ParticleQuads {
public:
    /// Allocates quads for `capacity` particles, discarding the previous ones.
    void allocate(size_t capacity);

    void update(const ParticleEmitter& system, const ParticleData& particles, const ParticleShapes& shapes,
                size_t count);
    void draw(Renderer* renderer, const ParticleEmitter& system, size_t count, const Mat4& transform,
              uint32_t flags);

    const std::vector<Quad>& getQuads() const { return quads_; }

private:
    std::vector<Quad> quads_;
    QuadCommand command_;
};

}  // namespace engine
