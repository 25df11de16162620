/*
 * Sorts the HTTP answer to a conversion into attributed, not attributed or error. fromResponse()
 * checks the status, the JSON and the list of ad events in turn, and hands the first ad event to
 * readAdEvent(), which gets the country and price from the campaign's name. Each failure has its
 * own number in brackets, which tells the check that stopped it.
 */
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"

#include <utility>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/conversions/CampaignName.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

/// Reads the ad event that the conversion is credited to.
AdMobResponseEvent readAdEvent(const Json& event, const std::string& body) {
    if (!event.is_object())
        return AdMobResponseEvent::fromError("[err 1]:" + body);
    const std::string campaign = jsonString(event, "campaign_name");
    if (campaign.empty())
        return AdMobResponseEvent::fromError("[err 2]:");
    const std::optional<CampaignName> name = CampaignName::parse(campaign);
    // A campaign name in another form still counts as attributed, but without account, country and
    // price.
    if (!name)
        return {"GoogleS2S", campaign, "", "", 0, S2S_RESULT_ATTRIBUTED};
    const std::string account = std::to_string(jsonInt64(event, "external_customer_id"));
    return {"GoogleS2S", campaign, account, name->country, name->price, S2S_RESULT_ATTRIBUTED};
}

bool isEmptyArray(const Json& value) {
    return value.is_array() && value.empty();
}

}  // namespace

AdMobResponseEvent::AdMobResponseEvent(std::string channel, std::string subchannel, std::string material,
                                       std::string country, float price, S2SRESULT_TYPE resultType)
    : channel_(std::move(channel)),
      subchannel_(std::move(subchannel)),
      material_(std::move(material)),
      country_(std::move(country)),
      price_(price),
      resultType_(resultType) {}

AdMobResponseEvent AdMobResponseEvent::fromError(const std::string& message) {
    AdMobResponseEvent event("", "", "", "", 0, S2S_RESULT_ERROR);
    event.SetErrorMsg(message);
    return event;
}

AdMobResponseEvent AdMobResponseEvent::fromResponse(const engine::HttpResponse& response) {
    if (response.status != 200)
        return fromError("[err 4]:" + response.body);
    Json reply;
    if (!parseJsonText(response.body, &reply))
        return fromError("[err 3]: no Response data");
    const Json& adEvents = jsonAt(reply, "ad_events");
    if (!adEvents.is_array())
        return fromError("[err 7]:" + response.body);
    // Ad events decide before the "attributed" flag is looked at, and those after the first are
    // ignored.
    if (!adEvents.empty())
        return readAdEvent(adEvents[0], response.body);
    const Json& attributed = jsonAt(reply, "attributed");
    // "Not attributed" needs clear evidence: no ad events, an empty "errors" array and a flag that
    // is really the boolean false. Anything else, such as a missing flag or true without an ad
    // event, is error 6.
    if (isEmptyArray(jsonAt(reply, "errors")) && attributed.is_boolean() && !jsonBool(attributed))
        return {"", "", "", "", 0, S2S_RESULT_NOT_ATTRIBUTED};
    return fromError("[err 6]:" + response.body);
}
