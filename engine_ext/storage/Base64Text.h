#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The Base64 codec for binary values in storage spaces. Unlike the engine's codec, it reports why its
/// input is invalid.
namespace base64 {

/// Encodes the bytes from `begin` up to `end`, using the standard alphabet, "=" padding and no line breaks.
std::string encode_into(const uint8_t* begin, const uint8_t* end);

/// Returns the decoded bytes. Throws std::runtime_error if `text` is not valid Base64.
std::vector<uint8_t> decode_into(std::string_view text);

}  // namespace base64
