#pragma once

#include "engine_ext/oparticle/ParticleSystemModule.h"

namespace OPX {

/// Would let force fields of the scene act on the particles. There are none, so the module changes nothing.
class ExternalForcesModule : public ParticleSystemModule {
public:
    float multiplier = 1;
};

}  // namespace OPX
