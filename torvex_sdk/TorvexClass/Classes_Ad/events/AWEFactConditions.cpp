#include <algorithm>
#include <string_view>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/CountryWorth.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace ad::event {
namespace {

GameTimeDataMonitor* monitor() {
    return GameTimeDataMonitor::getInstance();
}

bool listHas(const Json& config, std::string_view list, const std::string& text) {
    const Json::array_t& elements = jsonArray(config, list);
    return std::find(elements.begin(), elements.end(), Json(text)) != elements.end();
}

// ---- Days

/// The days from "start" to "end", both included.
struct DayRange {
    explicit DayRange(const Json& config, int missingStart = -1)
        : start(_initInt("start", missingStart, config)), end(_initInt("end", -1, config)) {}

    bool isValid() const { return start >= 0 && start <= end; }

    /// Counts the days for which `fits` returns true.
    template <typename Fits>
    int count(Fits fits) const {
        constexpr int64_t maxDays = 10000;  // A longer range would only hold up the game.
        int days = 0;
        for (int64_t day = start; day <= std::min(int64_t{end}, start + maxDays); day++)
            days += fits(static_cast<int>(day));
        return days;
    }

    const int start;
    const int end;
};

bool loginAndPlayOnce(const Json& config, const AdWorthEvent&) {
    const DayRange range(config);
    const auto missed = [](int day) {
        return !gtuser2::GTUser::getInstance()->isOneDayUserLoginAndPlay(day);
    };
    return range.isValid() && range.count(missed) == 0;
}

bool loginInRange(const Json& config, const AdWorthEvent&) {
    const DayRange range(config);
    const auto isLoginDay = [](int day) { return monitor()->isLoginDayUTC(day); };
    return range.isValid() && _initOperator(config)(range.count(isLoginDay), _initInt("count", -1, config));
}

bool todayInRange(const Json& config, const AdWorthEvent&) {
    const DayRange range(config);
    const int today = getUserDays(_initTimeType(config));
    return range.isValid() && range.start <= today && today <= range.end;
}

/// Returns whether the figure of enough days in the range fits "value".
bool holdsOnDays(const Json& config, std::string_view countKey, int (*figureOf)(int day)) {
    const RelationalOperator holds = _initOperator(config);
    const int value = _initInt("value", 999, config);
    const auto fits = [&](int day) { return holds(figureOf(day), value); };
    return DayRange(config, 999).count(fits) >= _initInt(countKey, 1, config);
}

bool anyDayPlayTime(const Json& config, const AdWorthEvent&) {
    if (_initBool("isUTC", true, config))
        return holdsOnDays(config, "count",
                           [](int day) { return monitor()->getPlayTimeInDaySec(day, true) / 60; });
    return holdsOnDays(config, "count",
                       [](int day) { return gtuser2::GTUser::getInstance()->getSomeDayGameTime(day) / 60; });
}

bool anyDayGTUseCount(const Json& config, const AdWorthEvent&) {
    return holdsOnDays(config, "day_count",
                       [](int day) { return gtuser2::GTUser::getInstance()->getSomeDayUseCount(day); });
}

bool firstDayPlayTimeOver20(const Json&, const AdWorthEvent&) {
    return AdWorthEventDataUtils::getInstance()->isHaveEventRecordForFirstDay20Mins() ||
           monitor()->getPlayTimeInDaySec(0, false) >= 20 * 60;
}

/// Returns whether each day of the table "usedConfig" had at least the minutes that stand there.
bool specificDayMinPlayMinutes(const Json& config, const AdWorthEvent&) {
    const std::map<int, int> table = AdWorthEventDataUtils::getInstance()->getSpecificDayMinPlayMinutesConfig(
        jsonString(config, "usedConfig"));
    return std::all_of(table.begin(), table.end(), [](const auto& entry) {
        return monitor()->getPlayTimeInDaySec(entry.first, true) / 60 >= entry.second;
    });
}

/// Returns whether any day of the table "usedConfig" had at least that part of the second day's time.
bool playTimeRatioOfDay1(const Json& config, const AdWorthEvent&) {
    const AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    return hasPlayTimeRatioOfDay1(data->getPlayTimeRatioOfDay1Config(jsonString(config, "usedConfig")),
                                  false);
}

// ---- Events

bool otherEvent(const Json& config, const AdWorthEvent&) {
    const Json::array_t& indexes = jsonArray(config, "value");
    return std::any_of(indexes.begin(), indexes.end(), [](const Json& index) {
        return AdWorthEventUtils::getInstance()->getEventResult(jsonInt(index));
    });
}

/// Asks for the event "idx", else for the one called "name", else for the event itself.
bool hasBeenSent(const Json& config, const AdWorthEvent& event) {
    const int index = _initInt("idx", -1, config);
    const std::string name = jsonString(config, "name");
    bool sent = false;
    if (index != -1)
        sent = AdWorthEventUtils::getInstance()->getEventHasBeSent(index);
    else if (!name.empty())
        sent = AdWorthEvent::getSendCount(name) > 0;
    else
        sent = event.isEventHasBeenSent();
    return sent == jsonBool(config, "value");
}

bool onlyOnceADay(const Json&, const AdWorthEvent& event) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    return tool->getIntervalDayForFirstLaunchUTC() >
           tool->getIntervalDayForFirstLaunchUTC(event.getLastSendTime());
}

