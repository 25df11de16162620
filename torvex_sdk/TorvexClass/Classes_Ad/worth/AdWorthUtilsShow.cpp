/*
 * Records a shown ad at its value and passes that on to the stored totals, the statistics and the
 * analytics services. hasDisplayPlacement() looks the value up in the tables, while
 * hasDisplayPlacementWithPrice() takes a price from its caller and does the work for both. It
 * bounds the figure once, so that the receivers agree on the same dollars for a thousand shows.
 * Only the last call differs, as it gets the worth of this single show: 5 becomes 0.005.
 */
#include <utility>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

// Passes the price on still encrypted, together with the time, the package and the install's
// random id. The request gets no callback, so nothing here learns whether the report arrived.
void AdWorthUtils::_sendFacebookEncrptedCPMToOrvServer(const std::string& encryptedCpm) {
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = TorvexAppConfig::getInstance()->getServerUrl("ad_log", "/dudi.log");
    request.headers = {"Content-Type: application/json"};
    request.body = spacedJsonText({
        {"cpm", encryptedCpm},
        {"local_time", TorvexTool::getInstance()->getCurTimeSec()},
        {"pkg", TorvexPlatform::getPackageName()},
        {"uuid", TorvexFile::getInstance()->getRandomUUID()},
    });
    engine::HttpClient::getInstance()->send(std::move(request));
}

void AdWorthUtils::_sendFirebaseGoogleAROTestEvent(const std::string& adKey, AdType type, float ecpm,
                                                   const std::string& timing) {
    // A unit without an adapter still sends its event, with an empty platform name.
    const AdAdapter* const unit = AdAdapterFactory::getInstance()->getAdapter(adKey);
    TorvexPlatform::sendFirebaseOnAdShowEvent(unit ? unit->getPlatform() : "",
                                              getAdshowTypeString(getAdShowTypeByAdType(type)), timing, ecpm);
}

// Whatever is neither banner nor interstitial gets the video pools, even AdShowType::unknown, so
// callers must rule that out first.
const std::vector<AdPoolItem>& AdWorthUtils::getUnits(AdShowType showType) {
    AdUtils* const ads = AdUtils::shared();
    if (showType == AdShowType::banner)
        return ads->getBannerAdUtils()->getAllPoolMap();
    if (showType == AdShowType::interstitial)
        return ads->getInterstitialUtils()->getAllPoolMap();
    return ads->getVideoUtils()->getAllPoolMap();
}

std::string AdWorthUtils::getAdShowTimingString(const std::string& adKey) const {
    AdShowType showType = AdWorthStatistic::getInstance()->adInterstitialAdWorthType(adKey);
    // The bidder's adapter decides only if the statistics do not know the unit. If there is no
    // bidder either, the type stays unknown and the name becomes "Unknown".
    if (const AdBidder* const bidder = AdBidderFactory::getInstance()->getBidder(adKey);
        showType == AdShowType::unknown && bidder)
        showType = bidder->getAdAdapter()->getAdShowType();
    switch (showType) {
        case AdShowType::banner:
            return "banner";
        case AdShowType::interstitial:
            return AdUtils::shared()->getInterstitialUtils()->getCurrentShowingPageName();
        case AdShowType::video:
            return AdUtils::shared()->getVideoUtils()->getCurrentShowingPageName();
        default:
            return "Unknown";
    }
}

void AdWorthUtils::hasDisplayPlacement(const std::string& adKey, AdType type) {
    hasDisplayPlacementWithPrice(adKey, type, getEcpmForAdKey(adKey));
}

void AdWorthUtils::hasDisplayPlacementWithPrice(const std::string& adKey, AdType type, float price) {
    // A single price that nobody pays would spoil the player's figures for good, and so would the mark of a
    // unit that has lost its price.
    constexpr float highestEcpm = 10'000;
    // Both noFloor (-999) and 10,000.5 become 0, while exactly 10,000 still counts. NaN fails both
    // comparisons and becomes 0, too. The show itself is recorded in any case, just without a
    // value.
    const float ecpm = price > 0 && price <= highestEcpm ? price : 0;
    AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(adKey, ecpm);

    const AdBidder* const bidder = AdBidderFactory::getInstance()->getBidder(adKey);
    const std::string timing = getAdShowTimingString(adKey);
    std::string encryptedCpm;
    // Stays empty for units without a bidder and for bidders of other networks. Then no report
    // goes to the server, and the analytics below get an empty text.
    if (bidder && isAdTypeFacebookAd(bidder->getAdAdapter()->getAdType()))
        encryptedCpm = bidder->getEncryptedCpm();
    if (!encryptedCpm.empty())
        _sendFacebookEncrptedCPMToOrvServer(encryptedCpm);

    TorvexAdStatistics::getInstance()->recordAdShow(adKey, bidder != nullptr, ecpm);
    event::AdWorthEventDataUtils::getInstance()->addAdShowInfoInMins(type, ecpm);
    auto* const analytics = orvAnalytics::OrvGoogleAnalytics::getInstance();
    analytics->onAdShow(adKey, ecpm, type, getAdTypeName(type), timing, encryptedCpm);
    analytics->setPrice(ecpm);
    _sendFirebaseGoogleAROTestEvent(adKey, type, ecpm, timing);
    // What this one show was worth.
    TorvexPlatform::sendFacebookIAAEvent(ecpm / 1000);
}

}  // namespace ad
