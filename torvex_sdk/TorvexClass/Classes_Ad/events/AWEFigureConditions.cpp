/*
 * Compares a measured number with the "value" from the settings. Each entry of the table `figures`
 * joins a name to a function that reads "value", one that measures the figure and, where needed,
 * one that tells when the answer is final. createFigureCondition() finds the entry, and
 * FigureCondition then reads the value, the operator and the other parameters once, on creation.
 * After that, getResult() measures anew each time, unless an answer has been kept as final.
 */
#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"

namespace ad::event {
namespace {

AdWorthEventDataUtils* data() {
    return AdWorthEventDataUtils::getInstance();
}

// ---- How "value" is read

using ReadValue = std::optional<double> (*)(const SettingsNode& config);

// The value becomes a double, which holds any 32-bit int exactly, so that one comparison serves
// whole numbers and fractions alike.
std::optional<double> wholeNumber(const SettingsNode& config) {
    return _initInt("value", 0, config, mustExist);
}

std::optional<double> anyNumber(const SettingsNode& config) {
    return _initFloat("value", 0, config, mustExist);
}

/// Does the same for a figure that would be 0 for everybody without the other members.
std::optional<double> wholeNumberWith(std::initializer_list<std::string_view> others,
                                      const SettingsNode& config) {
    for (const std::string_view other : others)
        config.require(other);
    return wholeNumber(config);
}

/// Returns "value" minutes times "coef" in seconds. The product is cut to whole minutes.
std::optional<double> scaledMinutes(const SettingsNode& config) {
    const auto value = static_cast<float>(_initInt("value", 0, config, mustExist));
    // With "value" 5 and "coef" 0.5, the product 2.5 is cut to 2 minutes and gives 120 seconds.
    // Without "coef" the same value gives 300.
    return std::trunc(_initFloat("coef", 1, config) * value) * 60;
}

/// Returns nullopt for a value below 0, and then the condition never holds.
template <ReadValue readValue>
std::optional<double> notNegative(const SettingsNode& config) {
    const std::optional<double> value = readValue(config);
    // An empty optional compares as less than any number, so a value that readValue() could not
    // supply stays empty too.
    return value >= 0.0 ? value : std::nullopt;
}

// ---- What some figures depend on

std::vector<AdShowType> readAdTypes(const SettingsNode& config) {
    // The position of a word is cast to AdShowType below, so the order here must match the values
    // of that enum.
    constexpr std::string_view words[] = {"banner", "interstitial", "video"};
    std::vector<AdShowType> types;
    for (const SettingsNode& type : config.at("adTypes").elements()) {
        const int position = findWord(words, type, -1);
        // A word that is not in the list has position -1 and is left out. If no type remains,
        // adShows() returns 0.
        if (position >= 0)
            types.push_back(static_cast<AdShowType>(position));
    }
    return types;
}

struct Selection {
    // Reads the same parameters for each figure, whether it uses them or not. Those that a figure
    // can't do without are demanded separately, by wholeNumberWith().
    explicit Selection(const SettingsNode& config)
        : timeType(_initTimeType(config)),
          isInHours(findWord(units, config.at("unit"), -1) == 0),
          adTypes(readAdTypes(config)),
          count(_initInt("count", 999, config)),
          day(_initInt("day", -1, config)),
          hour(_initInt("hour", -1, config)),
          startLevel(_initInt("startLevel", -1, config)),
          endLevel(_initInt("endLevel", -1, config)),
          position(_initInt("pos", -1, config)) {}

    // With this single word, position 0 means hours, and the default of -1 leaves the figure in
    // minutes.
    static constexpr std::string_view units[] = {"hour"};

