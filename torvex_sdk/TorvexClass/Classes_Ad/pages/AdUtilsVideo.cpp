/*
 * Finds, loads and shows rewarded videos, and runs the game's functions as reports come in.
 * showVideo() keeps a single close function for the current video but a reward function for each
 * unit, because a unit may report its reward after another video has been asked for. Closing and
 * being overdue therefore matter only for the current ad, whereas a reward goes to the function
 * stored for its unit.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsVideo.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/RunOnce.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

using orvAnalytics::OrvGoogleAnalytics;

void logRefusal(const std::string& page, const char* reason) {
    torvex::sdkLog().info("Ads: No video is shown at \"{}\": {}", page, reason);
}

}  // namespace

bool AdUtilsVideo::hasVideo(const std::string& pageName) {
    if (!AdUtils::shared()->isInitialized())
        return false;
    const AdPage* const page = findPage(pageName);
    if (page && page->isReady())
        return true;
    if (!openAd_.isAwaited()) {
        preloadAllAd();
        AdServerBidPreloader::getInstance()->notifyAdShowFailed(AdShowType::video);
    }
    return false;
}

bool AdUtilsVideo::loadVideo(const std::string& pageName) {
    const AdPage* const page = AdUtils::shared()->isInitialized() ? findPage(pageName) : nullptr;
    if (!page || !page->isCheckChainOK() || page->isReady() || openAd_.isAwaited())
        return false;
    preloadAllAd();
    return TorvexPlatform::isNetworkAvailable();
}

void AdUtilsVideo::showVideo(const std::string& pageName, const std::function<void()>& onReward,
                             const std::function<void()>& onClose) {
    const bool isInitialized = AdUtils::shared()->isInitialized();
    // Here neither function runs, unlike in the refusals below, where `onClose` tells the game
    // that no video comes.
    if (isInitialized && openAd_.isAwaited()) {
        logRefusal(pageName, "another one is open");
        return;
    }
    const AdPage* const page = isInitialized ? findPage(pageName) : nullptr;
    if (!page)
        logRefusal(pageName, "there is no such placement yet");
    if (!page || !checkConditions(*page, pageName)) {
        if (onClose)
            onClose();
        return;
    }
    // If the end of an earlier video was not reported yet, it comes too late.
    endUnreportedAd();
    openAd_.onAsked();
    // Until this line `onClose_` may hold the function of the earlier video, so that one had to be
    // ended first.
    onClose_ = onClose;
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(pageName);
    OrvGoogleAnalytics::getInstance()->onAdShouldShow(OrvGoogleAnalytics::ANA_AD_TYPE::video, pageName, 0);

    const AdBiddable ad = chooseAd(pageName);
    // Stored before the unit is asked to show, so that its reports find the function. One left
    // from an earlier video of the same unit is replaced.
    if (ad.getAdAdapter())
        onReward_[ad.getAdAdapter()] = onReward;
    if (AdBidder* const bidder = ad.getBidder()) {
        bidder->showVideo(this);
    } else if (AdAdapter* const unit = ad.getAdAdapter()) {
        unit->showVideo(this);
    } else {
        const char* const reason = TorvexPlatform::isNetworkAvailable() ? "no_loaded" : "no_network";
        logRefusal(pageName, reason);
        OrvGoogleAnalytics::getInstance()->onAdShowFailed(AdShowType::video, reason);
        AdServerBidPreloader::getInstance()->notifyAdShowFailed(AdShowType::video);
        endShow();
        preloadAllAd();
    }
}

void AdUtilsVideo::cancelVideoCallback() {
    // `openAd_` is left alone, so an open video still keeps showVideo() from starting another. A
    // reward that comes after this is logged as one that nobody waits for.
    onReward_.clear();
    onClose_ = nullptr;
}

void AdUtilsVideo::onVideoAdShown(AdAdapter* unit) {
    if (noteOpened(unit))
        handleShown(unit);
}

void AdUtilsVideo::onVideoAdOverdue(AdAdapter* unit) {
    if (!isCurrentAd(unit))
        return;
    // Only `onClose` is used up. If video A is overdue, B is asked for and A then earns its
    // reward, A's function is still in `onReward_` and runs.
    openAd_.onOverdue();
    runOnce(onClose_);
    preloadAllAd();
}

void AdUtilsVideo::onVideoAdRewardGot(AdAdapter* unit) {
    // This is read before the reward function runs, as that may ask for another video and so
    // change which ad is current.
    const bool isCurrent = isCurrentAd(unit);
    if (isCurrent)
        openAd_.onRewarded();
    if (const auto waiting = onReward_.find(unit); waiting != onReward_.end())
        runOnce(waiting->second);
    else
        torvex::sdkLog().error("Ads: Nobody waits for the reward of {}.", unit->getShownLogName());
    if (!isCurrent)
        return;
    // The game's music waits until the video has closed.
    countValidClick();
    preloadAllAd();
}

void AdUtilsVideo::endShow() {
    // Ending the ad first lets `onClose` ask for the next video, which showVideo() refuses while
    // one is awaited.
    openAd_.onEnded();
    runOnce(onClose_);
    handleClosed();
}

void AdUtilsVideo::giveUpEnd() {
    runOnce(onClose_);
}

void AdUtilsVideo::onVideoAdClosed(AdAdapter* unit) {
    // An entry with an empty function is no error: the reward was given already, or the game
    // passed no function.
    if (const auto waiting = onReward_.find(unit); waiting != onReward_.end() && waiting->second)
        torvex::sdkLog().error("Ads: The ad of {} has closed without a reward.", unit->getShownLogName());
    if (!isCurrentAd(unit))
        return;
    endShow();
    preloadAllAd();
}

void AdUtilsVideo::onVideoAdClicked(AdAdapter* unit) {
    if (isCurrentAd(unit))
        handleClicked();
}

}  // namespace ad
