#include <algorithm>
#include <cstdint>
#include <limits>
#include <map>
#include <string_view>

#include <fmt/format.h>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad::event {
namespace {

AdWorthEventDataUtils* data() {
    return AdWorthEventDataUtils::getInstance();
}

/// Returns the second worth key that belongs to `key`, or -1 if there is none. It gathers worth as well, with
/// which a condition may fill up the first one.
int backupKeyOf(int key) {
    constexpr int distance = 1000;
    return key > 0 && key <= std::numeric_limits<int>::max() / distance ? key * distance : -1;
}

/// Compares the unsent worth of the worth key "key" with "value", in dollars.
class UnsentWorth {
public:
    explicit UnsentWorth(const SettingsNode& config)
        : key_(_initInt("key", -1, config, mustExist)),
          value_(_initFloat("value", 0, config, mustExist)),
          operator_(_initOperator(config)) {}

    int getKey() const { return key_; }
    bool holds() const {
        return key_ >= 0 && value_ >= 0 && operator_(data()->getUnsendWorthUSD(key_), value_);
    }

private:
    const int key_;
    const float value_;
    const RelationalOperator operator_;
};

class WorthInterval : public AWECondition {
public:
    WorthInterval(const SettingsNode& config, EventKeys* keys) : worth_(config) {
        keys->worth.insert(worth_.getKey());
    }
    bool getResult(const AdWorthEvent&) override { return worth_.holds(); }

private:
    const UnsentWorth worth_;
};

/// Attaches the weights in "type" to the key whose worth it compares. Without any, the key gathers nothing.
class WeightWorth : public AWECondition {
public:
    WeightWorth(const SettingsNode& config, EventKeys* keys) : worth_(config) {
        const int key = worth_.getKey();
        WorthWeighting& weighting = data()->getWeighting();
        weighting.setTimeType(key, _initTimeType(config));
        if (!config.contains("type"))
            return;
        const SettingsNode types = config.at("type");
        for (const auto& type : jsonObject(types.json())) {
            const std::string& weight = type.first;
            if (!weighting.hasWorthRightType(weight))
                types.logUnknown(weight);
            types.at(weight).lookUp(
                [&](const std::string& mode) { return weighting.addWeightKey(key, weight, mode); });
        }
        keys->worth.insert(key);
    }
    bool getResult(const AdWorthEvent&) override { return worth_.holds(); }

private:
    const UnsentWorth worth_;
};

/// Limits what a worth key gathers, and always holds.
class WorthTotalRange : public AWECondition {
public:
    WorthTotalRange(const SettingsNode& config, EventKeys*) {
        data()->getWeighting().addTotalSentRange(_initInt("key", -1, config), _initFloat("lower", -1, config),
                                                 _initFloat("upper", -1, config));
    }
    bool getResult(const AdWorthEvent&) override { return true; }
};

/// Compares the time of play since the time key "key" was set with "value", in minutes.
class TimeInterval : public AWECondition {
public:
    TimeInterval(const SettingsNode& config, EventKeys* keys)
        : key_(_initInt("key", -1, config, mustExist)),
          minutes_(_initInt("value", 0, config, mustExist)),
          operator_(_initOperator(config)) {
        keys->time.insert(key_);
    }
    bool getResult(const AdWorthEvent&) override {
        if (key_ < 0 || minutes_ < 0)
            return false;
        const double now = data()->getGamePlaySeconds();
        return operator_(now - data()->getLastTimeStampSec(key_), minutes_ * 60.0);
    }

private:
    const int key_;
    const int minutes_;
    const RelationalOperator operator_;
};

/// Compares worth, too. On the days "c2", it first adds the backup's worth, provided that enough
/// interstitials and videos were shown on the days "c1", in number and compared with those on the days "c2".
class SpecialConditions0 : public AWECondition {
public:
    SpecialConditions0(const SettingsNode& config, EventKeys* keys)
        : worth_(config),
          backupKey_(backupKeyOf(worth_.getKey())),
          firstDays_(config.at("c1")),
          minimumShows_(_initInt("v", -1, config.at("c1"))),
          showsOperator_(_initOperator(config.at("c1"))),
          secondDays_(config.at("c2")),
          minimumRatio_(_initFloat("v", -1, config.at("c2"))) {
        config.require("c1");
        config.require("c2");
        keys->worth.insert({worth_.getKey(), backupKey_});
        // The backup holds the worth of one day only. The events may be read several times on that day.
        if (isNewDay(today(), GameTimeDataMonitor::getInstance()->getLastLoginDay(true)) &&
            isFirstToday(fmt::format("adwedu_day_of_backup_{}", backupKey_)))
            data()->updataWorthClear(backupKey_);
    }