    TimeType timeType;
    bool isInHours;                   ///< rather than in minutes
    std::vector<AdShowType> adTypes;  ///< one that is named twice counts twice
    int count;
    int day;
    int hour;
    int startLevel;
    int endLevel;
    int position;
};

// ---- Figures

int wholeMinutes(int seconds) {
    return seconds / 60;
}

double averageDailySeconds(const Selection&) {
    const int days = GameTimeDataMonitor::getInstance()->getTotalLoginDays(true);
    // The average is cut to whole seconds: 1000 seconds on 3 login days give 333. Without login
    // days it is 0, which also avoids a division by zero.
    const int seconds = days > 0 ? data()->getGamePlaySeconds() / days : 0;
    return seconds;
}

double loginDayRate(const Selection&) {
    const int loginDays = GameTimeDataMonitor::getInstance()->getTotalLoginDays(false);
    const int days = TorvexTool::getInstance()->getIntervalDayForFirstLaunch();
    // The casts come before the division, as 3 / 4 in whole numbers would be 0 and not 0.75. A day
    // count of 0 can't be divided by and gives the full rate of 1.
    return days != 0 ? static_cast<float>(loginDays) / static_cast<float>(days) : 1;
}

/// Returns the whole minutes since the first launch or the installation, as hours if those are wanted.
double timeSinceStart(const Selection& selection) {
    // Only the time type UTC_INSTALL counts from the installation. The others count from the first
    // launch.
    const int64_t start = selection.timeType == TimeType::UTC_INSTALL
                              ? TorvexFile::getInstance()->getFirstInstallTime()
                              : TorvexFile::getInstance()->getFirstLaunchSec();
    const int64_t minutes = (TorvexTool::getInstance()->getCurTimeSec() - start) / 60;
    // The seconds were cut to whole minutes, but hours keep their fraction: 5430 seconds are 90
    // minutes or 1.5 hours. A figure in hours is therefore more than 1 from minute 61 on, and not
    // only from the second hour.
    return static_cast<double>(minutes) / (selection.isInHours ? 60 : 1);
}

double loginsInFirstHours(const Selection& selection) {
    // The factor 3600LL makes the product 64 bits wide, so that a large "hour" does not overflow.
    // The end is then limited to the largest int, because it is passed on as an int.
    const int64_t end = TorvexFile::getInstance()->getFirstLaunchSec() + selection.hour * 3600LL;
    return db::LocalEventLogDB::getInstance()->countGTLogin(
        static_cast<int>(std::min<int64_t>(end, std::numeric_limits<int>::max())));
}

double adShows(const Selection& selection) {
    int shows = 0;
    for (const AdShowType type : selection.adTypes)
        shows += data()->getAdShowNum(type);
    return shows;
}

double levelPlaySeconds(const Selection& selection) {
    return LevelActionStatistics::getInstance()->getTotalLevelPlayTime(selection.startLevel,
                                                                       selection.endLevel);
}

bool hasPassedLevels(const Selection& selection) {
    // With "endLevel" 10, this becomes true once getMaxLevel() returns 11. At 10 the last level of
    // the range still counts as open.
    return TorvexFile::getInstance()->getMaxLevel() > selection.endLevel;
}

struct Figure {
    std::string_view name;
    // Runs once, when the condition is created. If it returns nullopt, the figure is never
    // measured.
    ReadValue readValue;
    // A plain function pointer, so a lambda in the table must not capture anything. Whatever
    // varies between two conditions has to come in through `selection`.
    double (*measure)(const Selection& selection);
    /// Returns whether the figure can no longer change in a way that matters. The condition then keeps its
    /// answer.
    bool (*isFinal)(const Selection& selection) = nullptr;
};

// The search takes the first entry with a matching name, so each name should stand here once. An
// entry's reader and its measure must use the same unit: scaledMinutes() returns seconds and
// belongs to figures in seconds.
constexpr Figure figures[] = {
    // Ads
    {"showInterstitialAd", wholeNumber,
     [](const Selection&) -> double { return data()->getAdShowNum(AdShowType::interstitial); }},
    {"showVideoAd", wholeNumber,
     [](const Selection&) -> double { return data()->getAdShowNum(AdShowType::video); }},
    {"adShowNum", wholeNumber, adShows},
    {"showAdInMins", notNegative<wholeNumber>,
     [](const Selection&) -> double { return data()->getAdShowNumInMins(); }},
    {"interShowRate", anyNumber, [](const Selection&) -> double { return data()->getInterShowRate(); }},
    {"connectionRate", notNegative<anyNumber>,
     [](const Selection&) -> double { return data()->getUserNetworkingRate(); }},

    // What ads were worth
    {"userLevel", wholeNumber, [](const Selection&) -> double { return data()->getUserWorthLevel(); }},
    {"interPre20AvgEcpm", anyNumber,
     [](const Selection&) -> double { return data()->getInterPre20AvgEcpm(); }},
    {"avgInterEcpm", anyNumber,
     [](const Selection& selection) -> double {
         // Without "count" in the settings, 999 is passed here.
         return TorvexAdStatistics::getInstance()->getAvgPriceOfAdShowAfterRegister(AdShowType::interstitial,
                                                                                    selection.count);
     }},
    {"avgDailyFirstInterEcpm", anyNumber,
     [](const Selection& selection) -> double {
         return TorvexAdStatistics::getInstance()->getAvgPriceOfAdShowAfterRegisterInDays(
             AdShowType::interstitial, selection.day, 1);
     }},

    // Time of play on one day, in whole minutes: 10:59 is not more than 10
    {"firstDayPlayTime", wholeNumber,
     [](const Selection&) -> double {
         return wholeMinutes(GameTimeDataMonitor::getInstance()->getPlayTimeInDaySec(0, false));
     }},
    {"todayPlayTime", wholeNumber,
     [](const Selection&) -> double { return todayPlayMinutes(TimeType::UTC); }},

    // Time of play on all days, in seconds: 10:01 is more than 10 minutes
    {"playTimeMins", scaledMinutes, [](const Selection&) -> double { return data()->getGamePlaySeconds(); }},
    {"averageDailyTime", notNegative<scaledMinutes>, averageDailySeconds},

    // Days and logins
    {"timeLimit", wholeNumber, timeSinceStart},
    {"totalLoginDay", notNegative<wholeNumber>,
     [](const Selection&) -> double { return totalLogInDays(TimeType::UTC); }},
    {"loginDayRate", anyNumber, loginDayRate},
    {"gtLoginCount", [](const SettingsNode& config) { return wholeNumberWith({"hour"}, config); },
     loginsInFirstHours},

    // Levels
    {"maxLevel", wholeNumber,
     [](const Selection&) -> double { return TorvexFile::getInstance()->getMaxLevel() - 1; }},
    {"totalLevelPlayTime",
     [](const SettingsNode& config) {
         return wholeNumberWith({"startLevel", "endLevel"}, config);
     },
     levelPlaySeconds, hasPassedLevels},
    {"totalOpenLevelNum", wholeNumber,
     [](const Selection&) -> double {
         // The range starts at 0 and ends at the current time, which is read at each question, so
         // levels opened after the condition was created are included.
         return LevelActionStatistics::getInstance()->getTotalLevelOpenNum(
             0, TorvexTool::getInstance()->getCurTimeSec());
     }},
    {"totalFinishDistinctNum", wholeNumber,
     [](const Selection&) -> double {
         return LevelActionStatistics::getInstance()->getTotalLevelFinishDistinctNum(
             0, TorvexTool::getInstance()->getCurTimeSec());
     }},

    {"customInt", [](const SettingsNode& config) { return wholeNumberWith({"pos"}, config); },
     [](const Selection& selection) -> double {
         return gtuser2::GTUser::getInstance()->getCustomInt(selection.position);
     }},
};

class FigureCondition : public AWECondition {
public:
    FigureCondition(const Figure& figure, const SettingsNode& config)
        : figure_(figure),
          selection_(config),
          value_(figure.readValue(config)),
          operator_(_initOperator(config)) {}

