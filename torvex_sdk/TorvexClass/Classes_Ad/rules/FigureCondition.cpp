/*
 * Turns one settings object into a condition that compares a figure about the player with a fixed
 * value. The table kinds maps each type to a way to read the value and a function that fetches the
 * figure. makeFigureCondition() looks up the type and builds a FigureCondition, which reads value,
 * operator and selection once. Each evaluate() then fetches the figure anew, so the answer follows
 * the player's present state.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/FigureCondition.h"

#include <optional>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/RelationalOperator.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

namespace ad {
namespace {

/// Returns the operator of that name, or null if the rule files know none.
RelationalOperator findOperator(std::string_view name) {
    // No number satisfies these.
    for (const std::string_view listOperator : {"IN", "NOTIN", "CONTAINS", "NOTCONTAINS"})
        if (name == listOperator)
            return [](double, double) { return false; };
    // The list operators are handled before this, so that they count as valid names and never
    // hold; null would make the condition fall back to EQ.
    return findRelationalOperator(name);
}

/// What some figures depend on.
struct Selection {
    // Only "inter_first_max" uses showCount, and only "today_ad_show_count" uses showType.
    int showCount = 0;
    AdShowType showType = AdShowType::interstitial;
};

/// Returns nullopt while the figure does not exist, and then no comparison holds.
using Figure = std::optional<double> (*)(const Selection& selection);

double wholeNumber(const SettingsNode& config) {
    return config.getInt("value");
}
double anyNumber(const SettingsNode& config) {
    return config.getDouble("value");
}
// True becomes 1 and false 0, so EQ can compare it with a figure that comes from a bool.
double flag(const SettingsNode& config) {
    return config.getBool("value");
}

// readValue has a second use: FigureCondition recognises flags by comparing this pointer with
// flag.
struct Kind {
    std::string_view type;
    double (*readValue)(const SettingsNode& config);
    Figure figure;
};

std::optional<double> secondsSinceInterstitial(const Selection&) {
    const int64_t last = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
    // Without this test a time of 0 would count as a very long gap, and a condition that asks for
    // a long gap would hold.
    if (last <= 0)
        return std::nullopt;
    // Integer division drops the rest: 60,999 ms give 60, so EQ with 60 holds for a whole second.
    const int64_t seconds = (engine::wallMilliseconds() - last) / 1000;
    return static_cast<double>(seconds);
}

std::optional<double> secondsSinceFirstLaunch(const Selection&) {
    return static_cast<double>(TorvexTool::getInstance()->getCurTimeSec() -
                               TorvexUserData::getInstance()->getFirstLaunchSec());
}

std::optional<double> secondsPlayed(const Selection&) {
    return TorvexUserData::getInstance()->getGameTotalTimeSec() +
           TorvexTool::getInstance()->getIntervalTimeForStart("GameTotalTime");
}

// The lambdas capture nothing, so they convert to function pointers, and whatever a rule sets for
// a figure has to come through Selection.
constexpr Kind kinds[] = {
    {"is_new_user", flag,
     [](const Selection&) -> std::optional<double> {
         return TorvexUserData::getInstance()->getIsFirstInstallVersion();
     }},
    {"inter_show_count", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return TorvexAdStatistics::getInstance()->queryAdShowCount(AdShowType::interstitial);
     }},
    {"inter_first_max", anyNumber,
     [](const Selection& selection) -> std::optional<double> {
         // With a showCount of 3 this asks for the best price among the first 3 interstitials.
         return TorvexAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(AdShowType::interstitial,
                                                                            selection.showCount);
     }},
    {"max_level_id", wholeNumber,
     [](const Selection&) -> std::optional<double> { return TorvexUserData::getInstance()->getMaxLevel(); }},
    {"today_ad_show_count", wholeNumber,
     [](const Selection& selection) -> std::optional<double> {
         return TorvexAdStatistics::getInstance()->queryAdShowCountInDay(selection.showType);
     }},
    {"session_complete_level_count", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return LevelActionStatistics::getInstance()->getSessionLevelCount();
     }},
    {"active_day_count", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         // This count comes from LevelActionStatistics, while the steps of the price methods use
         // getActiveLoginDays() of GameTimeDataMonitor, so the two need not agree.
         return LevelActionStatistics::getInstance()->getLevelFinishedDays();
     }},
    {"login_day", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return GameTimeDataMonitor::getInstance()->getCurDay();
     }},
    {"session_count", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return GameTimeDataMonitor::getInstance()->getTotalSessionCount();
     }},
    {"last_session_day_interval", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return GameTimeDataMonitor::getInstance()->getIntervalDayForLastSession();
     }},
    {"time_limit", wholeNumber, secondsSinceFirstLaunch},
    {"launch_time_interval", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return TorvexTool::getInstance()->getIntervalTimeForStart("LaunchTime");
     }},
    {"play_time_sec", wholeNumber, secondsPlayed},
    {"inter_show_gap", wholeNumber, secondsSinceInterstitial},
    {"total_login_count", wholeNumber,
     [](const Selection&) -> std::optional<double> {
         return TorvexUserData::getInstance()->getLoginGameNum();
     }},
};

class FigureCondition : public TorvexSDK::Condition {
public:
    FigureCondition(const Kind& kind, const SettingsNode& config)
        : figure_(kind.figure), value_(kind.readValue(config)) {
        config.require("value");
        selection_.showCount = config.getInt("showCount");
        const RelationalOperator named = config.at("operator").lookUp(findOperator);
        const std::optional<AdShowType> showType = config.at("adShowType").lookUp(findAdShowType);
        // A rule without a valid operator counts interstitials, whatever type it names.
        if (named && kind.readValue != flag) {
            // Flags keep EQ even if the rule names another operator. For the other kinds "IN" is
            // valid and never holds, while an unknown name leaves EQ and interstitials in place.
            operator_ = named;
            // A missing or unknown show type leaves interstitial as the choice.
            selection_.showType = showType.value_or(selection_.showType);
        }
    }

    bool evaluate() const override {
        const std::optional<double> figure = figure_(selection_);
        // An empty figure makes the condition false with every operator, and the test comes first
        // because an empty optional must not be dereferenced.
        return figure && operator_(*figure, value_);
    }

private:
    const Figure figure_;
    const double value_;
    /// Stays EQ for flags, and for rules that name no valid operator.
    RelationalOperator operator_ = findRelationalOperator("EQ");
    Selection selection_;
};

}  // namespace

std::shared_ptr<TorvexSDK::Condition> makeFigureCondition(const SettingsNode& config) {
    config.require("type");
    const Kind* const kind = config.at("type").lookUp(kinds, &Kind::type);
    // parseConfig() turns this null into a condition that never holds.
    if (!kind)
        return nullptr;
    auto condition = std::make_shared<FigureCondition>(*kind, config);
    config.checkNames();
    return condition;
}

}  // namespace ad