    bool getResult(const AdWorthEvent&) override {
        if (!worth_.holds())
            return false;
        // While the events are read, there is none yet. What is stored must then stay as it is.
        const float backup = data()->getUnsendWorthUSD(backupKey_);
        if (backup != 0 && secondDays_.first <= today() && today() <= secondDays_.last && hasEnoughShows()) {
            const int key = worth_.getKey();
            data()->updataUnsendWorthUSD(key, data()->getUnsendWorthUSD(key) + backup);
            data()->updataWorthClear(backupKey_);
        }
        return true;
    }

private:
    /// UTC days since the first launch, both ends included.
    struct Days {
        explicit Days(const SettingsNode& config)
            : first(_initInt("s", -1, config)), last(_initInt("e", -1, config)) {}

        int countShows() const {
            return TorvexAdStatistics::getInstance()->queryInterVideoShowCount(midnightBefore(first),
                                                                               midnightBefore(last + 1LL));
        }
        static int midnightBefore(int64_t day) {
            const int64_t firstDay = TorvexFile::getInstance()->getFirstLaunchSec() / secondsPerDay;
            const int64_t seconds = (firstDay + day) * secondsPerDay;
            return static_cast<int>(std::clamp<int64_t>(seconds, 0, std::numeric_limits<int>::max()));
        }

        const int first;
        const int last;
    };

    static int today() { return getUserDays(TimeType::UTC); }

    bool hasEnoughShows() const {
        const int shows = firstDays_.countShows();
        // The ratio is infinite, or no number at all, if there were no shows on the second days.
        const float ratio = static_cast<float>(shows) / static_cast<float>(secondDays_.countShows());
        return showsOperator_(shows, minimumShows_) && ratio >= minimumRatio_;
    }

    const UnsentWorth worth_;
    const int backupKey_;
    const Days firstDays_;
    const int minimumShows_;
    const RelationalOperator showsOperator_;
    const Days secondDays_;
    const float minimumRatio_;
};

/// Holds if "condition" does. If "active" holds as well, the worth of the key is replaced with that of its
/// backup, which is empty afterwards. If not, the backup loses as much as the key has.
class ReplenishWorth : public AWECondition {
public:
    ReplenishWorth(const SettingsNode& config, EventKeys* keys)
        : key_(_initInt("key", -1, config)),
          backupKey_(backupKeyOf(key_)),
          canActivate_(config.contains("active")),
          condition_(config.at("condition"), keys),
          active_(config.at("active"), keys) {
        config.require("condition");
    }

    bool getResult(const AdWorthEvent& event) override {
        if (!condition_.getResult(event))
            return false;
        const float worth = data()->getUnsendWorthUSD(key_);
        const float backup = data()->getUnsendWorthUSD(backupKey_);
        const bool isActive = canActivate_ && active_.getResult(event);
        // While the events are read, neither has any yet. What is stored must then stay as it is.
        if (worth == 0 && backup == 0)
            return true;
        if (isActive) {
            data()->updataUnsendWorthUSD(key_, backup);
            data()->updataWorthClear(backupKey_);
        } else {
            data()->updataWorthMinusIntervalUSD(backupKey_, worth);
        }
        return true;
    }

private:
    const int key_;
    const int backupKey_;
    const bool canActivate_;
    AWECombinedCondition condition_;
    AWECombinedCondition active_;
};

/// Holds whenever the unsent worth of the key, in cents, has exceeded the last step that was taken on the
/// ladder of worth levels, and takes the next step. The ladder begins at the level that "base" names for the
/// player's country.
class WorthLevel : public AWECondition {
public:
    WorthLevel(const SettingsNode& config, EventKeys* keys) : key_(_initInt("key", -1, config, mustExist)) {
        keys->worth.insert(key_);
        for (const auto& [country, level] : jsonObject(config.at("base").json()))
            baseLevels_[country] = jsonInt(level);
    }

