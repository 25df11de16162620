#pragma once

#include "engine_ext/oparticle/ParticleSystemModule.h"

namespace OPX {

/// Would let the particles collide. There is nothing in their way, so the module has no settings, is never
/// enabled and changes nothing.
class CollisionModule : public ParticleSystemModule {};

}  // namespace OPX
