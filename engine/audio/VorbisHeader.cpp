#include "engine/audio/VorbisHeader.h"

#include <ogg/ogg.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>
#include <span>
#include <string_view>

namespace engine {

namespace {

// The encoder writes fewer than 90,000, whatever its settings.
constexpr int64_t mostValues = 1 << 20;

// Reads past the lengths of a codebook's words. There is one for each entry or, if they ascend, the number of
// entries for each length.
void skipLengths(oggpack_buffer* bits, long entries) {
    constexpr int lengthSize = 5;
    const bool isAscending = oggpack_read(bits, 1) == 1;
    if (isAscending) {
        oggpack_adv(bits, lengthSize);
        for (long count = 0; entries > 0 && count >= 0; entries -= count)
            count = oggpack_read(bits, std::bit_width(static_cast<unsigned long>(entries)));
        return;
    }
    const bool hasGaps = oggpack_read(bits, 1) == 1;
    for (; entries > 0; --entries) {
        if (!hasGaps || oggpack_read(bits, 1) == 1)
            oggpack_adv(bits, lengthSize);
    }
}

// Reads past the numbers that a codebook's values are made of: one for each value, or those of one dimension.
void skipNumbers(oggpack_buffer* bits, long dimensions, long entries) {
    constexpr int shared = 1, separate = 2;
    const long kind = oggpack_read(bits, 4);
    if (dimensions == 0 || (kind != shared && kind != separate))
        return;
    oggpack_adv(bits, 32);
    oggpack_adv(bits, 32);
    const long size = oggpack_read(bits, 4) + 1;
    oggpack_adv(bits, 1);
    long count = kind == separate ? entries * dimensions : 0;
    while (kind == shared && std::pow(count + 1, dimensions) <= entries)
        ++count;
    for (; count > 0; --count)
        oggpack_adv(bits, static_cast<int>(size));
}

// The codebooks stand at the start of the packet, behind its mark.
bool hasReasonableCodebooks(std::string_view setup) {
    constexpr long codebookMark = 0x564342;
    oggpack_buffer bits;
    oggpack_readinit(&bits, reinterpret_cast<unsigned char*>(const_cast<char*>(setup.data())),
                     static_cast<int>(setup.size()));
    int64_t values = 0;
    for (long left = oggpack_read(&bits, 8); left >= 0 && oggpack_read(&bits, 24) == codebookMark; --left) {
        const long dimensions = oggpack_read(&bits, 16), entries = oggpack_read(&bits, 24);
        values += int64_t{entries} * std::max(dimensions, 1L);
        if (values > mostValues)
            return false;
        skipLengths(&bits, entries);
        skipNumbers(&bits, dimensions, entries);
    }
    return true;
}

// Splits an Ogg file into the packets of its first stream. It keeps a reference to the file.
class OggPackets {
public:
    explicit OggPackets(std::span<const uint8_t> file) : rest_(file) { ogg_sync_init(&pages_); }
    ~OggPackets() {
        ogg_stream_clear(&stream_);
        ogg_sync_clear(&pages_);
    }
    OggPackets(const OggPackets&) = delete;
    OggPackets& operator=(const OggPackets&) = delete;

    // Returns the next packet, which is valid until the next call, or nothing at the end.
    std::optional<std::string_view> next() {
        ogg_packet packet;
        while (ogg_stream_packetout(&stream_, &packet) != 1) {
            if (!readPage())
                return std::nullopt;
        }
        return std::string_view(reinterpret_cast<const char*>(packet.packet), packet.bytes);
    }

private:
    bool readPage() {
        ogg_page page;
        while (ogg_sync_pageout(&pages_, &page) != 1) {
            if (!readPiece())
                return false;
        }
        if (!stream_.body_data)
            ogg_stream_init(&stream_, ogg_page_serialno(&page));
        ogg_stream_pagein(&stream_, &page);
        return true;
    }

    bool readPiece() {
        constexpr size_t largestPiece = 4096;
        const std::span<const uint8_t> piece = rest_.first(std::min(rest_.size(), largestPiece));
        const auto size = static_cast<long>(piece.size());
        std::copy(piece.begin(), piece.end(), ogg_sync_buffer(&pages_, size));
        ogg_sync_wrote(&pages_, size);
        rest_ = rest_.subspan(piece.size());
        return size > 0;
    }

    std::span<const uint8_t> rest_;
    ogg_sync_state pages_;
    ogg_stream_state stream_{};
};

}  // namespace

bool hasReasonableTables(const std::vector<uint8_t>& soundFile) {
    constexpr std::string_view setupMark = "\x05vorbis";
    OggPackets packets(soundFile);
    while (const std::optional<std::string_view> packet = packets.next()) {
        if (packet->starts_with(setupMark))
            return hasReasonableCodebooks(packet->substr(setupMark.size()));
    }
    return true;
}

}  // namespace engine
