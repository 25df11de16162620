/*
 * Moves the cycle's clock, which stops at the end or starts over.
 */
#include "engine_ext/oparticle/ParticleSystemState.h"

#include <algorithm>

namespace OPX {

void ParticleSystemState::Tick(const ParticleSystemReadOnlyState& readOnlyState, float dt) {
    t += dt;
    if (!readOnlyState.looping) {
        t = std::min(t, readOnlyState.lengthInSec);
    } else if (t > readOnlyState.lengthInSec) {
        // Keeps the overshoot: 5.25 in a 5-second cycle becomes 0.25.
        t -= readOnlyState.lengthInSec;
        ++numLoops;
    }
}

}  // namespace OPX
