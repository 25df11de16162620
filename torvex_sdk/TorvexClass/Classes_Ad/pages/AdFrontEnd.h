#pragma once

#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdPage.h"

namespace ad {

/// What the front ends of the three show types have in common: their placements, and the loading of ads for
/// them. Until init() was called there is nothing to show, and nothing to load.
///
/// AdUtils owns the front ends, which live until the process ends. Main thread only.
class AdFrontEnd {
public:
    virtual ~AdFrontEnd() = default;

    /// Returns the price of the best ad that is ready for the placement, in dollars for a thousand shows, or
    /// 0 if there is none.
    float getMaxReadyPrice(const std::string& page) const;
    /// Returns the names of all placements.
    std::vector<std::string> getPageNames() const;
    /// Returns the units of all pools, highest priority first.
    const std::vector<AdPoolItem>& getAllPoolMap() const { return section_.poolItems; }

    /// Loads ads for a player who has yet to reach the level from which the first placement shows them.
    void preloadAllAdWithPageCheckFalse() const;
    /// Lets the load strategies read their downloaded models again.
    void reloadModel() const;
    /// Must be called when the game goes to the background.
    void onPause() const;

protected:
    explicit AdFrontEnd(AdShowType showType) : showType_(showType) {}

    /// Takes over what the configuration says about the show type, and starts to load. Must be called only
    /// once.
    void start(AdSection section);
    /// Starts to load whatever is not loaded yet.
    void preloadAllAd() const;
    /// Returns the bidders by the name of their network. There are none before start().
    const AdBidders& getBidders() const { return section_.bidders; }
    /// Returns null if the configuration has no such placement, and logs this unless it has none at all.
    const AdPage* findPage(const std::string& name) const;
    /// Returns whether the conditions of `page` hold, which has this name. Logs and reports one that does
    /// not.
    bool checkConditions(const AdPage& page, const std::string& name) const;
    /// What the reports call that failure.
    static constexpr const char* conditionFailure = "show_condition_check_fail";

private:
    const AdShowType showType_;
    AdSection section_;
    AdPreloader* preloader_ = nullptr;  ///< null until start()
};

}  // namespace ad
