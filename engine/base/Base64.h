#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The bytes in the standard alphabet, padded with "=", without line breaks.
std::string encodeBase64(const uint8_t* bytes, size_t length);

/// The bytes behind `text`; none when it is not such a text.
std::vector<uint8_t> decodeBase64(std::string_view text);

}  // namespace engine
