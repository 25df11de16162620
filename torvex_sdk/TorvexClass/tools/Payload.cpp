#include "torvex_sdk/TorvexClass/tools/Payload.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>
#include <utility>

#include "engine/base/Base64.h"
#include "engine/base/Inflate.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

// The window size that zlib uses by default, for its own format and for gzip.
constexpr int zlibFormat = 15;
constexpr int gzipFormat = zlibFormat + 16;

constexpr size_t charactersPerFiller = 10;
constexpr size_t longestText = 1 << 20;

std::vector<uint8_t> deflateText(std::string_view text, int format) {
    constexpr int memoryLevel = 8;
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, format, memoryLevel, Z_DEFAULT_STRATEGY) !=
        Z_OK) {
        torvex::sdkLog().error("no enough memory!");
        return {};
    }
    std::vector<uint8_t> bytes(deflateBound(&stream, text.size()));
    stream.next_in = reinterpret_cast<const Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = bytes.data();
    stream.avail_out = static_cast<uInt>(bytes.size());
    bytes.resize(deflate(&stream, Z_FINISH) == Z_STREAM_END ? stream.total_out : 0);
    deflateEnd(&stream);
    return bytes;
}

std::string encode(const std::vector<uint8_t>& bytes) {
    std::string text = engine::encodeBase64(bytes.data(), bytes.size());
    std::replace(text.begin(), text.end(), '+', '-');
    std::replace(text.begin(), text.end(), '/', '_');
    return text;
}

/// Decodes and decompresses. Returns "" if either fails.
std::string decode(std::string text) {
    std::replace(text.begin(), text.end(), '-', '+');
    std::replace(text.begin(), text.end(), '_', '/');
    const std::vector<uint8_t> bytes = engine::decodeBase64(text);
    return inflateText({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void swapNeighbours(std::string* text) {
    for (size_t i = 0; i + 1 < text->size(); i += 2)
        std::swap((*text)[i], (*text)[i + 1]);
}

}  // namespace

std::string inflateText(std::string_view content) {
    const auto text =
        engine::inflateBytes(reinterpret_cast<const uint8_t*>(content.data()), content.size(), longestText);
    return text ? std::string(text->begin(), text->end()) : std::string();
}

std::vector<uint8_t> gzipText(std::string_view text) {
    return deflateText(text, gzipFormat);
}

std::string scramblePayload(std::string_view text, char (*drawCharacter)()) {
    std::string encoded = encode(gzipText(text.substr(0, text.find('\0'))));
    swapNeighbours(&encoded);

    std::string scrambled;
    for (size_t i = 0; i < encoded.size(); i++) {
        if (i % charactersPerFiller == 0)
            scrambled += drawCharacter();
        scrambled += encoded[i];
    }
    return scrambled;
}

std::string unscramblePayload(std::string_view text) {
    std::string encoded;
    for (size_t i = 0; i < text.size(); i++) {
        if (i % (charactersPerFiller + 1) != 0)
            encoded += text[i];
    }
    swapNeighbours(&encoded);
    return decode(std::move(encoded));
}

std::string compressPayload(std::string_view text) {
    return encode(deflateText(text, zlibFormat));
}

std::string decompressPayload(std::string_view text) {
    return decode(std::string(text));
}

int gzDecompress(const uint8_t* source, size_t sourceLength, uint8_t* target, size_t targetLength) {
    z_stream stream{};
    if (const int result = inflateInit2(&stream, gzipFormat); result != Z_OK)
        return result;
    stream.next_in = source;
    stream.avail_in = static_cast<uInt>(sourceLength);
    stream.next_out = target;
    stream.avail_out = static_cast<uInt>(targetLength);
    const int result = inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    return result;
}
