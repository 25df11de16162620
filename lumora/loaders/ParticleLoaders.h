/*
 * Declares the loaders of two quad particle systems, whose constructors install the property
 * tables while LoaderOf supplies the rest of the behavior.
 */
#pragma once

#include "engine/particle/ParticleSystemQuad.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

class ParticleSystemQuadLoader : public LoaderOf<engine::ParticleSystemQuad> {
public:
    ParticleSystemQuadLoader();
};

class PyrelEngineParticleSystemQuadLoader : public LoaderOf<PyrelEngineParticleSystemQuad> {
public:
    PyrelEngineParticleSystemQuadLoader();
};

}  // namespace lumora
