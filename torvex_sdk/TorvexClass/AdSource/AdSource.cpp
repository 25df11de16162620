#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "torvex_sdk/TorvexClass/AdSource/Referrer.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace adsource {
namespace {

constexpr int unknownPlatform = 12;
constexpr int noPlatform = 13;

/// The names that the sources use for a network, and its number.
constexpr struct {
    std::string_view channel;
    int platform;
} ADSOURCE_MEDIA_SOURCE_TABLE[] = {
    {"facebook", 0},
    {"apps.facebook.com", 0},
    {"apps.instagram.com", 0},
    {"(not%20set)", 0},
    {"GoogleS2S", 1},
    {"google-play", 1},
    {"gclid", 1},
    {"google", 1},
    {"adsplayload", 1},
    {"youtubeads", 1},
    {"Google Ads ACI", 1},
    {"push", 2},
    {"unityads", 3},
    {"ironsource", 4},
    {"chartboost", 5},
    {"vungle", 6},
    {"tapjoy", 7},
    {"applovin", 8},
    {"Applovin", 8},
    {"mintegral", 9},
    {"Apple Search Ads", 10},
    {"Tik Tok For Business", 11},
};

}  // namespace

void AdSource::initWithJsonObject(const Json& object) {
    if (!jsonAt(object, "ft").is_number())
        return;
    fromType = static_cast<AdSourceFromType>(jsonInt(object, "ft"));
    channel = jsonString(object, "ch");
    subChannelFrom = jsonString(object, "scf");
    subChannelCreative = jsonString(object, "scc");
    country = jsonString(object, "c");
    // Earlier versions of the app have called Czechia so.
    if (country == "CS")
        country = "CZ";
    price = static_cast<float>(jsonDouble(object, "p"));
    campaignId = jsonString(object, "cmpid");
    fbDeeplink = jsonString(object, "fbdl");
}

Json AdSource::toJson() const {
    return {
        {"ft", static_cast<int>(fromType)},
        {"ch", channel},
        {"scf", subChannelFrom},
        {"scc", subChannelCreative},
        {"c", country},
        {"cmpid", campaignId},
        {"p", price},
        {"fbdl", fbDeeplink},
    };
}

int AdSource::getPriority() const {
    const bool isReferrer = fromType == FROM_GOOGLE_REFERRER || fromType == FROM_GOOGLE_REFERRER_BROADCAST;
    return getPriorityByFromType(isReferrer && channel == "facebook" ? FROM_FACEBOOK_API : fromType);
}

int AdSource::getPriorityByFromType(AdSourceFromType fromType) {
    constexpr std::array priorities = {4, 2, 1, 1, 6, 3, 5};
    const auto index = static_cast<size_t>(fromType);
    return index < priorities.size() ? priorities[index] : 0;
}

int AdSource::getChannelPlatform() const {
    if (channel.empty())
        return noPlatform;
    const auto* const found =
        std::find_if(std::begin(ADSOURCE_MEDIA_SOURCE_TABLE), std::end(ADSOURCE_MEDIA_SOURCE_TABLE),
                     [this](const auto& row) { return row.channel == channel; });
    return found != std::end(ADSOURCE_MEDIA_SOURCE_TABLE) ? found->platform : unknownPlatform;
}

std::string AdSource::getProcessedFbDeeplink() const {
    constexpr size_t maxLength = 100;
    const bool hasCreative = fbDeeplink.find("creative_name") != std::string::npos;
    const std::string repeated[] = {
        facebookDeepLinkPrefix,
        (hasCreative ? "&creative_name=" : "&video=") + subChannelCreative,
        "pid=" + subChannelFrom,
    };
    std::string link = fbDeeplink;
    for (const std::string& part : repeated)
        if (link.size() > maxLength)
            link = deleteSubString(link, part);
    if (link.size() > maxLength)
        link.resize(maxLength - 1);
    return link;
}

}  // namespace adsource
