#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Encodes the bytes with the standard alphabet, padded with "=" and without line breaks.
std::string encodeBase64(const uint8_t* bytes, size_t length);

/// Decodes padded Base64, which may be broken into lines. Returns an empty vector if it is not valid.
std::vector<uint8_t> decodeBase64(std::string_view encoded);

}  // namespace engine
