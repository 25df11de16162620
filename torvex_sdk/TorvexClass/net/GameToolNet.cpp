#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#define ZLIB_CONST
#include <zlib.h>

#include <cstdlib>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Base64.h"

namespace {

constexpr std::string_view fillers = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
constexpr size_t charactersPerFiller = 10;

/// Returns no bytes if zlib fails.
std::vector<uint8_t> gzip(std::string_view text) {
    constexpr int gzipWindowBits = 31;
    constexpr int memoryLevel = 8;
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindowBits, memoryLevel,
                     Z_DEFAULT_STRATEGY) != Z_OK)
        return {};
    std::vector<uint8_t> bytes(deflateBound(&stream, text.size()));
    stream.next_in = reinterpret_cast<const Bytef*>(text.data());
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = bytes.data();
    stream.avail_out = static_cast<uInt>(bytes.size());
    bytes.resize(deflate(&stream, Z_FINISH) == Z_STREAM_END ? stream.total_out : 0);
    deflateEnd(&stream);
    return bytes;
}

}  // namespace

GameToolNet* GameToolNet::getInstance() {
    static auto* const instance = new GameToolNet();
    return instance;
}

std::string GameToolNet::encrypt(const std::string& text) const {
    const std::vector<uint8_t> packed = gzip(text.c_str());
    std::string encoded = engine::encodeBase64(packed.data(), packed.size());
    for (size_t i = 0; i + 1 < encoded.size(); i += 2)
        std::swap(encoded[i], encoded[i + 1]);

    std::string scrambled;
    for (size_t i = 0; i < encoded.size(); i++) {
        if (i % charactersPerFiller == 0)
            scrambled += fillers[std::rand() % fillers.size()];
        scrambled += encoded[i] == '+' ? '-' : encoded[i] == '/' ? '_' : encoded[i];
    }
    return scrambled;
}
