/*
 * Shows one banner at a time and replaces it on a repeating timer. The first banner can come from
 * onBannerAdReadyToShow(), later ones come through refresh(), and both paths end in showBanner(),
 * which makes the unit current, asks its bidder or the unit itself to show it, and sets the timer.
 * The unit reports back to onBannerAdShown(), which loads new ads. Visibility depends on two flags
 * together, the game's wish and whether something covers the game, so a unit can be current and
 * yet hidden.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsBanner.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

using orvAnalytics::OrvGoogleAnalytics;

/// How often the first banner is tried while none was ready in time.
constexpr float firstRefreshSeconds = 50;

void reportShouldShow() {
    AdWorthLogSender::getInstance()->onAdShouldShow_Banner();
    OrvGoogleAnalytics::getInstance()->onAdShouldShow(OrvGoogleAnalytics::ANA_AD_TYPE::banner, "banner", 0);
}

void reportFailure(const char* reason) {
    torvex::sdkLog().info("Ads: No new banner is shown: {}", reason);
    OrvGoogleAnalytics::getInstance()->onAdShowFailed(AdShowType::banner, reason);
}

}  // namespace

// The Facebook setting is applied after start(), and a choice made earlier through
// setRefreshFacebook() wins over the configuration. The last call shows a banner if one is ready
// already, and makes sure that the timer runs.
void AdUtilsBanner::init(AdSection section, int refreshSeconds) {
    refreshSeconds_ = refreshSeconds;
    start(std::move(section));
    setRefreshFacebook(refreshFacebook_.value_or(TorvexAppConfig::getInstance()->isRefreshFacebookAd()));
    onBannerAdReadyToShow();
}

// ---- Whether it is visible

void AdUtilsBanner::visibleShow() {
    // The wish is kept even if it cannot be met now. While the game is covered nothing appears,
    // and _setShow() later finds `wanted_` true and shows the unit.
    wanted_ = true;
    if (currentUnit_ && allowed_)
        currentUnit_->visibleShow();
}

void AdUtilsBanner::visibleHide() {
    wanted_ = false;
    if (currentUnit_)
        currentUnit_->visibleHide();
}

void AdUtilsBanner::_setShow() {
    allowed_ = true;
    if (currentUnit_ && wanted_)
        currentUnit_->visibleShow();
}

void AdUtilsBanner::_setHide() {
    allowed_ = false;
    if (currentUnit_)
        currentUnit_->visibleHide();
}

void AdUtilsBanner::onLevelStartCheckIsShowOnlyInLevelReady() const {
    const AdPage* const page = findBannerPage();
    if (page && !isBannerVisible())
        checkConditions(*page, placement);
}

// ---- Which banner is shown

void AdUtilsBanner::onBannerAdReadyToShow() {
    // `currentUnit_` is not set back to null once a banner was shown, so this block serves only
    // the first one. Later calls just make sure that the timer runs.
    if (!currentUnit_ && isBannerVisible()) {
        const AdPage* const page = findBannerPage();
        if (!page) {
            reportFailure(conditionFailure);
        } else if (checkConditions(*page, placement)) {
            reportShouldShow();
            const AdBiddable best = page->getMaxPriceBiddable();
            if (best.getAdAdapter()) {
                showBanner(best);
                if (TorvexDelegate* const game = GameContext::getInstance().delegate)
                    game->bannerFirstShowCallback();
            } else {
                reportFailure("no_loaded");
            }
        }
    }
    // This changes nothing if showBanner() has just set the timer. With 30 configured seconds, a
    // banner that is ready at once gives a timer of 30. Otherwise refresh() tries every 50 seconds
    // until one is shown, which changes the timer to 30.
    setScheduleAutoRefresh(firstRefreshSeconds);
}

void AdUtilsBanner::setScheduleAutoRefresh(float seconds) {
    if (!engine::mainScheduler().isScheduled(&AdUtilsBanner::refresh, this))
        _scheduleAutoRefresh(seconds);
}

void AdUtilsBanner::resetScheduleAutoRefresh(float seconds) {
    // setScheduleAutoRefresh() does not set `scheduledSeconds_`, so the first banner restarts the
    // timer even if both times are 50. After that, a banner with the same interval leaves the
    // running timer alone.
    if (std::exchange(scheduledSeconds_, seconds) != seconds)
        _scheduleAutoRefresh(seconds);
}

void AdUtilsBanner::_scheduleAutoRefresh(float seconds) {
    engine::mainScheduler().schedule(&AdUtilsBanner::refresh, this, seconds, engine::Scheduler::repeatForever,
                                     0);
}

void AdUtilsBanner::refresh(float) {
    AdRule::getInstance()->updateGroup();
    const AdPage* const page = findBannerPage();
    if (!page || !checkConditions(*page, placement))
        return;
    // Visibility is checked after the conditions, so a hidden banner is reported as a failure only
    // if they would have let it show.
    if (!isBannerVisible()) {
        reportFailure("banner_set_hide");
        return;
    }
    reportShouldShow();
    _refreshBanner(page->getMaxPriceBiddable());
}

void AdUtilsBanner::_refreshBanner(const AdBiddable& ad) {
    if (!findBannerPage() || !isBannerVisible())
        return;
    if (!ad.getAdAdapter()) {
        reportFailure("no_loaded");
        AdServerBidPreloader::getInstance()->notifyAdShowFailed(AdShowType::banner);
        preloadAllAd();
        return;
    }
    // A unit that shows its own next ad must stay visible. Only one that gives way to another is
    // hidden.
    if (currentUnit_ && currentUnit_ != ad.getAdAdapter())
        currentUnit_->visibleHide();
    showBanner(ad);
}

void AdUtilsBanner::showBanner(const AdBiddable& ad) {
    if (TorvexPlatform::isNetworkAvailable())
        OrvGoogleAnalytics::getInstance()->onInternetOKShouldShowAd("banner");
    // The unit becomes current before it is asked to show, because onBannerAdShown() hides a unit
    // that is not current. The callers have checked that it is not null.
    currentUnit_ = ad.getAdAdapter();
    currentUnit_->setPlacement(placement);
    if (AdBidder* const bidder = ad.getBidder())
        bidder->showBanner(this);
    else
        currentUnit_->showBanner(this);
    resetScheduleAutoRefresh(static_cast<float>(refreshSeconds_));
}

void AdUtilsBanner::onBannerAdShown(AdAdapter* unit) {
    // It may have been hidden or replaced while it was opening.
    if (unit != currentUnit_ || !isBannerVisible())
        unit->visibleHide();
    preloadAllAd();
    AdServerBidPreloader::getInstance()->notifyAdShow(AdShowType::banner);
}

void AdUtilsBanner::setRefreshFacebook(bool refresh) {
    refreshFacebook_ = refresh;
    const auto facebook = getBidders().find("facebook");
    if (facebook == getBidders().end())
        return;
    for (AdBidder* const bidder : facebook->second)
        bidder->setRefreshable(refresh);
}

void AdUtilsBanner::_pauseBanner() {
    if (currentUnit_)
        currentUnit_->pauseBanner();
    pausedUnit_ = currentUnit_;
}

void AdUtilsBanner::_resumeBanner() {
    // The current banner must be hidden before `currentUnit_` is overwritten below, since this
    // class would then no longer know it.
    _hideLastBanner();
    if (!pausedUnit_)
        return;
    currentUnit_ = std::exchange(pausedUnit_, nullptr);
    // Otherwise it appears when banners are visible again.
    if (isBannerVisible())
        currentUnit_->resumeBanner();
}

void AdUtilsBanner::_hideLastBanner() {
    if (currentUnit_)
        currentUnit_->visibleHide();
}

}  // namespace ad
