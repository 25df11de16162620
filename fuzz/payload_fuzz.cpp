#include <cstdlib>
#include <string>

#include "engine/base/Log.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace {

void require(bool condition) {
    if (!condition)
        std::abort();
}

}  // namespace

/// Reads the input as every text form that a server's reply can have, and checks that any text survives being
/// written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    const std::string text(data, data + size);
    unscramblePayload(text);
    decompressPayload(text);
    UrlEncodeHelper::url_decode(text);

    const std::string upToNul = text.substr(0, text.find('\0'));
    require(unscramblePayload(scramblePayload(text, [] { return 'x'; })) == upToNul);
    require(decompressPayload(compressPayload(text)) == text);
    require(UrlEncodeHelper::url_decode(UrlEncodeHelper::url_encode(text)) == text);

    Json value;
    if (parseJsonText(text, &value)) {
        Json copy;
        require(parseJsonText(compactJsonText(value), &copy) && copy == value);
    }
    return 0;
}
