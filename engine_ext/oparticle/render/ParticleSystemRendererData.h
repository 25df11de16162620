#pragma once

#include <cstdint>
#include <vector>

#include "engine_ext/oparticle/ParticleQuadVertexInfo.h"

namespace OPX {

enum ParticleSystemRenderMode : int32_t {
    /// An upright picture that the particle's rotation turns.
    RenderBillboard,
    /// A picture that points, and is stretched, along the particle's velocity.
    RenderStretch,
    /// A picture that lies on the ground: the plane of the x and z axes.
    RenderHorizontalBillboard,
    /// A picture in the plane of the x and y axes.
    RenderVerticalBillboard,
    RenderNothing,
};

/// Which particles are drawn first, and therefore lie below the others.
enum ParticleSystemSortMode : int32_t {
    SortNone,
    /// Those with the lowest z.
    SortByDepth,
    SortYoungestFirst,
    SortOldestFirst,
};

/// How a particle system is drawn.
struct ParticleSystemRendererData {
    /// Whether materials get positions without z.
    bool m_Orthographic = false;
    /// A ParticleSystemRenderMode. Any other value counts as RenderNothing.
    int32_t m_RenderMode = RenderBillboard;
    /// A ParticleSystemSortMode. Any other value counts as SortNone.
    int32_t m_SortMode = SortNone;
    /// The length of stretched particles: `m_VelocityScale` for each unit of speed, plus `m_LengthScale` for
    /// each unit of size.
    float m_VelocityScale = 0;
    float m_LengthScale = 2;

    // Settings of the scene editor that do not affect drawing.
    float m_MaxParticleSize = 0.5f;
    float m_CameraVelocityScale = 0;
    float m_SortingFudge = 0;
    float m_NormalDirection = 1;

    /// The pictures of an animation that consists of sprite frames. The UV module maintains it.
    std::vector<OPX_PARTICLEQUAD_VERTEX_INFO> m_Frames;
};

}  // namespace OPX
