#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"

#include <algorithm>

#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"

namespace ad {
namespace {

constexpr const char* totalKey = "AdTimeCountUtils_InGameTimeTotal_savekey";

/// Returns the seconds of all foreground periods that have ended.
int64_t storedTotal() {
    return std::max(0, engine::SettingsStore::getInstance()->getIntegerForKey(totalKey));
}

}  // namespace

AdTimeCountUtils* AdTimeCountUtils::getInstance() {
    static auto* const instance = new AdTimeCountUtils();
    return instance;
}

AdTimeCountUtils::AdTimeCountUtils() : periodStart_(engine::wallTime()) {}

int64_t AdTimeCountUtils::secondsInGame() const {
    return storedTotal() + (paused_ ? 0 : engine::wallTime() - periodStart_);
}

void AdTimeCountUtils::onAppPause() {
    engine::SettingsStore::getInstance()->setIntegerForKey(totalKey, static_cast<int>(secondsInGame()));
    paused_ = true;
}

void AdTimeCountUtils::onAppResume() {
    if (!paused_)
        return;
    periodStart_ = engine::wallTime();
    paused_ = false;
}

void AdTimeCountUtils::setLevelStartTime() {
    levelStart_ = static_cast<int>(secondsInGame());
}

void AdTimeCountUtils::countLevelStartTime() {
    const int levelTime = static_cast<int>(secondsInGame()) - levelStart_;
    if (levelTime < 0)
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onFacebookBannerBid(levelStart_, levelTime);
}

}  // namespace ad
