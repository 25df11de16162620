/*
 * Builds price methods from settings and computes their bounds from the player's history.
 * generateBoundPriceMethod() picks a class by the "type" in the settings, and its constructor
 * reads the remaining values once. The bound itself is not stored: each getBoundPrice() asks the
 * statistics again, so its result can change between two calls.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceMethod.h"

#include <iterator>
#include <map>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

namespace ad {
namespace {

/// A value that grows with the number of days on which the player was active.
class ActiveDaySteps {
public:
    /// Reads an array of objects with an "activeDay", from which the step holds, and a number called `value`.
    ActiveDaySteps(const SettingsNode& steps, const char* value) {
        for (const SettingsNode& step : steps.elements()) {
            // With two steps for the same day, the later one in the array holds.
            values_[step.getInt("activeDay")] = static_cast<float>(step.getDouble(value));
            step.checkNames();
        }
    }

    /// Returns 0 before the first step.
    float current() const {
        const int days = GameTimeDataMonitor::getInstance()->getActiveLoginDays(false);
        // upper_bound() finds the first step after the present count, so the one before it is in
        // force. With 2 from day 1 and 5 from day 4, day 3 gives 2, day 4 gives 5 and day 0 gives
        // 0.
        const auto next = values_.upper_bound(days);
        return next == values_.begin() ? 0 : std::prev(next)->second;
    }

private:
    std::map<int, float> values_;
};

/// The first ads of one show type that the player saw.
struct FirstShows {
    // An unknown show type does not prevent the method: it is kept as AdShowType::unknown and
    // passed on to the statistics.
    explicit FirstShows(const SettingsNode& config)
        : showType(config.at("ad_show_type").lookUp(findAdShowType).value_or(AdShowType::unknown)),
          count(config.getInt("show_count")) {}

    AdShowType showType;
    int count;
};

class AdActiveDayFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayFixBoundPrice(const SettingsNode& config) : bounds_(config.at("value"), "bound") {}
    float getBoundPrice() const override { return bounds_.current(); }

private:
    ActiveDaySteps bounds_;
};

// A ratio of 0.5 and a best price of 12 among the first shows give a bound of 6.
class AdPreMaxShowPriceFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdPreMaxShowPriceFixBoundPrice(const SettingsNode& config)
        : shows_(config), ratio_(static_cast<float>(config.getDouble("ratio"))) {}
    float getBoundPrice() const override {
        return ratio_ *
               TorvexAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(shows_.showType, shows_.count);
    }

private:
    FirstShows shows_;
    float ratio_;
};

// Before the first step the ratio is 0, and so is the bound.
class AdActiveDayRatioBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayRatioBoundPrice(const SettingsNode& config)
        : shows_(config), ratios_(config.at("value"), "ratio") {}
    float getBoundPrice() const override {
        return ratios_.current() * TorvexAdStatistics::getInstance()->getAvgPriceOfTodayBeginAdSHow(
                                       shows_.showType, shows_.count);
    }

private:
    FirstShows shows_;
    ActiveDaySteps ratios_;
};

struct Kind {
    std::string_view type;
    std::shared_ptr<AdBoundPriceMethod> (*create)(const SettingsNode& config);
};

// Gives each constructor the same signature, so that the table can hold plain function pointers.
template <typename T>
std::shared_ptr<AdBoundPriceMethod> make(const SettingsNode& config) {
    return std::make_shared<T>(config);
}

constexpr Kind kinds[] = {
    {"ActiveDayFix", make<AdActiveDayFixBoundPrice>},
    {"first_max_ratio", make<AdPreMaxShowPriceFixBoundPrice>},
    {"active_day_ratio", make<AdActiveDayRatioBoundPrice>},
};

}  // namespace

std::shared_ptr<AdBoundPriceMethod> generateBoundPriceMethod(const SettingsNode& config) {
    if (config.json().is_null())
        return nullptr;
    config.require("type");
    const Kind* const kind = config.at("type").lookUp(kinds, &Kind::type);
    if (!kind)
        return nullptr;
    std::shared_ptr<AdBoundPriceMethod> method = kind->create(config);
    // "target" is read by AdBoundPriceAction and not by the method, so it is named here.
    config.checkNames({"target"});
    return method;
}

}  // namespace ad
