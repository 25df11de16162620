#include "engine_ext/resources/ResourceCipher.h"

#include <array>
#include <numeric>
#include <utility>

// This resembles the well-known stream ciphers with a 256-byte state, but produces a different keystream: `j`
// keeps its value from the key setup, and the first byte uses index 0. Every existing package depends on
// these differences.
void applyResourceCipher(std::string_view key, uint8_t* data, size_t length) {
    if (key.empty())
        return;
    std::array<uint8_t, 256> state;
    std::iota(state.begin(), state.end(), uint8_t(0));
    uint8_t j = 0;
    for (size_t i = 0; i < state.size(); i++) {
        j = static_cast<uint8_t>(j + state[i] + static_cast<uint8_t>(key[i % key.size()]));
        std::swap(state[i], state[j]);
    }
    for (size_t n = 0; n < length; n++) {
        const uint8_t i = static_cast<uint8_t>(n);
        j = static_cast<uint8_t>(j + state[i]);
        std::swap(state[i], state[j]);
        data[n] ^= state[static_cast<uint8_t>(state[i] + state[j])];
    }
}
