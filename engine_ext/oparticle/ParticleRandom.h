#pragma once

#include <bit>
#include <cstdint>

namespace OPX {

/// A stream of random numbers that repeats for the same seed. A module that needs the same numbers for a
/// particle in every frame seeds a stream with the particle's `randomSeed` plus an offset of its own.
class ParticleRandom {
public:
    constexpr explicit ParticleRandom(uint32_t seed = 0)
        : x_(seed), y_(successor(x_)), z_(successor(y_)), w_(successor(z_)) {}

    constexpr uint32_t next() {
        const uint32_t t = x_ ^ (x_ << 11);
        x_ = y_;
        y_ = z_;
        z_ = w_;
        w_ = w_ ^ (w_ >> 19) ^ t ^ (t >> 8);
        return w_;
    }
    /// Returns a number from 0 to 1, both included.
    constexpr float nextFloat() { return toFloat(next()); }

    /// Convert the result of next(), for callers that need one draw in two forms.
    static constexpr float toFloat(uint32_t draw) {
        return static_cast<float>(draw & 0x7FFFFF) * std::bit_cast<float>(0x34000001);
    }
    static constexpr uint8_t toByte(uint32_t draw) { return static_cast<uint8_t>(draw >> 15); }

private:
    static constexpr uint32_t successor(uint32_t word) { return word * 1812433253 + 1; }

    uint32_t x_;
    uint32_t y_;
    uint32_t z_;
    uint32_t w_;
};

/// Returns the seed for the next system whose settings name none: 4920 at first, then one more each time.
uint32_t GetGlobalRandomSeed();

}  // namespace OPX
