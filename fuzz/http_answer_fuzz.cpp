#include <algorithm>
#include <cstring>

#include "engine/base/StreamInflater.h"
#include "engine/net/HttpAnswer.h"

// Reads the input as the answer of a server, which arrives in parts of as many bytes as its first one tells,
// and decompresses the content.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0)
        return 0;
    const size_t partSize = std::max<size_t>(data[0], 1);
    size_t position = 1;
    engine::HttpAnswer answer([&](char* bytes, size_t room) {
        const size_t count = std::min({partSize, room, size - position});
        std::memcpy(bytes, data + position, count);
        position += count;
        return static_cast<ssize_t>(count);
    });
    if (!answer.readHead())
        return 0;
    engine::StreamInflater inflater(partSize % 2 == 0);
    uint64_t received = 0;
    bool isDamaged = false;
    const bool isComplete = answer.readContent([&](std::string_view part) {
        received += part.size();
        isDamaged = isDamaged || !inflater.add(part, [](std::string_view) { return true; });
        return true;
    });
    if (isComplete && answer.getContentSize() > 0 && received != answer.getContentSize())
        __builtin_trap();
    return 0;
}
