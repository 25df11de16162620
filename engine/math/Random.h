#pragma once

#include <cstdint>

namespace engine {

/// Returns a random integer from `lowest` to `highest` inclusive. All callers share one generator, which is
/// separate from C's rand(). Main thread only.
int32_t randomInRange(int32_t lowest, int32_t highest);

/// Seeds the generator, which makes the following numbers repeatable. Without this call the generator takes
/// its seed from rand() on first use, so that one srand() decides all of a run's numbers.
void seedRandom(uint32_t seed);

}  // namespace engine
