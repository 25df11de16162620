#pragma once

#include <gtest/gtest.h>
#include <zlib.h>

#include <string>
#include <vector>

#include "engine/base/Base64.h"
#include "engine/base/Inflate.h"

/// Reads a payload as the statistics server does.
inline std::string unscramble(const std::string& payload) {
    std::string encoded;
    for (size_t i = 0; i < payload.size(); i++) {
        if (i % 11 != 0)
            encoded += payload[i] == '-' ? '+' : payload[i] == '_' ? '/' : payload[i];
    }
    std::string ordered = encoded;
    for (size_t i = 0; i < encoded.size(); i++)
        ordered[i] = encoded.at(i ^ 1);
    const std::vector<uint8_t> packed = engine::decodeBase64(ordered);
    EXPECT_EQ(packed.at(0), 0x1f) << "gzip's first byte";
    const std::vector<uint8_t> text = engine::inflateBytes(packed.data(), packed.size(), 1 << 20).value();
    return {text.begin(), text.end()};
}

/// Packs a reply as the statistics server does.
inline std::string gzip(std::string text) {
    z_stream stream = {};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    EXPECT_EQ(deflate(&stream, Z_FINISH), Z_STREAM_END);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}
