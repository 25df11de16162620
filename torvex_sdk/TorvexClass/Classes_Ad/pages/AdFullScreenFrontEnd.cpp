#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFullScreenFrontEnd.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/WeakPtr.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

constexpr const char* clickStopwatch = "StatisticsAdClickedTimeSec";
/// How long after the player's return a network may take to report the end of its ad.
constexpr float longestReport = 5;

}  // namespace

AdBiddable AdFullScreenFrontEnd::chooseAd(const std::string& page) {
    engine::mainScheduler().unschedule(&AdFullScreenFrontEnd::onEndOverdue, this);  // It is for the last ad.
    const AdBiddable best = findPage(page)->getMaxPriceBiddable();
    currentPage_ = page;
    currentUnit_ = best.getAdAdapter();
    if (currentUnit_)
        currentUnit_->setPlacement(page);
    levelBelow_ = false;
    return best;
}

void AdFullScreenFrontEnd::setShowing(bool showing) {
    if (showing) {
        openAd_.onOtherOpened();
        return;
    }
    openAd_.onReturn();
    awaitEnd();
    // An ad may have opened while the player was away. That report is about to be delivered.
    if (!openAd_.isAwaited() && !openAd_.isOverdue())
        return;
    engine::performOnMainThread([self = engine::WeakPtr(this)] {
        if (self)
            self->openAd_.onReturn();
    });
}

void AdFullScreenFrontEnd::awaitEnd() {
    engine::mainScheduler().schedule(&AdFullScreenFrontEnd::onEndOverdue, this, 0, 0, longestReport);
}

void AdFullScreenFrontEnd::onEndOverdue(float) {
    if (!openAd_.isOpen() || openAd_.isOnScreen())
        return;
    // The maker's own ads are layers of the game, and stay open while the player is away.
    if (AdUtils::shared()->getHouseAd().coversGame())
        awaitEnd();
    else
        endUnreportedAd();
}

void AdFullScreenFrontEnd::onLevelStart() {
    // A level can start below the view of an ad, but nobody can play on to the next one.
    if (!openAd_.isOnScreen() || std::exchange(levelBelow_, true))
        endUnreportedAd();
}

void AdFullScreenFrontEnd::endUnreportedAd() {
    const bool wasOpen = openAd_.isOpen();
    openAd_.onUncovered();
    if (!wasOpen)
        return;
    torvex::sdkLog().error("Ads: The end of the ad of {} was not reported.", currentUnit_->getShownLogName());
    // A unit that seems to be on the screen would not load the ads that it wins on the server.
    if (currentUnit_->isShowing())
        currentUnit_->releaseRes();
    preloadAllAd();
    AdUtils::shared()->resumeGame();
    giveUpEnd();
}

bool AdFullScreenFrontEnd::noteOpened(const AdAdapter* unit) {
    if (!isCurrentAd(unit))
        return false;
    openAd_.onOpened();
    return openAd_.isOpen();
}

void AdFullScreenFrontEnd::handleShown(const AdAdapter* unit) const {
    TorvexAdStatistics::getInstance()->sendAdPositionShow(currentPage_);
    TorvexTool::getInstance()->resetStartTime(clickStopwatch);
    TorvexFile::getInstance()->addTotalAdShowNum();
    gtuser2::GTUser::getInstance()->hasDisplayPlacement(currentPage_,
                                                        unit->getAdType() == AdType_Native_Torvex);
    AdUtils::pauseGame();
    AdServerBidPreloader::getInstance()->notifyAdShow(unit->getAdShowType());
}

void AdFullScreenFrontEnd::handleClicked() const {
    TorvexAdStatistics::getInstance()->sendAdVipUser();
    const int level = TorvexUserData::getInstance()->getCurLevel();
    TorvexFile* const file = TorvexFile::getInstance();
    file->setLevelAdClick(level, file->getLevelAdClick(level) + 1);
    TorvexTool::getInstance()->setStartTime(clickStopwatch);
    gtuser2::GTUser::getInstance()->clickPlacement(currentPage_);
}

void AdFullScreenFrontEnd::handleClosed() const {
    countValidClick();
    AdUtils::shared()->resumeGame();
}

void AdFullScreenFrontEnd::countValidClick() {
    if (!isClickValid())
        return;
    TorvexFile::getInstance()->addTotalInterstitialAdValidClickNum();
    TorvexTool::getInstance()->resetStartTime(clickStopwatch);
}

bool AdFullScreenFrontEnd::isClickValid() {
    constexpr int validClickSeconds = 5;
    return TorvexTool::getInstance()->getIntervalTimeForStart(clickStopwatch) >= validClickSeconds;
}

}  // namespace ad
