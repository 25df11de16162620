#pragma once

#include "engine/math/Mat4.h"
#include "engine/render/Vertex.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/render/ParticleSystemRendererData.h"

namespace OPX {

/// What the quads of one system have in common during a frame.
struct ParticleSystemGeomConstInputData {
    /// Takes the particles' positions to the world.
    engine::Mat4 world;
    /// The scale of the quads on each axis of the world.
    engine::Vec3 scale{1, 1, 1};
    /// Where the viewer is. Stretched particles turn their faces to it.
    engine::Vec3 eye;

    /// The picture of a system without texture animation.
    const OPX_PARTICLEQUAD_VERTEX_INFO* vertexInfo;
    /// Whether the quads take the pictures' shapes. Otherwise they are squares.
    bool useVertexInfo = false;
    /// Whether the texture animation goes through `m_Frames`, or through the tiles of the whole texture.
    bool isFrameAnimation = false;
    /// The columns and rows of tiles, at least 1 each.
    int tilesX = 1;
    int tilesY = 1;
};

/// Writes one quad in world coordinates for each particle. `quads` must have room for them. Writes nothing if
/// the mode is RenderNothing.
void GenerateParticleGeometry(engine::Quad* quads, const ParticleSystemGeomConstInputData& input,
                              const ParticleSystemRendererData& renderer,
                              const ParticleSystemParticles& particles,
                              const ParticleSystemParticlesTempData& tempData);

}  // namespace OPX
