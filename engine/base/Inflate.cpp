/*
 * Unpacks a compressed stream in memory into a buffer that doubles from 4096 bytes until the
 * stream ends, fails or passes the limit.
 */
#include "engine/base/Inflate.h"

#include <zlib.h>

#include <algorithm>
#include <limits>

namespace engine {

std::optional<std::vector<uint8_t>> inflateBytes(const uint8_t* bytes, size_t length, size_t maxLength) {
    // Added to the window bits, this makes zlib recognise a zlib or gzip header by itself.
    constexpr int detectFormat = 32;
    constexpr size_t firstRoom = 4096;

    z_stream stream = {};
    if (length > std::numeric_limits<uInt>::max() || inflateInit2(&stream, MAX_WBITS + detectFormat) != Z_OK)
        return {};
    stream.next_in = const_cast<uint8_t*>(bytes);
    stream.avail_in = static_cast<uInt>(length);

    std::vector<uint8_t> content;
    int status = Z_OK;
    while (status == Z_OK && content.size() <= maxLength) {
        const size_t written = content.size();
        // Allow one byte more than the limit, to detect content that exceeds it.
        content.resize(std::min(std::max(firstRoom, written * 2), maxLength + 1));
        stream.next_out = content.data() + written;
        stream.avail_out = static_cast<uInt>(content.size() - written);
        status = inflate(&stream, Z_NO_FLUSH);
        // Cuts off the unused room, so that the size again counts only real content.
        content.resize(content.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    // Truncated input ends the loop with Z_BUF_ERROR, not Z_STREAM_END.
    if (status != Z_STREAM_END || content.size() > maxLength)
        return {};
    return content;
}

}  // namespace engine
