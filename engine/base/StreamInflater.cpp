/*
 * Decompresses gzip, zlib and, if allowed, headerless deflate data piece by piece with one
 * z_stream that lives as long as the object. add() may first hold back two bytes to choose the
 * format; inflatePart() then feeds zlib and hands each decompressed chunk to the receiver.
 * isComplete_ carries over between calls and decides whether further input starts a new stream.
 */
#include "engine/base/StreamInflater.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

constexpr size_t startSize = 2;
constexpr Bytef gzipStart = 0x1f;

/// Returns whether a stream that begins with these two bytes has no header, neither that of gzip nor that of
/// zlib.
bool isPlain(std::string_view start) {
    // In a zlib header the first two bytes, read as a big-endian number, are a multiple of 31:
    // 0x78 0x9C is 30876 = 31 * 996.
    constexpr unsigned checkDivisor = 31;
    const unsigned first = static_cast<unsigned char>(start[0]);
    const unsigned second = static_cast<unsigned char>(start[1]);
    const bool isZlib = (first & 0xF) == Z_DEFLATED && (first * 256 + second) % checkDivisor == 0;
    return start != "\x1f\x8b" && !isZlib;
}

}  // namespace

StreamInflater::StreamInflater(bool mayLackHeader) : mayLackHeader_(mayLackHeader) {
    constexpr int detectFormat = 32;
    // Without memory, add() fails.
    inflateInit2(&stream_, MAX_WBITS + detectFormat);
}

StreamInflater::~StreamInflater() {
    inflateEnd(&stream_);
}

bool StreamInflater::add(std::string_view part, const Receiver& receive) {
    if (mayLackHeader_ && start_.size() < startSize && !part.empty()) {
        const size_t count = std::min(part.size(), startSize - start_.size());
        start_ += part.substr(0, count);
        part.remove_prefix(count);
        // A stream that stops after one byte must count as incomplete, although zlib has not seen
        // that byte yet.
        isComplete_ = false;
        if (start_.size() < startSize)
            return true;
        if (isPlain(start_))
            inflateReset2(&stream_, -MAX_WBITS);
        if (!inflatePart(start_, receive))
            return false;
    }
    return inflatePart(part, receive);
}

bool StreamInflater::inflatePart(std::string_view part, const Receiver& receive) {
    std::array<char, size_t{16} << 10> content;
    stream_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(part.data()));
    stream_.avail_in = static_cast<uInt>(part.size());
    do {
        // After a finished stream, a gzip start byte resets zlib for the next one and anything
        // else is dropped. total_in is still 0 at the very first input, which therefore skips that
        // check.
        if (isComplete_ && stream_.avail_in > 0) {
            if (stream_.total_in > 0 && *stream_.next_in != gzipStart)
                return true;
            inflateReset(&stream_);
            isComplete_ = false;
        }
        stream_.next_out = reinterpret_cast<Bytef*>(content.data());
        stream_.avail_out = static_cast<uInt>(content.size());
        const int status = inflate(&stream_, Z_NO_FLUSH);
        // There may be nothing more to do with what has arrived.
        if (status != Z_OK && status != Z_STREAM_END && status != Z_BUF_ERROR)
            return false;
        // An empty part makes inflate() return Z_BUF_ERROR, which must not make a complete stream
        // incomplete.
        isComplete_ = isComplete_ || status == Z_STREAM_END;
        const size_t size = content.size() - stream_.avail_out;
        if (size > 0 && !receive({content.data(), size}))
            return false;
    } while (stream_.avail_in > 0 || stream_.avail_out == 0);
    return true;
}

}  // namespace engine
