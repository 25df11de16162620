#include "torvex_sdk/TorvexClass/net/ServerReply.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

bool isRequestAccepted(const std::string& reply) {
    Json json;
    parseJsonText(reply, &json);
    return jsonDouble(json, "status") == 1;
}
