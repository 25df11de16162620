#include "torvex_sdk/TorvexClass/AdSource/S2SReply.h"

#include <algorithm>

#include "engine/base/Value.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace adsource {
namespace {

// A short list of texts lacks the creative, the country and the price.
constexpr size_t shortSize = 6;
constexpr size_t longSize = 9;

/// Unity's ids become part of an address. They have some dozen bytes, and the names of campaigns some
/// hundred.
constexpr size_t maxTextLength = 1000;

bool isShort(const Json& text) {
    return jsonString(text).size() <= maxTextLength;
}

}  // namespace

S2SReply::S2SReply(const std::string& text) {
    isAccepted = isRequestAccepted(text);
    Json json;
    parseJsonText(text, &json);
    const Json& data = jsonAt(json, "data");
    const Json::array_t& texts = jsonArray(data);
    const size_t size = texts.size();
    isComplete = (size == shortSize || size == longSize) && std::all_of(texts.begin(), texts.end(), isShort);
    if (!isComplete)
        return;
    source.fromType = FROM_S2S_API;
    source.channel = jsonString(data, 0);
    source.subChannelFrom = jsonString(data, 1);
    if (size == longSize) {
        source.subChannelCreative = jsonString(data, 2);
        source.country = jsonString(data, 3);
        source.price = engine::Value(jsonString(data, 4)).asFloat();
    }
    source.campaignId = jsonString(data, size - 4);
    unityGamerId = jsonString(data, size - 3);
    unityGameId = jsonString(data, size - 2);
    installTime = engine::Value(jsonString(data, size - 1)).asInt();
}

}  // namespace adsource
