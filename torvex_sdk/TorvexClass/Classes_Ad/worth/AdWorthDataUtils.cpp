#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/WorthTable.h"
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"

namespace ad {
namespace {

// Keys in the settings store.
constexpr char worthsKey[] = "adwdu_213_adType";
constexpr char totalWorthKey[] = "adwdu_213_total";
constexpr char showsKey[] = "adwdu_213_adType_adShow";
constexpr char totalShowsKey[] = "adwdu_213_total_adShow";

engine::SettingsStore& settings() {
    return *engine::SettingsStore::getInstance();
}

}  // namespace

AdWorthDataUtils* AdWorthDataUtils::getInstance() {
    static auto* const instance = new AdWorthDataUtils();
    return instance;
}

AdWorthDataUtils::AdWorthDataUtils()
    : totalWorth_(settings().getFloatForKey(totalWorthKey)),
      totalShows_(settings().getIntegerForKey(totalShowsKey)),
      worths_(readWorthTable<float>(worthsKey)),
      shows_(readWorthTable<int>(showsKey)) {}

void AdWorthDataUtils::addUserTotalAdWorthForAdType(const std::string& adKey, float worth) {
    worths_[adKey] += worth;
    storeWorthTable(worthsKey, worths_);
    totalWorth_ += worth;
    settings().setFloatForKey(totalWorthKey, totalWorth_);
    UnityEventManager::GetUnityEventManager()->UnityPurchaseEventCountEcpm(worth);

    shows_[adKey]++;
    storeWorthTable(showsKey, shows_);
    totalShows_++;
    settings().setIntegerForKey(totalShowsKey, totalShows_);

    // The events read the figures above.
    AdWorthStatistic::getInstance()->addShow(adKey, worth);
    auto* const events = event::AdWorthEventDataUtils::getInstance();
    events->addUserOldTotalAdWorthNum(worth);
    events->countAdshowNumForEvent();
}

}  // namespace ad
