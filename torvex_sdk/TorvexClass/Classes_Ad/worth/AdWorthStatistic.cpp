/*
 * Keeps the number and worth of shown ads by place, apart from the registered units, which can
 * come and go. The constructor loads the sums of earlier runs. addShow() then adds to them,
 * finding the place through the unit's key, so a unit must be registered before its ads are shown.
 * Questions about a show type or network go through the sums alone and include places that no unit
 * holds now. Those about the highest unit, the bands and statisticMap() begin with the registered
 * units and look up their places.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <set>

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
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

/// The network of the maker's own ads.
constexpr const char* ownNetwork = "torvex";

// The comparison must stay strict, because the standard algorithms need units of equal priority to
// count as equivalent. Higher priorities come first, so the smallest element in this order has the
// greatest priority.
bool hasHigherPriority(const AdIdInfo* a, const AdIdInfo* b) {
    return a->priority > b->priority;
}

// ---- The numbers under which statisticMap() reports a unit

constexpr int showsBase = 10'000;
constexpr int worthBase = 20'000;

int getNetworkCode(const std::string& network) {
    if (network == "admob")
        return 1000;
    return network == "facebook" || network == ownNetwork ? 2000 : 0;
}

// Adding 1 keeps a show type with the value 0 apart from unknown, which gives 0.
int getShowTypeCode(AdShowType showType) {
    return showType == AdShowType::unknown ? 0 : 100 * (static_cast<int>(showType) + 1);
}

}  // namespace

AdWorthStatistic* AdWorthStatistic::getInstance() {
    static auto* const instance = new AdWorthStatistic();
    return instance;
}

AdWorthStatistic::AdWorthStatistic() {
    // Rows are assigned, not added up, so the query has to give a single row for each place.
    for (const auto& [type, platform, isBidder, priority, shows, worth] :
         TorvexAdStatistics::getInstance()->queryPlaceSums())
        sums_[{type, platform, isBidder, priority}] = {shows, worth};
}

void AdWorthStatistic::removeUnits(AdShowType showType) {
    std::erase_if(units_, [showType](const auto& unit) { return unit.second.showType == showType; });
}

void AdWorthStatistic::addShow(const std::string& adKey, float worth) {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    if (!unit)
        return;
    // A place without earlier ads gets a new entry that starts at zero.
    Sum& sum = sums_[placeOf(*unit)];
    sum.shows++;
    sum.worth += worth;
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
    // The maker's own ads are told here by their ad type, whereas the sums and bands go by the
    // network's name.
    const bool isKnown = unit && !(exceptTorvex && unit->type == AdType_Native_Torvex);
    return isKnown ? unit->showType : AdShowType::unknown;
}

AdType AdWorthStatistic::getAdTypeByAdKey(const std::string& adKey) const {
    const AdIdInfo* const unit = getAdIdInfo(adKey);
    return unit ? unit->type : AdType_Unknown;
}

AdWorthLevel AdWorthStatistic::adInterstitialAdWorthLevel(const std::string& adKey) const {
    // Units that _filte() puts in neither upper band end up as low, and so do unknown keys, other
    // show types and the maker's own ads.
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
    // The total comes from elsewhere because sums_ lacks the ads of units that were not registered
    // when shown.
    return AdWorthDataUtils::getInstance()->getUserTotalAdShow();
}

float AdWorthStatistic::adWorth_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdWorth();
}

AdWorthStatistic::Sum AdWorthStatistic::sumIf(
    const std::function<bool(AdShowType, const std::string& network)>& condition) const {
    Sum total;
    for (const auto& [place, sum] : sums_) {
        const auto& [showType, network, isBidder, priority] = place;
        if (condition(showType, network)) {
            total.shows += sum.shows;
            total.worth += sum.worth;
        }
    }
    return total;
}

AdWorthStatistic::Sum AdWorthStatistic::sumOf(AdShowType showType) const {
    return sumIf([&](AdShowType type, const std::string&) { return type == showType; });
}

AdWorthStatistic::Sum AdWorthStatistic::sumOf(const std::string& network) const {
    return sumIf([&](AdShowType, const std::string& platform) { return platform == network; });
}

AdWorthStatistic::Sum AdWorthStatistic::sumOf(AdShowType showType, const std::string& network) const {
    return sumIf([&](AdShowType type, const std::string& platform) {
        return type == showType && platform == network;
    });
}

AdWorthStatistic::Sum AdWorthStatistic::sumOf(const Place& place) const {
    const auto found = sums_.find(place);
    return found != sums_.end() ? found->second : Sum();
}

AdWorthStatistic::Sum AdWorthStatistic::sumOfHighest(AdShowType showType, const std::string& network) const {
    const auto units =
        _filte([&](const AdIdInfo& unit) { return unit.showType == showType && unit.platform == network; });
    // Among equal priorities the first key wins, which matters if one of the units bids and the
    // other doesn't, as their places differ.
    const auto highest = std::min_element(units.begin(), units.end(), hasHigherPriority);
    return highest != units.end() ? sumOf(placeOf(**highest)) : Sum();
}

int AdWorthStatistic::adShowExceptTorvex(AdShowType showType) const {
    return adShow(showType) - adShow(showType, ownNetwork);
}

int AdWorthStatistic::adInterstitialShowNum(AdWorthLevel level) const {
    // Units with the same place share one sum. The set keeps it from being counted once for each
    // of them.
    std::set<Place> places;
    for (const AdIdInfo* const unit : _filte(level))
        places.insert(placeOf(*unit));
    int shows = 0;
    for (const Place& place : places)
        shows += sumOf(place).shows;
    return shows;
}

std::vector<const AdIdInfo*> AdWorthStatistic::_filte(AdWorthLevel level) const {
    auto units = _filte([](const AdIdInfo& unit) {
        return unit.showType == AdShowType::interstitial && unit.platform != ownNetwork;
    });
    // A stable sort leaves equal priorities in key order, so a unit's band is the same on each
    // call while the units stay unchanged.
    std::stable_sort(units.begin(), units.end(), hasHigherPriority);

    // The last row serves for 20 units and more. The two sizes in a row must not add up to more
    // than its index, or the lowest band would end before it begins.
    const size_t count = std::min(units.size(), bandSizes.size() - 1);
    const BandSizes& sizes = bandSizes.at(count);
    // Each band ends where the one below it begins.
    const std::array<size_t, 4> ends = {count, sizes.high + sizes.middle, sizes.high, 0};
    // The level is used as an index, so the enum must keep its order from low to high. With 8
    // units the sizes are 3 and 2 and the ends {8, 5, 3, 0}: high takes positions 0 to 2, middle 3
    // and 4, low 5 to 7.
    const auto band = static_cast<size_t>(level);
    return {units.begin() + ends.at(band + 1), units.begin() + ends.at(band)};
}

std::map<int, int> AdWorthStatistic::statisticMap() const {
    std::map<int, int> result;
    for (const auto& [adKey, unit] : units_) {
        // An admob unit whose show type gives 200 and whose priority is 3 has the code 1203. Its
        // shows are then under 11203 and its worth under 21203.
        const int code = getNetworkCode(unit.platform) + getShowTypeCode(unit.showType) + unit.priority;
        const Sum sum = sumOf(placeOf(unit));
        result[showsBase + code] = sum.shows;
        result[worthBase + code] = toThousandths(sum.worth);
    }
    return result;
}

}  // namespace ad
