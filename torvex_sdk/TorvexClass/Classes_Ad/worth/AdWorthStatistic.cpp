#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"

#include <algorithm>
#include <array>
#include <cstddef>

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"

namespace ad {
namespace {

/// The numbers of units in the highest and the middle band. The rest is in the lowest.
struct BandSizes {
    size_t high;
    size_t middle;
};

/// By the number of units that are divided. Any further units are in no band.
constexpr std::array<BandSizes, 21> bandSizes = {{
    {0, 0}, {0, 1}, {0, 1}, {1, 1}, {1, 1}, {2, 2}, {2, 2}, {2, 2}, {3, 2}, {2, 3}, {2, 4},
    {3, 4}, {4, 4}, {4, 4}, {5, 4}, {5, 5}, {5, 5}, {5, 6}, {6, 6}, {6, 6}, {6, 7},
}};

// ---- What _filte() is asked for

auto isOf(AdShowType showType) {
    return [showType](const AdIdInfo& unit) { return unit.showType == showType; };
}

auto isOf(const std::string& network) {
    return [&network](const AdIdInfo& unit) { return unit.platform == network; };
}

auto isOf(AdShowType showType, const std::string& network) {
    return
        [=, &network](const AdIdInfo& unit) { return unit.showType == showType && unit.platform == network; };
}

/// Leaves out the maker's own ads.
auto isForeignOf(AdShowType showType) {
    return [showType](const AdIdInfo& unit) {
        return unit.showType == showType && unit.type != AdType_Native_Torvex;
    };
}

// ----

int sumShows(const std::vector<const AdIdInfo*>& units) {
    int sum = 0;
    for (const AdIdInfo* const unit : units)
        sum += AdWorthDataUtils::getInstance()->getUserTotalAdShowForKey(unit->adKey);
    return sum;
}

float sumWorth(const std::vector<const AdIdInfo*>& units) {
    float sum = 0;
    for (const AdIdInfo* const unit : units)
        sum += AdWorthDataUtils::getInstance()->getUserTotalAdWorthForAdKey(unit->adKey);
    return sum;
}

bool hasHigherPriority(const AdIdInfo* a, const AdIdInfo* b) {
    return a->priority > b->priority;
}

/// Leaves only the unit with the greatest priority. The first key wins if there are several.
std::vector<const AdIdInfo*> highestOf(const std::vector<const AdIdInfo*>& units) {
    const auto highest = std::min_element(units.begin(), units.end(), hasHigherPriority);
    return highest != units.end() ? std::vector{*highest} : units;
}

// ---- The numbers under which statisticMap() reports a unit

constexpr int showsBase = 10'000;
constexpr int worthBase = 20'000;

int getNetworkCode(const std::string& network) {
    if (network == "admob")
        return 1000;
    return network == "facebook" || network == "torvex" ? 2000 : 0;
}

int getShowTypeCode(AdShowType showType) {
    return showType == AdShowType::unknown ? 0 : 100 * (static_cast<int>(showType) + 1);
}

}  // namespace

AdWorthStatistic* AdWorthStatistic::getInstance() {
    static auto* const instance = new AdWorthStatistic();
    return instance;
}

const AdIdInfo* AdWorthStatistic::getAdIdInfo(const std::string& adKey) const {
    const auto found = units_.find(adKey);
    return found != units_.end() ? &found->second : nullptr;
}

int AdWorthStatistic::getPriority(const std::string& adKey) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    return unit ? unit->priority : -1;
}

AdShowType AdWorthStatistic::adInterstitialAdWorthType(const std::string& adKey, bool exceptTorvex) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    const bool isKnown = unit && !(exceptTorvex && unit->type == AdType_Native_Torvex);
    return isKnown ? unit->showType : AdShowType::unknown;
}

AdType AdWorthStatistic::getAdTypeByAdKey(const std::string& adKey) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    return unit ? unit->type : AdType_Unknown;
}

AdWorthLevel AdWorthStatistic::adInterstitialAdWorthLevel(const std::string& adKey) const {
    for (const AdWorthLevel level : {AdWorthLevel::high, AdWorthLevel::middle}) {
        for (const AdIdInfo* const unit : _filte(level)) {
            if (unit->adKey == adKey)
                return level;
        }
    }
    return AdWorthLevel::low;
}

std::vector<const AdIdInfo*> AdWorthStatistic::_filte(
    const std::function<bool(const AdIdInfo&)>& condition) const {
    std::vector<const AdIdInfo*> chosen;
    for (const auto& [adKey, unit] : units_) {
        if (condition(unit))
            chosen.push_back(&unit);
    }
    return chosen;
}

int AdWorthStatistic::adShow_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdShow();
}

float AdWorthStatistic::adWorth_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdWorth();
}

int AdWorthStatistic::adShow(AdShowType showType) const {
    return sumShows(_filte(isOf(showType)));
}

int AdWorthStatistic::adShow(const std::string& network) const {
    return sumShows(_filte(isOf(network)));
}

int AdWorthStatistic::adShow(AdShowType showType, const std::string& network) const {
    return sumShows(_filte(isOf(showType, network)));
}

float AdWorthStatistic::adWorth(AdShowType showType) const {
    return sumWorth(_filte(isOf(showType)));
}

float AdWorthStatistic::adWorth(const std::string& network) const {
    return sumWorth(_filte(isOf(network)));
}

float AdWorthStatistic::adWorth(AdShowType showType, const std::string& network) const {
    return sumWorth(_filte(isOf(showType, network)));
}

int AdWorthStatistic::adShowExceptTorvex(AdShowType showType) const {
    return sumShows(_filte(isForeignOf(showType)));
}

int AdWorthStatistic::adShow_Max(AdShowType showType, const std::string& network) const {
    return sumShows(highestOf(_filte(isOf(showType, network))));
}

float AdWorthStatistic::adWorth_Max(AdShowType showType, const std::string& network) const {
    return sumWorth(highestOf(_filte(isOf(showType, network))));
}

int AdWorthStatistic::adInterstitialShowNum(AdWorthLevel level) const {
    return sumShows(_filte(level));
}

std::vector<const AdIdInfo*> AdWorthStatistic::_filte(AdWorthLevel level) const {
    auto units = _filte(isForeignOf(AdShowType::interstitial));
    std::stable_sort(units.begin(), units.end(), hasHigherPriority);

    const size_t count = std::min(units.size(), bandSizes.size() - 1);
    const BandSizes& sizes = bandSizes.at(count);
    // Each band ends where the one below it begins.
    const std::array<size_t, 4> ends = {count, sizes.high + sizes.middle, sizes.high, 0};
    const auto band = static_cast<size_t>(level);
    return {units.begin() + ends.at(band + 1), units.begin() + ends.at(band)};
}

std::map<int, int> AdWorthStatistic::statisticMap() const {
    auto* const figures = AdWorthDataUtils::getInstance();
    std::map<int, int> result;
    for (const auto& [adKey, unit] : units_) {
        const int code = getNetworkCode(unit.platform) + getShowTypeCode(unit.showType) + unit.priority;
        result[showsBase + code] = figures->getUserTotalAdShowForKey(adKey);
        result[worthBase + code] = toThousandths(figures->getUserTotalAdWorthForAdKey(adKey));
    }
    return result;
}

}  // namespace ad
