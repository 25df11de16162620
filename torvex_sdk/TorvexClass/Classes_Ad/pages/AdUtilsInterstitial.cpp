/*
 * Shows an interstitial if a chain of checks allows it, and tells the caller how it ended. show()
 * marks the ad as asked for in `openAd_`, stores the callback and hands over to the bidder or the
 * unit, whose reports arrive in the listener methods. Closing, failing, being overdue and giving
 * up all lead to answer(), which uses up the callback.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsInterstitial.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

using event::AWESendingTime;
using orvAnalytics::OrvGoogleAnalytics;

/// Logs why no ad is shown, and returns the answer for whoever has asked for it.
InterstitialShowResult refuse(const std::string& page, const char* reason, int code, const char* message) {
    // The log gets the precise reason, while the caller gets a coarser message: several refusals
    // share "AdPage is disabled".
    torvex::sdkLog().info("Ads: No interstitial is shown at \"{}\": {}", page, reason);
    return {false, code, message};
}

bool isClickCountedForAdmob(AdType type) {
    return type == AdType_Interstitial_Admob || type == AdType_Interstitial_Admob_bidding_bind ||
           type == AdType_AppOpenAds_Admob;
}

}  // namespace

// The first check that fails decides the answer. Before the ads have started, even a placement
// that does not exist gives `notInitialized` rather than `unknownPage`.
InterstitialShowResult AdUtilsInterstitial::checkShow(const std::string& pageName) const {
    constexpr const char* disabled = "AdPage is disabled";
    if (!AdUtils::shared()->isInitialized())
        return refuse(pageName, "the ads have not started", notInitialized, "AdUtils not initialized");
    AdRule::getInstance()->updateGroup();
    if (_isAdPageDisabled(pageName))
        return refuse(pageName, "the game has disabled the placement", pageDisabled, disabled);
    if (openAd_.isAwaited() || AdUtils::shared()->isCovered())
        return refuse(pageName, "another ad is open", notAllowed, disabled);
    if (!TorvexTool::getInstance()->isMemorySafe())
        return refuse(pageName, "the phone is short of memory", lowMemory, "Memory not safe");
    const AdPage* const page = findPage(pageName);
    if (!page)
        return refuse(pageName, "there is no such placement", unknownPage, "AdPage not found");
    if (!checkConditions(*page, pageName))
        return {false, notAllowed, disabled};
    if (AdRule::getInstance()->adShowTypeStopShow(AdShowType::interstitial))
        return refuse(pageName, "the ad rules forbid it", notAllowed, disabled);
    // Code 0 is not a ResultCode and does not reach the callback, since show() passes on only
    // refusals from here.
    return {true, 0, ""};
}

// Runs after the checks but before an ad is chosen, so a request that then finds nothing loaded is
// reported here and also as a failed show.
void AdUtilsInterstitial::reportShouldShow(const std::string& page) const {
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(page);
    AdWorthLogSender::getInstance()->onAdShouldShow_Interstitial();
    OrvGoogleAnalytics::getInstance()->onAdShouldShow(OrvGoogleAnalytics::ANA_AD_TYPE::interstitial, page, 0);
    event::AdWorthEventDataUtils::getInstance()->interShouldShow();
    event::AdWorthEventUtils::getInstance()->sendEventsInTimePoint(AWESendingTime::interShouldShow);
}

void AdUtilsInterstitial::show(const std::string& page, const ShowCallback& callback) {
    const InterstitialShowResult check = checkShow(page);
    if (!check.success) {
        if (callback)
            callback(check);
        return;
    }
    // The state and the callback are set before an ad is chosen, since the failure path below and
    // the listener methods rely on them. Without a unit, the callback thus gets `notShown` with
    // "No loaded" or "No network".
    openAd_.onAsked();
    callback_ = callback;
    reportShouldShow(page);

    const AdBiddable ad = chooseAd(page);
    AdAdapter* const unit = ad.getAdAdapter();
    if (!unit) {
        const char* const reason = TorvexPlatform::isNetworkAvailable() ? "No loaded" : "No network";
        torvex::sdkLog().info("Ads: No interstitial is shown at \"{}\": {}", page, reason);
        OrvGoogleAnalytics::getInstance()->onAdShowFailed(AdShowType::interstitial, reason);
        onIntersitialAdShowFailed(reason);
        return;
    }
    // This ad type is shown without the banner, which answer() brings back however the ad ends.
    if (unit->getAdType() == AdType_AppOpenAds_Admob)
        AdUtils::shared()->hideBanner();
    if (AdBidder* const bidder = ad.getBidder())
        bidder->showAd(this);
    else
        unit->show(this);
    event::AdWorthEventUtils::getInstance()->sendEventsInTimePoint(AWESendingTime::interShow);
}

void AdUtilsInterstitial::answer(const InterstitialShowResult& result) {
    // An ad that greets the player has hidden the banner, even if it has never opened.
    AdUtils::shared()->bringBackBanner();
    // The callback is taken out before it runs. It can therefore call show() again without its new
    // callback being erased, and a second report of the same end finds nobody to call.
    if (const ShowCallback callback = std::exchange(callback_, nullptr))
        callback(result);
}

void AdUtilsInterstitial::onIntersitialAdShown(AdAdapter* unit) {
    if (!noteOpened(unit))
        return;
    handleShown(unit);
    if (unit->getAdType() != AdType_Native_Torvex)
        event::AdWorthEventDataUtils::getInstance()->interShow();
    // The time is set on opening and again on closing, so in the end it tells when the ad closed.
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
}

void AdUtilsInterstitial::onIntersitialAdOverdue(AdAdapter* unit) {
    if (!isCurrentAd(unit))
        return;
    // endInVain() uses up the callback. If the ad still opens and closes later, nobody is called
    // for it unless show() has stored a new callback.
    openAd_.onOverdue();
    endInVain("Not opened");
}

// The report names no unit, so it is applied to the ad that was asked for last. show() also calls
// this itself when it gets no unit.
void AdUtilsInterstitial::onIntersitialAdShowFailed(const std::string& message) {
    openAd_.onEnded();
    endInVain(message);
}

// Only the waiting caller is answered here. It gets `notShown` even if the player saw the ad,
// because the close was not reported.
void AdUtilsInterstitial::giveUpEnd() {
    answer({false, notShown, "No end reported"});
}

void AdUtilsInterstitial::endInVain(const std::string& message) {
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(AdShowType::interstitial);
    answer({false, notShown, message});
    preloadAllAd();
}

void AdUtilsInterstitial::onIntersitialAdClosed(AdAdapter* unit) {
    if (!isCurrentAd(unit))
        return;
    // The ad must count as ended before answer() runs, because the callback may call show(), which
    // refuses while an ad is awaited.
    openAd_.onEnded();
    if (isClickValid()) {
        TorvexFile* const file = TorvexFile::getInstance();
        if (isClickCountedForAdmob(unit->getAdType()))
            file->addTotalInterstitialAdValidClickNum_admob();
        else if (unit->getAdType() == AdType_Interstitial_Facebook_Bid)
            file->addTotalInterstitialAdValidClickNum_facebook();
    }
    answer({true, closed, ""});
    preloadAllAd();
    handleClosed();
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
}

void AdUtilsInterstitial::onIntersitialAdClicked(AdAdapter* unit) {
    if (!isCurrentAd(unit))
        return;
    TorvexFile* const file = TorvexFile::getInstance();
    // A click on the current ad always raises the total. For the Admob types and Facebook bidding
    // it also raises the network's own count.
    file->addTotalInterstitialAdClickNum();
    if (isClickCountedForAdmob(unit->getAdType()))
        file->addTotalInterstitialAdClickNum_admob();
    else if (unit->getAdType() == AdType_Interstitial_Facebook_Bid)
        file->addTotalInterstitialAdClickNum_facebook();
    handleClicked();
}

}  // namespace ad
