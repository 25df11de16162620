#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace ad::event {
namespace {

AdWorthEventDataUtils* data() {
    return AdWorthEventDataUtils::getInstance();
}

// ---- How "value" is read. `fallback` stands for a missing one.

using ReadValue = std::optional<double> (*)(const Json& config, int fallback);

std::optional<double> wholeNumber(const Json& config, int fallback) {
    return _initInt("value", fallback, config);
}

std::optional<double> anyNumber(const Json& config, int fallback) {
    return _initFloat("value", static_cast<float>(fallback), config);
}

/// Returns "value" times "coef", without the fraction.
std::optional<double> scaledNumber(const Json& config, int fallback) {
    const auto value = static_cast<float>(_initInt("value", fallback, config));
    return std::trunc(_initFloat("coef", 1, config) * value);
}

/// Returns nullopt for a value below 0, and then the condition never holds.
template <ReadValue readValue>
std::optional<double> notNegative(const Json& config, int fallback) {
    const std::optional<double> value = readValue(config, fallback);
    return value >= 0.0 ? value : std::nullopt;
}

// ---- Figures

int wholeMinutes(int seconds) {
    return seconds / 60;
}

/// Keeps the seconds as a fraction, so that 10:01 is more than 10 minutes.
double minutesOf(int seconds) {
    return seconds / 60.0;
}

double averageDailyMinutes(const Json&) {
    const int days = GameTimeDataMonitor::getInstance()->getTotalLoginDays(true);
    return days > 0 ? minutesOf(data()->getGamePlaySeconds() / days) : 0;
}

double loginDayRate(const Json&) {
    const int loginDays = GameTimeDataMonitor::getInstance()->getTotalLoginDays(false);
    const int days = TorvexTool::getInstance()->getIntervalDayForFirstLaunch();
    return days != 0 ? static_cast<float>(loginDays) / static_cast<float>(days) : 1;
}

/// Returns the whole minutes since the first launch or the installation, in hours if "unit" says so.
double timeSinceStart(const Json& config) {
    const int64_t start = _initTimeType(config) == TimeType::UTC_INSTALL
                              ? TorvexFile::getInstance()->getFirstInstallTime()
                              : TorvexFile::getInstance()->getFirstLaunchSec();
    const int64_t minutes = (TorvexTool::getInstance()->getCurTimeSec() - start) / 60;
    return static_cast<double>(minutes) / (jsonString(config, "unit") == "hour" ? 60 : 1);
}

double loginsInFirstHours(const Json& config) {
    const int64_t end =
        TorvexFile::getInstance()->getFirstLaunchSec() + _initInt("hour", -1, config) * 3600LL;
    return db::LocalEventLogDB::getInstance()->countGTLogin(
        static_cast<int>(std::min<int64_t>(end, std::numeric_limits<int>::max())));
}

/// Adds up the shows of the "adTypes". One that is named twice counts twice.
double adShows(const Json& config) {
    int shows = 0;
    for (const Json& type : jsonArray(config, "adTypes")) {
        if (type == "banner")
            shows += data()->getAdShowNum(AdShowType::banner);
        else if (type == "interstitial")
            shows += data()->getAdShowNum(AdShowType::interstitial);
        else if (type == "video")
            shows += data()->getAdShowNum(AdShowType::video);
    }
    return shows;
}

double levelPlaySeconds(const Json& config) {
    return LevelActionStatistics::getInstance()->getTotalLevelPlayTime(_initInt("startLevel", -1, config),
                                                                       _initInt("endLevel", -1, config));
}

bool hasPassedLevels(const Json& config) {
    return TorvexFile::getInstance()->getMaxLevel() > _initInt("endLevel", -1, config);
}

struct Figure {
    std::string_view name;
    ReadValue readValue;
    int fallback;
    double (*measure)(const Json& config);
    /// Returns whether the figure can no longer change in a way that matters. The condition then keeps its
    /// answer.
    bool (*isFinal)(const Json& config) = nullptr;
};

constexpr Figure figures[] = {
    // Ads
    {"showInterstitialAd", wholeNumber, -999,
     [](const Json&) -> double { return data()->getAdShowNum(AdShowType::interstitial); }},
    {"showVideoAd", wholeNumber, -999,
     [](const Json&) -> double { return data()->getAdShowNum(AdShowType::video); }},
    {"adShowNum", wholeNumber, -999, adShows},
    {"showAdInMins", notNegative<wholeNumber>, -1,
     [](const Json&) -> double { return data()->getAdShowNumInMins(); }},
    {"interShowRate", anyNumber, -1, [](const Json&) -> double { return data()->getInterShowRate(); }},
    {"connectionRate", notNegative<anyNumber>, -1,
     [](const Json&) -> double { return data()->getUserNetworkingRate(); }},

    // What ads were worth
    {"userLevel", wholeNumber, -999, [](const Json&) -> double { return data()->getUserWorthLevel(); }},
    {"interPre20AvgEcpm", anyNumber, 999,
     [](const Json&) -> double { return data()->getInterPre20AvgEcpm(); }},
    {"avgInterEcpm", anyNumber, 999,
     [](const Json& config) -> double {
         return TorvexAdStatistics::getInstance()->getAvgPriceOfAdShowAfterRegister(
             AdShowType::interstitial, _initInt("count", 999, config));
     }},
    {"avgDailyFirstInterEcpm", anyNumber, -1,
     [](const Json& config) -> double {
         return TorvexAdStatistics::getInstance()->getAvgPriceOfAdShowAfterRegisterInDays(
             AdShowType::interstitial, _initInt("day", -1, config), 1);
     }},

    // Time of play
    {"firstDayPlayTime", wholeNumber, -999,
     [](const Json&) -> double {
         return wholeMinutes(GameTimeDataMonitor::getInstance()->getPlayTimeInDaySec(0, false));
     }},
    {"todayPlayTime", wholeNumber, 999,
     [](const Json&) -> double { return todayPlayMinutes(TimeType::UTC); }},
    {"playTimeMins", scaledNumber, -999,
     [](const Json&) -> double { return minutesOf(data()->getGamePlaySeconds()); }},
    {"averageDailyTime", notNegative<scaledNumber>, -1, averageDailyMinutes},

    // Days and logins
    {"timeLimit", wholeNumber, -1, timeSinceStart},
    {"totalLoginDay", notNegative<wholeNumber>, -1,
     [](const Json&) -> double { return totalLogInDays(TimeType::UTC); }},
    {"loginDayRate", anyNumber, -1, loginDayRate},
    {"gtLoginCount", wholeNumber, -1, loginsInFirstHours},

    // Levels
    {"maxLevel", wholeNumber, -999,
     [](const Json&) -> double { return TorvexFile::getInstance()->getMaxLevel() - 1; }},
    {"totalLevelPlayTime", wholeNumber, -999, levelPlaySeconds, hasPassedLevels},
    {"totalOpenLevelNum", wholeNumber, -1,
     [](const Json&) -> double {
         return LevelActionStatistics::getInstance()->getTotalLevelOpenNum(
             0, TorvexTool::getInstance()->getCurTimeSec());
     }},
    {"totalFinishDistinctNum", wholeNumber, -1,
     [](const Json&) -> double {
         return LevelActionStatistics::getInstance()->getTotalLevelFinishDistinctNum(
             0, TorvexTool::getInstance()->getCurTimeSec());
     }},

    {"customInt", wholeNumber, -1,
     [](const Json& config) -> double {
         return gtuser2::GTUser::getInstance()->getCustomInt(_initInt("pos", -1, config));
     }},
};

class FigureCondition : public AWECondition {
public:
    FigureCondition(const Figure& figure, const Json& config)
        : figure_(figure),
          config_(config),
          value_(figure.readValue(config, figure.fallback)),
          operator_(_initOperator(config)) {}

    bool getResult(const AdWorthEvent&) override {
        if (finalAnswer_)
            return *finalAnswer_;
        const bool holds = value_ && operator_(figure_.measure(config_), *value_);
        if (figure_.isFinal && figure_.isFinal(config_))
            finalAnswer_ = holds;
        return holds;
    }

private:
    const Figure& figure_;
    const Json config_;
    const std::optional<double> value_;
    const RelationalOperator operator_;
    std::optional<bool> finalAnswer_;
};

}  // namespace

std::unique_ptr<AWECondition> createFigureCondition(const std::string& name, const Json& config) {
    for (const Figure& figure : figures)
        if (figure.name == name)
            return std::make_unique<FigureCondition>(figure, config);
    return nullptr;
}

}  // namespace ad::event