// ---- The install and the player

/// Returns whether the player's ads have earned what a player of that country costs.
bool costRecovery(const Json&, const AdWorthEvent&) {
    const float cost = getCountryWorth(AdWorthUtils::getInstance()->findCountry());
    return cost > 0 && AdWorthDataUtils::getInstance()->getUserTotalAdWorth() / 1000 >= cost;
}

bool countrys(const Json& config, const AdWorthEvent&) {
    return listHas(config, "include", AdWorthUtils::getInstance()->findCountry());
}

bool appType(const Json& config, const AdWorthEvent&) {
    return listHas(config, "types", TorvexAppConfig::getInstance()->getAppType());
}

bool userGroup(const Json& config, const AdWorthEvent&) {
    return _initInt("value", -1, config) == GameContext::getInstance().userGroup;
}

/// Returns whether the game has set the switch "key" in the settings store.
bool custom(const Json& config, const AdWorthEvent&) {
    const std::string key = jsonString(config, "key");
    return !key.empty() && engine::SettingsStore::getInstance()->getBoolForKey(key.c_str());
}

struct Fact {
    std::string_view name;
    bool (*holds)(const Json& config, const AdWorthEvent& event);
};

constexpr Fact facts[] = {
    {"loginAndPlayOnce", loginAndPlayOnce},
    {"loginInRange", loginInRange},
    {"todayInRange", todayInRange},
    {"anyDayPlayTime", anyDayPlayTime},
    {"anyDayGTUseCount", anyDayGTUseCount},
    {"firstDayPlayTimeOver20", firstDayPlayTimeOver20},
    {"specificDayMinPlayMinutes", specificDayMinPlayMinutes},
    {"playTimeRatioOfDay1", playTimeRatioOfDay1},
    {"otherEvent", otherEvent},
    {"hasBeenSent", hasBeenSent},
    {"onlyOnceADay", onlyOnceADay},
    {"costRecovery", costRecovery},
    {"countrys", countrys},
    {"appType", appType},
    {"userGroup", userGroup},
    {"custom", custom},
};

class FactCondition : public AWECondition {
public:
    FactCondition(const Fact& fact, const Json& config) : fact_(fact), config_(config) {}
    bool getResult(const AdWorthEvent& event) override { return fact_.holds(config_, event); }

private:
    const Fact& fact_;
    const Json config_;
};

// ---- The source of the install

struct SourceName {
    std::string_view name;
    std::string (adsource::AdSourceUtils::*get)() const;
};

constexpr SourceName sourceNames[] = {
    {"channelName", &adsource::AdSourceUtils::getCurrentChannel},
    {"subChannelName", &adsource::AdSourceUtils::getCurrentSubChannelFrom},
};

/// The regular expression "regex" must describe the whole name.
class SourceCondition : public AWECondition {
public:
    SourceCondition(const SourceName& sourceName, const Json& config)
        : sourceName_(sourceName), pattern_(jsonString(config, "regex")) {}
    bool getResult(const AdWorthEvent&) override {
        return pattern_.matches((adsource::AdSourceUtils::getInstance()->*sourceName_.get)());
    }

private:
    const SourceName& sourceName_;
    const AWETextPattern pattern_;
};

}  // namespace

std::unique_ptr<AWECondition> createFactCondition(const std::string& name, const Json& config) {
    for (const Fact& fact : facts)
        if (fact.name == name)
            return std::make_unique<FactCondition>(fact, config);
    for (const SourceName& sourceName : sourceNames)
        if (sourceName.name == name)
            return std::make_unique<SourceCondition>(sourceName, config);
    return nullptr;
}

}  // namespace ad::event
