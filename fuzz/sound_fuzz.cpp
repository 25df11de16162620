// Reads the tables in damaged headers of Ogg Vorbis files. The input is the packet that describes them,
// behind its mark. The file around it is always valid, because the fuzzer could not guess its checksums.

#include <string>

#include "engine/audio/VorbisHeader.h"
#include "tests/tools/OggFile.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    std::string content = "\x05vorbis";
    content.append(bytes, bytes + length);
    engine::hasReasonableTables(
        makeOggFile(reinterpret_cast<unsigned char*>(content.data()), static_cast<long>(content.size())));
    return 0;
}
