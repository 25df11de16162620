/*
 * Picks single parameters out of referrer texts by plain search. readUrlParam() does the cutting
 * for both parsers, one of which yields a channel name and the other fills a record.
 */
#include "torvex_sdk/TorvexClass/AdSource/Referrer.h"

#include "engine/base/Value.h"

namespace adsource {

std::string readUrlParam(const std::string& text, const std::string& name) {
    const std::string key = name + "=";
    const size_t found = text.find(key);
    if (found == std::string::npos)
        return {};
    const size_t begin = found + key.size();
    // Without a further "&", find() gives npos, and the huge length that results makes substr()
    // take the rest: "pid=7" and "pid=7&x=1" both give "7".
    return text.substr(begin, text.find('&', begin) - begin);
}

std::string parseGoogleReferrerBoradcast(const std::string& referrer) {
    if (const std::string source = readUrlParam(referrer, "utm_source"); !source.empty())
        return source;
    if (referrer.starts_with(facebookDeepLinkPrefix))
        return "facebook";

    constexpr struct {
        const char* mark;
        const char* channel;
    } networks[] = {
        {"mat_click_id", "mat_click_id"},
        {"adsplayload=CAE", "adsplayload"},
        {"campaigntype=a&network=", "campaigntype=a"},
        {"pcampaignid=inline|youtubeads", "youtubeads"},
    };
    // The first mark found wins, so the order of the table decides when a referrer holds several.
    for (const auto& network : networks)
        if (referrer.find(network.mark) != std::string::npos)
            return network.channel;
    return referrer.starts_with("gclid") ? "gclid" : "";
}

void parseFacebookApiReferrer(const std::string& referrer, AdSource* source) {
    if (!referrer.starts_with(facebookDeepLinkPrefix))
        return;
    // The links come in two forms: with "creative_name" the price is read from "ecpm", otherwise
    // from "price".
    const bool hasCreative = referrer.find("creative_name") != std::string::npos;
    source->subChannelFrom = readUrlParam(referrer, "pid");
    source->subChannelCreative = readUrlParam(referrer, hasCreative ? "creative_name" : "video");
    source->country = readUrlParam(referrer, "country");
    source->price = engine::Value(readUrlParam(referrer, hasCreative ? "ecpm" : "price")).asFloat();
    source->campaignId = readUrlParam(referrer, "campaign_id");
    if (hasCreative)
        source->fbDeeplink = referrer;
}

}  // namespace adsource
