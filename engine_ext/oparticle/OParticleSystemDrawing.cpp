#include "engine_ext/oparticle/OParticleSystem.h"

namespace OPX {

void OParticleSystem::draw(engine::Renderer*, const engine::Mat4&, uint32_t) {}

}  // namespace OPX
