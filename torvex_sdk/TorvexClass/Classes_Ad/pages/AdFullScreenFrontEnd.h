#pragma once

#include <string>
#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/OpenAd.h"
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
    /// Returns what is known of the ad that was asked for last.
    const OpenAd& getOpenAd() const { return openAd_; }
    /// Tells whether an ad that was opened elsewhere covers the game. After false, the end of an own ad may
    /// still be reported.
    void setShowing(bool showing) { showing ? openAd_.onOtherOpened() : openAd_.onReturn(); }
    /// Must be called when a level starts, unless an ad lies above it. An ad that was open has closed without
    /// a report then: it no longer keeps others from being shown, and the game's music resumes.
    void onLevelStart();

protected:
    using AdFrontEnd::AdFrontEnd;

    /// Begins a show at `page`, and returns the best ad for it, which may be an entry without a unit.
    AdBiddable chooseAd(const std::string& page);
    /// Returns false for reports about an earlier ad, which have come too late.
    bool isCurrentAd(const AdAdapter* unit) const { return unit == currentUnit_; }
    /// Notes that the ad has opened. Returns false if it is an earlier one, or one that has closed already.
    bool noteOpened(const AdAdapter* unit);

    // The steps that both show types take when an ad opens, is clicked or closes.
    void handleShown(const AdAdapter* unit) const;
    void handleClicked() const;
    void handleClosed() const;
    /// Tells the game that nothing covers it any more.
    static void resumeGame();
    /// Returns whether the player has clicked the ad and then stayed away for a while.
    static bool isClickValid();

    OpenAd openAd_;

private:
    std::string currentPage_ = "Unknown";
    AdAdapter* currentUnit_ = nullptr;  ///< null if there was no ad for the latest show
};

}  // namespace ad
