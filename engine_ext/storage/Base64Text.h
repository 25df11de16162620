#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The codec of data values in storage spaces: unlike the engine's it tells what is wrong with a text.
namespace base64 {

/// The bytes from `begin` up to `end` in the standard alphabet, padded with "=", without line breaks.
std::string encode_into(const uint8_t* begin, const uint8_t* end);

/// The bytes behind `text`. Throws std::runtime_error when it is not such a text.
std::vector<uint8_t> decode_into(std::string_view text);

}  // namespace base64
