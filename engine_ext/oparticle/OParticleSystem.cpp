#include "engine_ext/oparticle/OParticleSystem.h"

#include "engine/base/Log.h"

namespace OPX {

OParticleSystem* OParticleSystem::create() {
    return engine::create<OParticleSystem>();
}

bool OParticleSystem::init() {
    static bool isTold = false;
    if (!isTold) {
        isTold = true;
        engine::log("Modular particle systems do not play yet");
    }
    return Node::init();
}

}  // namespace OPX
