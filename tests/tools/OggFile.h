/*
 * Packs one packet into a libogg stream and collects the pages that come out.
 */
#pragma once

#include <ogg/ogg.h>

#include <cstdint>
#include <vector>

/// Returns an Ogg file that holds only this packet, with valid checksums.
inline std::vector<uint8_t> makeOggFile(unsigned char* bytes, long length) {
    ogg_packet packet{};
    packet.packet = bytes;
    packet.bytes = length;
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_stream_packetin(&stream, &packet);
    std::vector<uint8_t> file;
    // Flushing forces out pages that are not full. Each is copied at once, because its pointers
    // lead into the stream's own memory.
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;) {
        file.insert(file.end(), page.header, page.header + page.header_len);
        file.insert(file.end(), page.body, page.body + page.body_len);
    }
    ogg_stream_clear(&stream);
    return file;
}
