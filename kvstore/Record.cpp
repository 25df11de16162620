/*
 * Encodes, checks and finds the records of a store file, each a header, a body and padding to a
 * multiple of eight bytes. writeHeader() seals a header with a sum tied to its offset.
 * findRecord() tests that sum at each aligned position to tell a header from other bytes, then
 * checks the body against its own sum.
 */
#include "kvstore/Record.h"

#include <bit>
#include <cstring>

#include "kvstore/Cipher.h"

namespace kv {

static_assert(std::endian::native == std::endian::little, "store files are little-endian");

namespace {

constexpr size_t alignment = 8;

uint64_t mix(uint64_t value) {
    value *= 0x9E3779B97F4A7C15u;
    return value ^ (value >> 32);
}

// The checksum includes the offset, so that a copy of a record inside a value is never mistaken for a record.
uint32_t sumOf(const RecordHeader& header, size_t offset) {
    // Leaves out headerSum itself, which must therefore stay the first field.
    return checksum(std::as_bytes(std::span(&header, 1)).subspan(sizeof header.headerSum), offset + 1);
}

bool isHeader(const RecordHeader& header, size_t offset) {
    // keySize is checked before it is subtracted, so the limit for valueSize cannot wrap around.
    const bool isKnown = header.type >= ValueType::Removed && header.type <= ValueType::Strings &&
                         header.encrypted <= 1 && header.keySize <= largestBody &&
                         header.valueSize <= largestBody - header.keySize;
    return (isKnown || header.isFromLaterBuild()) && header.headerSum == sumOf(header, offset);
}

}  // namespace

size_t RecordHeader::bodySize() const {
    return size_t{keySize} + valueSize + (encrypted ? Cipher::overhead : 0);
}

// Rounds up to the alignment: an unencrypted 3-byte key with a 4-byte value takes 20 + 7 = 27
// bytes, so the next record starts 32 bytes on.
size_t RecordHeader::recordSize() const {
    return (sizeof(RecordHeader) + bodySize() + alignment - 1) / alignment * alignment;
}

uint32_t checksum(std::span<const std::byte> bytes, uint64_t seed) {
    // The size goes into the sum because the last word is padded with zeros; otherwise "a" and "a"
    // plus a zero byte would match.
    uint64_t sum = mix(seed ^ bytes.size());
    uint64_t word = 0;
    while (bytes.size() >= sizeof word) {
        std::memcpy(&word, bytes.data(), sizeof word);
        sum = mix(sum ^ word);
        bytes = bytes.subspan(sizeof word);
    }
    word = 0;
    if (!bytes.empty())
        std::memcpy(&word, bytes.data(), bytes.size());
    return static_cast<uint32_t>(mix(sum ^ word));
}

RecordHeader readHeader(const std::byte* file, size_t offset) {
    RecordHeader header;
    std::memcpy(&header, file + offset, sizeof header);
    return header;
}

void writeHeader(std::byte* file, size_t offset, RecordHeader header) {
    header.headerSum = sumOf(header, offset);
    std::memcpy(file + offset, &header, sizeof header);
}

// `offset` must be a multiple of eight, or the steps would pass over every record. A body cut off
// by the end of the file is still reported, but as not intact.
std::optional<FoundRecord> findRecord(std::span<const std::byte> file, size_t offset) {
    for (; offset + sizeof(RecordHeader) <= file.size(); offset += alignment) {
        const RecordHeader header = readHeader(file.data(), offset);
        if (isHeader(header, offset)) {
            const auto rest = file.subspan(offset + sizeof header);
            const bool isWhole = header.bodySize() <= rest.size();
            return FoundRecord{offset, header,
                               isWhole && checksum(rest.first(header.bodySize())) == header.bodySum};
        }
    }
    return std::nullopt;
}

}  // namespace kv
