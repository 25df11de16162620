/*
 * Counts up one process-wide number, so successive calls return different seeds.
 */
#include "engine_ext/oparticle/ParticleRandom.h"

namespace OPX {

uint32_t GetGlobalRandomSeed() {
    static uint32_t randomSeed = 4919;
    return ++randomSeed;
}

}  // namespace OPX
