#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

namespace kv {

enum class ValueType : uint8_t { Removed = 1, Bool, Int32, UInt32, Int64, Float, Double, String, Strings };

/// Bytes that a key and its value may have together.
constexpr size_t largestBody = size_t{1} << 30;

/// What stands before the key and the value in a store file; FORMAT.md describes the whole layout.
struct RecordHeader {
    uint32_t headerSum = 0;
    uint32_t bodySum = 0;
    uint32_t keySize = 0;
    uint32_t valueSize = 0;
    ValueType type = ValueType::Removed;
    uint8_t encrypted = 0;
    uint16_t unused = 0;

    /// Bytes between this header and the padding.
    size_t bodySize() const;

    /// Bytes from the start of this record to the start of the next.
    size_t recordSize() const;
};
static_assert(sizeof(RecordHeader) == 20);

/// A record found in a file.
struct FoundRecord {
    size_t offset;
    RecordHeader header;
    bool intact;  ///< the body is all there and fits its checksum
};

uint32_t checksum(std::span<const std::byte> bytes, uint64_t seed = 0);

/// The header at `offset`, which must lie inside the file.
RecordHeader readHeader(const std::byte* file, size_t offset);

/// Writes `header` to `offset` with the header checksum for that place.
void writeHeader(std::byte* file, size_t offset, RecordHeader header);

/// The first record at `offset` or behind it; none when the rest of the file holds none.
std::optional<FoundRecord> findRecord(std::span<const std::byte> file, size_t offset);

}  // namespace kv
