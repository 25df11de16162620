/*
 * Adds up foreground seconds from a stored total and the period that is running now. A pause moves
 * the running period into the total, and a resume starts the next one. Level and banner times are
 * differences between two readings of that sum, so time in the background does not count for them.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"

#include <algorithm>
#include <utility>

#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"

namespace ad {
namespace {

constexpr const char* totalKey = "AdTimeCountUtils_InGameTimeTotal_savekey";

AdTimeCountUtils* instance = nullptr;

}  // namespace

AdTimeCountUtils* AdTimeCountUtils::getInstance() {
    if (!instance)
        instance = new AdTimeCountUtils();
    return instance;
}

void AdTimeCountUtils::destroyInstance() {
    // The stored total survives, but the seconds since the last pause are not added to it here.
    // Pointers from getInstance() are invalid afterwards.
    delete std::exchange(instance, nullptr);
}

AdTimeCountUtils::AdTimeCountUtils() : periodStart_(engine::wallTime()) {}

int64_t AdTimeCountUtils::getInGameTimeTotal() {
    return std::max(0, engine::SettingsStore::getInstance()->getIntegerForKey(totalKey));
}

// With 100 seconds stored and a period begun 30 seconds ago this is 130. While paused it is the
// stored total alone, so a second onAppPause() in a row adds nothing.
int64_t AdTimeCountUtils::getInGameTimeTotalNow() const {
    return getInGameTimeTotal() + (paused_ ? 0 : engine::wallTime() - periodStart_);
}

void AdTimeCountUtils::addInGameTimeTotal(int64_t seconds) {
    engine::SettingsStore::getInstance()->setIntegerForKey(totalKey,
                                                           static_cast<int>(getInGameTimeTotal() + seconds));
}

void AdTimeCountUtils::setInGameTimeStart() {
    periodStart_ = engine::wallTime();
}

void AdTimeCountUtils::onAppPause() {
    // If the device's clock was set back, nobody knows how long the period was.
    addInGameTimeTotal(std::max<int64_t>(getInGameTimeTotalNow() - getInGameTimeTotal(), 0));
    // Must come after the total is stored: once this is set, the running period counts as 0.
    paused_ = true;
}

void AdTimeCountUtils::onAppResume() {
    // Without a pause before it, a restart would throw away the seconds of the running period.
    if (!paused_)
        return;
    setInGameTimeStart();
    paused_ = false;
}

void AdTimeCountUtils::setLevelStartTime() {
    levelStart_ = static_cast<int>(getInGameTimeTotalNow());
}

void AdTimeCountUtils::countLevelStartTime() {
    constexpr int shortLevelTime = 5;
    // A level of 6 seconds is kept. One of 0 to 5 leaves the previous value as it is, and a
    // negative one is only reported.
    const int levelTime = static_cast<int>(getInGameTimeTotalNow()) - levelStart_;
    if (levelTime > shortLevelTime)
        lastLevelTime_ = levelTime;
    else if (levelTime < 0)
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onFacebookBannerBid(levelStart_, levelTime);
}

void AdTimeCountUtils::setFacebookShowTime(bool on) {
    // Switching on again while the clock runs restarts it from 0.
    bannerStart_ = on ? std::optional(getInGameTimeTotalNow()) : std::nullopt;
}

int AdTimeCountUtils::getFacebookShowTime() const {
    constexpr int stopped = 9999999;
    return bannerStart_ ? static_cast<int>(getInGameTimeTotalNow() - *bannerStart_) : stopped;
}

}  // namespace ad
