#pragma once

#include <cstddef>
#include <utility>
#include <vector>

#include "engine/render/Vertex.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/render/ParticleSort.h"
#include "engine_ext/oparticle/render/ParticleSystemRendererData.h"

namespace OPX {

class OParticleSystem;

/// Turns the particles of one system into quads.
class ParticleSystemRenderer {
public:
    /// Writes one quad in world coordinates for each of the system's particles to the start of `quads`, which
    /// grows if necessary. Returns their number, which is 0 if the settings hide the particles. The system's
    /// particles are reordered if the settings ask for it.
    size_t Render(OParticleSystem& system, std::vector<engine::Quad>& quads);

    /// Draws quads with the current shader program.
    void DrawQuads(const std::vector<engine::Quad>& quads, size_t count) const;

    ParticleSystemRendererData data;

    /// Gives all settings their defaults. The pictures of an animation stay, and so does the scale, which
    /// belongs to the system.
    void Reset() { data = {.m_Frames = std::move(data.m_Frames)}; }
    float GetSortingFudge() const { return data.m_SortingFudge; }

private:
    // Kept from frame to frame to reuse the memory.
    ParticleSystemParticlesTempData tempData_;
    std::vector<ParticleSort> order_;
};

}  // namespace OPX
