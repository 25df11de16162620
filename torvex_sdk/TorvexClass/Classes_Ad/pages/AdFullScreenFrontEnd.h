#pragma once

#include <string>
#include <utility>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OpenAd.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFrontEnd.h"

namespace ad {

/// What interstitials and rewarded videos have in common: one ad at a time covers the game, and the player's
/// clicks on it are counted.
class AdFullScreenFrontEnd : public AdFrontEnd, public engine::Trackable {
public:
    /// Starts to load ads for the placements of `section`. Must be called only once.
    void init(AdSection section) { start(std::move(section)); }

    /// Returns the placement of the ad that was shown last, or "Unknown" before the first.
    const std::string& getCurrentShowingPageName() const { return currentPage_; }
    /// Returns what is known of the ad that was asked for last.
    const OpenAd& getOpenAd() const { return openAd_; }
    /// Tells that an ad that was opened elsewhere covers the game, or that the player is back in the game.
    /// After false, the end of an own ad may still be reported for 5 seconds. One that opens later is not
    /// given up until the player has been away again.
    void setShowing(bool showing);
    /// Must be called when a level starts. An ad that is no longer on the screen has closed without a report
    /// then: whoever waits for its end is told, others may be shown, and the game's music resumes.
    void onLevelStart();

protected:
    using AdFrontEnd::AdFrontEnd;

    /// Begins a show at `page`, and returns the best ad for it, which may be an entry without a unit.
    AdBiddable chooseAd(const std::string& page);
    /// Returns false for reports about an earlier ad, which have come too late.
    bool isCurrentAd(const AdAdapter* unit) const { return unit == currentUnit_; }
    /// Must be called when nothing can cover the game. Gives up an ad whose end was not reported.
    void endUnreportedAd();
    /// Notes that the ad has opened. Returns false if it is an earlier one, or one that has closed already.
    bool noteOpened(const AdAdapter* unit);
    /// Tells whoever waits for the end of the ad that it was not reported.
    virtual void giveUpEnd() = 0;

    // The steps that both show types take when an ad opens, is clicked or closes.
    void handleShown(const AdAdapter* unit) const;
    void handleClicked() const;
    void handleClosed() const;
    /// Counts the click on the current ad if it is valid. Further calls for the same click do nothing.
    static void countValidClick();
    /// Returns whether the player has clicked the ad and then stayed away for a while.
    static bool isClickValid();

    OpenAd openAd_;

private:
    void awaitEnd();
    void onEndOverdue(float);

    std::string currentPage_ = "Unknown";
    AdAdapter* currentUnit_ = nullptr;  ///< null if there was no ad for the latest show
    bool levelBelow_ = false;           ///< a level has started while this ad seemed to be on the screen
};

}  // namespace ad
