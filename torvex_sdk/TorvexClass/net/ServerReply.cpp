#include "torvex_sdk/TorvexClass/net/ServerReply.h"

#include <cstdint>
#include <utility>

#include "engine/base/Inflate.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

bool isRequestAccepted(const std::string& reply) {
    Json json;
    parseJsonText(reply, &json);
    return jsonDouble(json, "status") == 1;
}

std::string decompressed(std::string content) {
    constexpr size_t maxLength = size_t{64} << 20;
    const auto* const bytes = reinterpret_cast<const uint8_t*>(content.data());
    const auto original = engine::inflateBytes(bytes, content.size(), maxLength);
    return original ? std::string(original->begin(), original->end()) : std::move(content);
}
