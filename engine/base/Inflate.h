#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

/// The content of a zlib or gzip stream; no value when the stream is damaged or cut short, or when it holds
/// more than `maxLength` bytes.
std::optional<std::vector<uint8_t>> inflateBytes(const uint8_t* bytes, size_t length, size_t maxLength);

}  // namespace engine
