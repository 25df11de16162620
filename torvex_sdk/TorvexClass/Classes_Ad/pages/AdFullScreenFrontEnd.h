#pragma once

#include <string>
#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFrontEnd.h"

namespace ad {

/// What interstitials and rewarded videos have in common: one ad at a time covers the game, and the player's
/// clicks on it are counted.
class AdFullScreenFrontEnd : public AdFrontEnd {
public:
    /// Starts to load ads for the placements of `section`. Must be called only once.
    void init(AdSection section) { start(std::move(section)); }

    /// Returns the placement of the ad that was shown last, or "Unknown" before the first.
    const std::string& getCurrentShowingPageName() const { return currentPage_; }
    /// Must be called when a level starts. No ad can cover the game then, so one whose end was never reported
    /// no longer keeps others from being shown. If it has not even opened, another one is loaded in its
    /// place.
    void onLevelStart();

protected:
    using AdFrontEnd::AdFrontEnd;

    /// Begins a show at `page`, and returns the best ad for it, which may be an entry without a unit.
    AdBiddable chooseAd(const std::string& page);
    /// Returns false for reports about an earlier ad, which have come too late.
    bool isCurrentAd(const AdAdapter* unit) const { return unit == currentUnit_; }

    // The steps that both show types take when an ad opens, is clicked or closes.
    void handleShown(const AdAdapter* unit) const;
    void handleClicked() const;
    void handleClosed() const;
    /// Returns whether the player has clicked the ad and then stayed away for a while.
    static bool isClickValid();

    bool showing_ = false;

private:
    std::string currentPage_ = "Unknown";
    AdAdapter* currentUnit_ = nullptr;  ///< null if there was no ad for the latest show
};

}  // namespace ad
