/*
 * Compresses a whole string in one call of zlib, and throws if the stream was not completed.
 */
#pragma once

#include <zlib.h>

#include <stdexcept>
#include <string>

/// Packs a reply as the statistics server does.
inline std::string gzip(std::string text) {
    // 15 is zlib's largest window, 32 KB, and adding 16 selects a gzip header and trailer.
    constexpr int gzipFormat = 15 + 16;
    constexpr int memoryLevel = 8;
    z_stream stream = {};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipFormat, memoryLevel, Z_DEFAULT_STRATEGY);
    // The upper bound for this size, so a single deflate() can finish; the surplus is cut off
    // afterwards.
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    const bool isComplete = deflate(&stream, Z_FINISH) == Z_STREAM_END;
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    if (!isComplete)
        throw std::runtime_error("The reply cannot be compressed.");
    return packed;
}
