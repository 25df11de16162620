#include "engine_ext/storage/Base64Text.h"

#include <stdexcept>

#include "engine/base/Base64.h"

namespace base64 {

std::string encode_into(const uint8_t* begin, const uint8_t* end) {
    return engine::encodeBase64(begin, static_cast<size_t>(end - begin));
}

std::vector<uint8_t> decode_into(std::string_view text) {
    if (text.size() % 4 != 0)
        throw std::runtime_error("Invalid base64 encoded data - Size not divisible by 4");
    if (text.ends_with("==="))
        throw std::runtime_error("Invalid base64 encoded data - Found more than 2 padding signs");
    std::vector<uint8_t> bytes = engine::decodeBase64(text);
    // Each four characters make three bytes, but for the padding. The engine's codec passes over blanks.
    if (bytes.size() + 2 < text.size() / 4 * 3)
        throw std::runtime_error("Invalid base64 encoded data - Invalid character");
    return bytes;
}

}  // namespace base64
