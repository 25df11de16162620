#pragma once

#include <cstdint>

namespace engine {

/// Returns a random integer from `lowest` to `highest` inclusive. All callers share one generator, which is
/// independent of C's rand(). Main thread only.
int32_t randomInRange(int32_t lowest, int32_t highest);

/// Seeds the generator, which makes the following numbers repeatable. Without a seed they differ
/// on every run.
void seedRandom(uint32_t seed);

}  // namespace engine