    bool getResult(const AdWorthEvent&) override {
        // A kept answer is returned before anything is measured, which saves the query as well as
        // the comparison.
        if (finalAnswer_)
            return *finalAnswer_;
        // The value is tested first, since an empty optional must not be dereferenced. The figure
        // stands on the left of the operator: a figure of 12 with "value" 10 holds for "greater
        // than".
        const bool holds = value_ && operator_(figure_.measure(selection_), *value_);
        // This comes after the measurement, so that the answer kept is one taken from the figure,
        // and a false one is kept as well. A figure without isFinal is measured again each time.
        // The answer is kept only in this object, so a newly created condition measures again.
        if (figure_.isFinal && figure_.isFinal(selection_))
            finalAnswer_ = holds;
        return holds;
    }

private:
    // Refers to an entry of the table `figures`, which lives as long as the program.
    const Figure& figure_;
    const Selection selection_;
    const std::optional<double> value_;
    const RelationalOperator operator_;
    std::optional<bool> finalAnswer_;
};

}  // namespace

std::unique_ptr<AWECondition> createFigureCondition(const std::string& name, const SettingsNode& config) {
    for (const Figure& figure : figures)
        if (figure.name == name)
            return std::make_unique<FigureCondition>(figure, config);
    // Null tells createSingleCondition() to try the name as a fact next.
    return nullptr;
}

}  // namespace ad::event
