// Reads the tables in damaged headers of Ogg Vorbis files. The input is the packet that describes them,
// behind its mark. The file around it is always valid, because the fuzzer could not guess its checksums.

#include <ogg/ogg.h>

#include <string>
#include <vector>

#include "engine/audio/VorbisHeader.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    std::string content = "\x05vorbis";
    content.append(bytes, bytes + length);
    ogg_packet packet{};
    packet.packet = reinterpret_cast<unsigned char*>(content.data());
    packet.bytes = static_cast<long>(content.size());

    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_stream_packetin(&stream, &packet);
    std::vector<uint8_t> file;
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;) {
        file.insert(file.end(), page.header, page.header + page.header_len);
        file.insert(file.end(), page.body, page.body + page.body_len);
    }
    ogg_stream_clear(&stream);
    engine::hasReasonableTables(file);
    return 0;
}
