/*
 * Draws random integers from one Mersenne Twister that is created on first use.
 */
#include "engine/math/Random.h"

#include <algorithm>
#include <cstdlib>
#include <random>

namespace engine {
namespace {

std::mt19937& generator() {
    // This takes one number from rand() even if the first caller is seedRandom().
    static std::mt19937 shared{static_cast<uint32_t>(std::rand())};
    return shared;
}

}  // namespace

int32_t randomInRange(int32_t lowest, int32_t highest) {
    // The distribution requires low <= high, so the bounds may come in either order: 5 and 2 draw
    // from 2 to 5.
    const auto [low, high] = std::minmax(lowest, highest);
    return std::uniform_int_distribution<int32_t>(low, high)(generator());
}

void seedRandom(uint32_t seed) {
    generator().seed(seed);
}

}  // namespace engine
