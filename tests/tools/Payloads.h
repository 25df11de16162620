/*
 * Undoes the steps of the scrambling in turn: extra characters, swapped pairs, base64, gzip.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/base/Base64.h"
#include "engine/base/Inflate.h"
#include "tests/tools/Gzip.h"

/// Reads a payload as the statistics server does.
inline std::string unscramble(const std::string& payload) {
    std::string encoded;
    for (size_t i = 0; i < payload.size(); i++) {
        // Drops the characters at 0, 11, 22 and so on, and turns the URL-safe base64 characters
        // back.
        if (i % 11 != 0)
            encoded += payload[i] == '-' ? '+' : payload[i] == '_' ? '/' : payload[i];
    }
    std::string ordered = encoded;
    // Swaps neighbours, "badc" to "abcd"; an odd length makes at() throw.
    for (size_t i = 0; i < encoded.size(); i++)
        ordered[i] = encoded.at(i ^ 1);
    const std::vector<uint8_t> packed = engine::decodeBase64(ordered);
    EXPECT_EQ(packed.at(0), 0x1f) << "gzip's first byte";
    const std::vector<uint8_t> text = engine::inflateBytes(packed.data(), packed.size(), 1 << 20).value();
    return {text.begin(), text.end()};
}
