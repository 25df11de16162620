#include "torvex_sdk/TorvexClass/net/ServerReply.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"

bool isRequestAccepted(const std::string& reply) {
    Json json;
    parseJsonText(reply, &json);
    return jsonDouble(json, "status") == 1;
}

std::string decompressed(const std::string& content) {
    return inflateText(content).value_or(content);
}