    bool getResult(const AdWorthEvent&) override {
        const auto base = baseLevels_.find(AdWorthUtils::getInstance()->findCountry());
        if (base == baseLevels_.end())
            return false;
        const auto lowest = static_cast<float>(base->second);
        const float worth = data()->getUnsendWorthUSD(key_) * 100;
        const float taken = data()->getV3SendedWorthLevel(key_);
        const std::vector<float>& levels = data()->getWorthLevels();
        if (worth <= taken || worth < lowest || levels.empty() || taken >= levels.back())
            return false;

        const auto isNext = [&](float level) { return level >= lowest && level > taken; };
        const auto next = std::find_if(levels.begin(), levels.end(), isNext);
        if (next != levels.end())
            data()->setV3SendedWorthLevel(key_, *next);
        return true;
    }

private:
    const int key_;
    std::map<std::string, int> baseLevels_;  ///< by country
};

/// Holds as long as the event was sent less often today than "daySendTimesLimit" allows on this day. Other
/// days have no limit. A limit that cannot be read never holds.
class DaySendLimit : public AWECondition {
public:
    DaySendLimit(const SettingsNode& config, EventKeys*)
        : timeType_(_initTimeType(config)),
          limits_(_jsonObject2IntIntMap(config.at("daySendTimesLimit").json())) {
        config.require("timeType");
        const SettingsNode limits = config.at("daySendTimesLimit");
        if (isEmptyList(limits))
            config.tolerate("\"daySendTimesLimit\" has no days");
        else if (!limits.json().is_object())
            config.reject("\"daySendTimesLimit\" is no table of days");
        for (const auto& limit : jsonObject(limits.json()))
            if (!parseNumber(limit.first))
                config.reject(fmt::format("the day \"{}\" is no number", limit.first));
    }

    bool getResult(const AdWorthEvent& event) override {
        const int today = getUserDays(timeType_);
        const auto limit = limits_.find(today);
        if (limit == limits_.end())
            return true;

        auto* const settings = engine::SettingsStore::getInstance();
        const std::string key = fmt::format("awe_event_{}_day_{}_first_send_idx", event.getIndex(), today);
        const int sendCount = event.getSendCount();
        int countBefore = settings->getIntegerForKey(key.c_str(), -1);
        if (countBefore < 0 || countBefore > sendCount) {
            countBefore = sendCount;
            settings->setIntegerForKey(key.c_str(), countBefore);
        }
        return sendCount - countBefore < limit->second;
    }

private:
    const TimeType timeType_;
    const std::map<int, int> limits_;  ///< by day
};

struct Kind {
    std::string_view name;
    std::unique_ptr<AWECondition> (*create)(const SettingsNode& config, EventKeys* keys);
};

template <typename T>
std::unique_ptr<AWECondition> make(const SettingsNode& config, EventKeys* keys) {
    return std::make_unique<T>(config, keys);
}

constexpr Kind kinds[] = {
    {"worthInterval", make<WorthInterval>},
    {"weightWorth", make<WeightWorth>},
    {"eventTotalWorthRange", make<WorthTotalRange>},
    {"timeInterval", make<TimeInterval>},
    {"special0", make<SpecialConditions0>},
    {"replenishWorth", make<ReplenishWorth>},
    {"worthLevel", make<WorthLevel>},
    {"daySendLimit", make<DaySendLimit>},
};

}  // namespace

std::unique_ptr<AWECondition> createWorthCondition(const std::string& name, const SettingsNode& config,
                                                   EventKeys* keys) {
    for (const Kind& kind : kinds)
        if (kind.name == name)
            return kind.create(config, keys);
    return nullptr;
}

}  // namespace ad::event
