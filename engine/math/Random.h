#pragma once

#include <cstdint>

namespace engine {

/// A whole number from `lowest` to `highest`, both included, from the generator that the engine's users
/// share. It is apart from C's rand(). Main thread only.
int32_t randomInRange(int32_t lowest, int32_t highest);

/// Makes the numbers that follow repeatable. Without it each run has numbers of its own.
void seedRandom(uint32_t seed);

}  // namespace engine
