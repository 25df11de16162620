#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceMethod.h"

#include <iterator>
#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

/// A value that grows with the number of days on which the player was active.
class ActiveDaySteps {
public:
    /// Reads an array of objects with an "activeDay", from which the step holds, and a number called `value`.
    ActiveDaySteps(const Json& steps, const char* value) {
        for (const Json& step : jsonArray(steps))
            values_[jsonInt(step, "activeDay")] = static_cast<float>(jsonDouble(step, value));
    }

    /// Returns 0 before the first step.
    float current() const {
        const int days = GameTimeDataMonitor::getInstance()->getActiveLoginDays(false);
        const auto next = values_.upper_bound(days);
        return next == values_.begin() ? 0 : std::prev(next)->second;
    }

private:
    std::map<int, float> values_;
};

/// The first ads of one show type that the player saw.
struct FirstShows {
    explicit FirstShows(const Json& config)
        : showType(findAdShowType(jsonString(config, "ad_show_type")).value_or(AdShowType::unknown)),
          count(jsonInt(config, "show_count")) {}

    AdShowType showType;
    int count;
};

class AdActiveDayFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayFixBoundPrice(const Json& config) : bounds_(jsonAt(config, "value"), "bound") {}
    float getBoundPrice() const override { return bounds_.current(); }

private:
    ActiveDaySteps bounds_;
};

class AdPreMaxShowPriceFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdPreMaxShowPriceFixBoundPrice(const Json& config)
        : shows_(config), ratio_(static_cast<float>(jsonDouble(config, "ratio"))) {}
    float getBoundPrice() const override {
        return ratio_ *
               TorvexAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(shows_.showType, shows_.count);
    }

private:
    FirstShows shows_;
    float ratio_;
};

class AdActiveDayRatioBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayRatioBoundPrice(const Json& config)
        : shows_(config), ratios_(jsonAt(config, "value"), "ratio") {}
    float getBoundPrice() const override {
        return ratios_.current() * TorvexAdStatistics::getInstance()->getAvgPriceOfTodayBeginAdSHow(
                                       shows_.showType, shows_.count);
    }

private:
    FirstShows shows_;
    ActiveDaySteps ratios_;
};

}  // namespace

std::shared_ptr<AdBoundPriceMethod> generateBoundPriceMethod(const Json& config) {
    const std::string type = jsonString(config, "type");
    if (type == "ActiveDayFix")
        return std::make_shared<AdActiveDayFixBoundPrice>(config);
    if (type == "first_max_ratio")
        return std::make_shared<AdPreMaxShowPriceFixBoundPrice>(config);
    if (type == "active_day_ratio")
        return std::make_shared<AdActiveDayRatioBoundPrice>(config);
    return nullptr;
}

}  // namespace ad
