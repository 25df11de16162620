#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

/// Decompresses a zlib or gzip stream. Returns nullopt if the stream is damaged or truncated, or if it
/// expands to more than `maxLength` bytes.
std::optional<std::vector<uint8_t>> inflateBytes(const uint8_t* bytes, size_t length, size_t maxLength);

}  // namespace engine
