/*
 * Answers yes-or-no conditions about days, earlier events, the install and the player.
 * createFactCondition() looks the name up in two tables. A reader from the first takes the
 * parameters from the settings once and returns a Question, a closure that FactCondition runs at
 * each getResult(). The second table is for names that are matched against a regular expression.
 * The parameters therefore stay fixed, while play time, logins and the like are looked up anew for
 * each event.
 */
#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/format.h>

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
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad::event {
namespace {

GameTimeDataMonitor* monitor() {
    return GameTimeDataMonitor::getInstance();
}

/// A condition whose parameters were read. It holds if this returns true.
using Question = std::function<bool(const AdWorthEvent& event)>;

// Members of the list that are not texts are skipped, and duplicates fall together in the set. An
// empty set contains nothing, so a condition built on it never holds.
std::set<std::string> readTexts(const SettingsNode& config, std::string_view list) {
    std::set<std::string> texts;
    for (const SettingsNode& text : config.at(list).elements()) {
        if (text.json().is_string())
            texts.insert(jsonString(text.json()));
    }
    return texts;
}

// ---- Days

/// The days from "start" to "end", both included.
struct DayRange {
    explicit DayRange(const SettingsNode& config)
        : start(_initInt("start", -1, config, mustExist)), end(_initInt("end", -1, config, mustExist)) {}

    // Days count from 0, so the default of -1 makes a range invalid. A range of one day, such as 0
    // to 0, is valid.
    bool isValid() const { return start >= 0 && start <= end; }

    /// Counts the days for which `fits` returns true.
    template <typename Fits>
    int count(Fits fits) const {
        constexpr int64_t maxDays = 10000;  // A longer range would only hold up the game.
        int days = 0;
        // The 64-bit day keeps `start + maxDays` and the increment from overflowing near the
        // largest int. The cut end is included too: a range from 0 to 20000 stops after day 10000.
        // A reversed range counts 0 days.
        for (int64_t day = start; day <= std::min(int64_t{end}, start + maxDays); day++)
            days += fits(static_cast<int>(day));
        return days;
    }

    int start;
    int end;
};

Question loginAndPlayOnce(const SettingsNode& config) {
    return [range = DayRange(config)](const AdWorthEvent&) {
        const auto missed = [](int day) {
            return !gtuser2::GTUser::getInstance()->isOneDayUserLoginAndPlay(day);
        };
        // The validity must be part of the answer: a reversed range such as 5 to 3 counts no
        // missed days, and would otherwise look like a player who came on each of them.
        return range.isValid() && range.count(missed) == 0;
    };
}

Question loginInRange(const SettingsNode& config) {
    const DayRange range(config);
    const RelationalOperator holds = _initOperator(config);
    const int count = _initInt("count", 0, config, mustExist);
    return [range, holds, count](const AdWorthEvent&) {
        const auto isLoginDay = [](int day) { return monitor()->isLoginDayUTC(day); };
        // The number of login days stands on the left of the operator, and "count" on the right.
        // For the range 2 to 5 with logins on days 2, 3 and 5, the operator gets 3. An invalid
        // range fails before that, since its 0 days could satisfy an operator such as "less than".
        return range.isValid() && holds(range.count(isLoginDay), count);
    };
}

Question todayInRange(const SettingsNode& config) {
    return [range = DayRange(config), timeType = _initTimeType(config)](const AdWorthEvent&) {
        const int today = getUserDays(timeType);
        return range.isValid() && range.start <= today && today <= range.end;
    };
}

/// Asks whether the figure of enough days in the range fits "value".
Question holdsOnDays(const SettingsNode& config, std::string_view countKey, int (*figureOf)(int day)) {
    const DayRange range(config);
    const RelationalOperator holds = _initOperator(config);
    const int value = _initInt("value", 0, config, mustExist);
    const int count = _initInt(countKey, 1, config);
    return [figureOf, range, holds, value, count](const AdWorthEvent&) {
        // Two comparisons are at work: the operator from the settings judges each day, and the
        // number of fitting days must then reach `count`. If the operator means "at least",
        // "value" is 10 and `count` is 2, days with 12, 3 and 10 are enough. The default of 1 asks
        // for a single fitting day.
        return range.count([&](int day) { return holds(figureOf(day), value); }) >= count;
    };
}

Question anyDayPlayTime(const SettingsNode& config) {
    // The source is chosen here and not inside a lambda, because holdsOnDays() takes a plain
    // function pointer and its lambdas can't capture the flag. Both sources are divided down to
    // whole minutes, so 659 seconds count as 10.
    if (_initBool("isUTC", true, config))
        return holdsOnDays(config, "count",
                           [](int day) { return monitor()->getPlayTimeInDaySec(day, true) / 60; });
    return holdsOnDays(config, "count",
                       [](int day) { return gtuser2::GTUser::getInstance()->getSomeDayGameTime(day) / 60; });
}

Question anyDayGTUseCount(const SettingsNode& config) {
    return holdsOnDays(config, "day_count",
                       [](int day) { return gtuser2::GTUser::getInstance()->getSomeDayUseCount(day); });
}

Question firstDayPlayTimeOver20(const SettingsNode&) {
    return [](const AdWorthEvent&) {
        // The event record is asked first, and if there is one, the play time no longer matters.
        // Otherwise 1200 seconds on day 0 are enough, so exactly 20 minutes hold as well.
        return AdWorthEventDataUtils::getInstance()->isHaveEventRecordForFirstDay20Mins() ||
               monitor()->getPlayTimeInDaySec(0, false) >= 20 * 60;
    };
}

/// Asks whether each day of the table "usedConfig" had at least the minutes that stand there.
Question specificDayMinPlayMinutes(const SettingsNode& config) {
    const std::string name = config.getString("usedConfig");
    const AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    const std::map<int, int> table = data->getSpecificDayMinPlayMinutesConfig(name);
    // An unknown name is rejected, whereas an empty table is only tolerated. The distinction
    // matters because all_of holds on an empty table, so without the rejection a misspelt name
    // could let events through.
    if (!data->hasSpecificDayMinPlayMinutesConfig(name))
        config.reject(fmt::format("there is no table \"{}\"", name));
    else if (table.empty())
        config.tolerate(fmt::format("the table \"{}\" has no days", name));
    return [table](const AdWorthEvent&) {
        // An entry of 15 minutes for day 2 needs 900 seconds on that day: 899 / 60 gives 14 and
        // fails. One day that falls short is enough to fail the whole condition.
        return std::all_of(table.begin(), table.end(), [](const auto& entry) {
            return monitor()->getPlayTimeInDaySec(entry.first, true) / 60 >= entry.second;
        });
    };
}

/// Asks whether any day of the table "usedConfig" had at least that part of the second day's time.
Question playTimeRatioOfDay1(const SettingsNode& config) {
    const std::map<int, float> table =
        AdWorthEventDataUtils::getInstance()->getPlayTimeRatioOfDay1Config(config.getString("usedConfig"));
    return [table](const AdWorthEvent&) { return hasPlayTimeRatioOfDay1(table, false); };
}

// ---- Events

Question otherEvent(const SettingsNode& config) {
    std::vector<int> indexes;
    config.require("value");
    for (const SettingsNode& index : config.at("value").elements())
        indexes.push_back(jsonInt(index.json()));
    return [indexes](const AdWorthEvent&) {
        // One listed event with a positive result is enough, and the search ends there. An empty
        // list never holds.
        return std::any_of(indexes.begin(), indexes.end(),
                           [](int index) { return AdWorthEventUtils::getInstance()->getEventResult(index); });
    };
}

/// Asks for the event "idx", else for the one called "name", else for the event itself.
Question hasBeenSent(const SettingsNode& config) {
    const int index = _initInt("idx", -1, config);
    const std::string name = config.getString("name");
    const bool value = _initBool("value", false, config, mustExist);
    return [index, name, value](const AdWorthEvent& event) {
        bool sent = false;
        // An index other than -1 takes precedence over a name, even if both are given. With
        // "value" false the condition holds as long as nothing was sent, and with true only after
        // a send.
        if (index != -1)
            sent = AdWorthEventUtils::getInstance()->getEventHasBeSent(index);
        else if (!name.empty())
            sent = AdWorthEvent::getSendCount(name) > 0;
        else
            sent = event.isEventHasBeenSent();
        return sent == value;
    };
}

Question onlyOnceADay(const SettingsNode&) {
    // The last send is that of the event being judged, so one event doesn't use up the day of
    // another.
    return [](const AdWorthEvent& event) { return isNewDay(utcDay(), utcDay(event.getLastSendTime())); };
}

// ---- The install and the player

/// Asks whether the player's ads have earned what a player of that country costs.
Question costRecovery(const SettingsNode&) {
    return [](const AdWorthEvent&) {
        const float cost = getCountryWorth(AdWorthUtils::getInstance()->findCountry());
        // Without the test for a positive cost, a country worth 0 would count as recovered at
        // once. The total is divided by 1000 before it is compared: a cost of 2 needs a total of
        // 2000.
        return cost > 0 && AdWorthDataUtils::getInstance()->getUserTotalAdWorth() / 1000 >= cost;
    };
}

Question countrys(const SettingsNode& config) {
    // The list is read once, but the country is looked up at each question, so a country that
    // becomes known later is taken into account.
    return [countries = readTexts(config, "include")](const AdWorthEvent&) {
        return countries.contains(AdWorthUtils::getInstance()->findCountry());
    };
}

Question appType(const SettingsNode& config) {
    return [types = readTexts(config, "types")](const AdWorthEvent&) {
        return types.contains(TorvexAppConfig::getInstance()->getAppType());
    };
}

Question userGroup(const SettingsNode& config) {
    return [group = _initInt("value", 0, config, mustExist)](const AdWorthEvent&) {
        return group == GameContext::getInstance().userGroup;
    };
}

/// Asks whether the game has set the switch "key" in the settings store.
Question custom(const SettingsNode& config) {
    return [key = config.getString("key")](const AdWorthEvent&) {
        // An empty key fails without asking the store.
        return !key.empty() && engine::SettingsStore::getInstance()->getBoolForKey(key.c_str());
    };
}

struct Fact {
    std::string_view name;
    Question (*read)(const SettingsNode& config);
};

// The names are what the settings use and must match exactly, including the spelling "countrys". A
// new fact needs a reader and a line here.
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
    explicit FactCondition(Question question) : question_(std::move(question)) {}
    bool getResult(const AdWorthEvent& event) override { return question_(event); }

private:
    const Question question_;
};

// ---- The source of the install

struct SourceName {
    std::string_view name;
    // A pointer to a const method without parameters, which SourceCondition calls on the
    // AdSourceUtils singleton at each question.
    std::string (adsource::AdSourceUtils::*get)() const;
};

constexpr SourceName sourceNames[] = {
    {"channelName", &adsource::AdSourceUtils::getCurrentChannel},
    {"subChannelName", &adsource::AdSourceUtils::getCurrentSubChannelFrom},
};

/// The regular expression "regex" must describe the whole name.
class SourceCondition : public AWECondition {
public:
    SourceCondition(const SourceName& sourceName, const SettingsNode& config)
        : sourceName_(sourceName), pattern_(config.getString("regex")) {
        config.require("regex");
    }
    bool getResult(const AdWorthEvent&) override {
        return pattern_.matches((adsource::AdSourceUtils::getInstance()->*sourceName_.get)());
    }

private:
    // Refers to an entry of the table `sourceNames`, which lives as long as the program. A
    // reference to a temporary would dangle here.
    const SourceName& sourceName_;
    const AWETextPattern pattern_;
};

}  // namespace

std::unique_ptr<AWECondition> createFactCondition(const std::string& name, const SettingsNode& config) {
    for (const Fact& fact : facts)
        if (fact.name == name)
            return std::make_unique<FactCondition>(fact.read(config));
    for (const SourceName& sourceName : sourceNames)
        if (sourceName.name == name)
            return std::make_unique<SourceCondition>(sourceName, config);
    // Null means that the name is in neither table, and lets createSingleCondition() go on to the
    // worth conditions.
    return nullptr;
}

}  // namespace ad::event
