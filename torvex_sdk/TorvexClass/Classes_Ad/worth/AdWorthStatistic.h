#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// What the ad configuration says about an ad unit.
struct AdIdInfo {
    std::string adKey;
    AdShowType showType = AdShowType::unknown;
    AdType type = AdType_Unknown;
    std::string platform;  ///< the name of its pool or bidder
    int priority = 0;      ///< its place in the pool, or what the configuration gives a bidder
};

/// The ad units of a show type are divided into three bands. The highest has the units with the greatest
/// priorities.
enum class AdWorthLevel { low, middle, high };

/// Knows every ad unit of the configuration, and answers how many ads the player has seen since the install,
/// and what those were worth. Main thread only.
///
/// The ads are added up by the place of their units in the configuration, which is the show type, the
/// network, whether they bid, and the priority. A unit that takes the place of another one therefore goes on
/// with its figures.
class AdWorthStatistic {
public:
    /// Returns the only instance. The first call creates it and adds up the ads of earlier runs.
    static AdWorthStatistic* getInstance();

    /// Counts an ad that was shown. Ads of units that are not registered count only in the sums of all ads.
    void addShow(const std::string& adKey, float worth);

    // ---- The units

    /// Registers a unit, and replaces an earlier one with the same key.
    void insertValueToMap(const AdIdInfo& info) { units_[info.adKey] = info; }
    /// Forgets the units of a show type, but not what their ads were worth.
    void removeUnits(AdShowType showType);
    /// Returns null if the key is unknown. The record lives until its unit is forgotten or replaced.
    const AdIdInfo* getAdIdInfo(const std::string& adKey) const;
    /// Returns -1 if the key is unknown.
    int getPriority(const std::string& adKey) const;
    /// Returns the place in which the unit's ads are shown, whatever its name says, or AdShowType::unknown.
    /// If `exceptTorvex` is set, it is also unknown for the maker's own ads.
    AdShowType adInterstitialAdWorthType(const std::string& adKey, bool exceptTorvex = false) const;

    // ---- All ads, even those of units that the configuration no longer has

    int adShow_All() const;
    float adWorth_All() const;

    // ---- The ads of some units: of a show type, a network ("admob", "facebook", or "torvex" for the maker's
    // ---- own ads) or both

    int adShow(AdShowType showType) const { return sumOf(showType).shows; }
    int adShow(const std::string& network) const { return sumOf(network).shows; }
    int adShow(AdShowType showType, const std::string& network) const {
        return sumOf(showType, network).shows;
    }
    float adWorth(AdShowType showType) const { return sumOf(showType).worth; }
    float adWorth(const std::string& network) const { return sumOf(network).worth; }
    float adWorth(AdShowType showType, const std::string& network) const {
        return sumOf(showType, network).worth;
    }
    /// Leaves out the maker's own ads.
    int adShowExceptTorvex(AdShowType showType) const;
    /// Counts only the ads of the registered unit with the greatest priority.
    int adShow_Max(AdShowType showType, const std::string& network) const {
        return sumOfHighest(showType, network).shows;
    }
    /// Counts the interstitials of a band, which never has the maker's own ads.
    int adInterstitialShowNum(AdWorthLevel level) const;

    /// Returns the shows and the worth of each unit's place, under numbers that tell its network, show type
    /// and priority.
    std::map<int, int> statisticMap() const;

    // ---- Other operations

    /// Forgets all units.
    void init() { units_.clear(); }
    /// Returns AdType_Unknown if the key is unknown.
    AdType getAdTypeByAdKey(const std::string& adKey) const;
    /// Returns the band of an interstitial unit, or the lowest for a unit that is in none.
    AdWorthLevel adInterstitialAdWorthLevel(const std::string& adKey) const;
    /// Returns what the ads that adShow_Max() counts were worth.
    float adWorth_Max(AdShowType showType, const std::string& network) const {
        return sumOfHighest(showType, network).worth;
    }

private:
    struct Sum {
        int shows = 0;
        float worth = 0;
    };
    /// A show type, a network, whether the unit bids, and a priority.
    using Place = std::tuple<AdShowType, std::string, bool, int>;

    AdWorthStatistic();

    static Place placeOf(const AdIdInfo& unit) {
        return {unit.showType, unit.platform, isAdBidder(unit.type), unit.priority};
    }
    /// Adds up the places for which `condition` holds.
    Sum sumIf(const std::function<bool(AdShowType, const std::string& network)>& condition) const;
    Sum sumOf(AdShowType showType) const;
    Sum sumOf(const std::string& network) const;
    Sum sumOf(AdShowType showType, const std::string& network) const;
    Sum sumOf(const Place& place) const;
    /// Returns the sum of the place of the unit with the greatest priority.
    Sum sumOfHighest(AdShowType showType, const std::string& network) const;
    /// Returns the units for which `condition` holds, in the order of their keys.
    std::vector<const AdIdInfo*> _filte(const std::function<bool(const AdIdInfo&)>& condition) const;
    /// Returns the interstitial units of a band.
    std::vector<const AdIdInfo*> _filte(AdWorthLevel level) const;

    std::map<std::string, AdIdInfo> units_;
    std::map<Place, Sum> sums_;  ///< of all ads that were ever shown
};

}  // namespace ad
