#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

namespace kv {

enum class ValueType : uint8_t { Removed = 1, Bool, Int32, UInt32, Int64, Float, Double, String, Strings };

/// The maximum combined size of a key and its value, in bytes.
constexpr size_t largestBody = size_t{1} << 30;

/// The latest version of a record's format that this build can read.
constexpr uint16_t formatVersion = 0;

/// The header that precedes each key and value in a store file. FORMAT.md describes the whole layout.
struct RecordHeader {
    uint32_t headerSum = 0;
    uint32_t bodySum = 0;
    uint32_t keySize = 0;
    uint32_t valueSize = 0;
    ValueType type = ValueType::Removed;
    uint8_t encrypted = 0;
    uint16_t version = 0;

    /// Returns true if a later build wrote this record in a format that this one does not know. Then the
    /// other fields may have another meaning.
    bool isFromLaterBuild() const { return version > formatVersion; }

    /// Returns the number of bytes between this header and the padding.
    size_t bodySize() const;

    /// Returns the number of bytes from the start of this record to the start of the next.
    size_t recordSize() const;
};
static_assert(sizeof(RecordHeader) == 20);

/// A record found in a file.
struct FoundRecord {
    size_t offset;
    RecordHeader header;
    bool intact;  ///< the body is complete and matches its checksum
};

uint32_t checksum(std::span<const std::byte> bytes, uint64_t seed = 0);

/// Returns the header at `offset`. The whole header must lie inside the file.
RecordHeader readHeader(const std::byte* file, size_t offset);

/// Writes `header` at `offset` and fills in its checksum, which depends on the offset.
void writeHeader(std::byte* file, size_t offset, RecordHeader header);

/// Returns the first record at or after `offset`, or nullopt if the rest of the file contains none.
std::optional<FoundRecord> findRecord(std::span<const std::byte> file, size_t offset);

}  // namespace kv
