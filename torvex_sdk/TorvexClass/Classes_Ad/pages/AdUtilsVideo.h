#pragma once

#include <functional>
#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFullScreenFrontEnd.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// Shows videos that the player watches for a reward.
class AdUtilsVideo : public AdFullScreenFrontEnd, private AdVideoShowListener {
public:
    AdUtilsVideo() : AdFullScreenFrontEnd(AdShowType::video) {}

    /// Returns whether a video is ready for the placement. If not, starts to load one.
    virtual bool hasVideo(const std::string& page);
    /// Starts to load a video that may be wanted later, and returns true. Returns false if one is ready or
    /// open, if the placement may show none now, or if there is no network. The bidding service does not
    /// count this as a failed show, as it does when hasVideo() finds none.
    bool loadVideo(const std::string& page);

    /// Shows a video. `onReward` runs when the reward is earned. `onClose` runs when the video closes, at
    /// once if none can be shown, or after 10 seconds if it has not opened. If its end is not reported, it
    /// runs 5 seconds after the player's return, and at the latest when the second level starts. Each runs at
    /// most once, and both may be empty. Does nothing while another video is showing.
    ///
    /// A video that has not opened in time may still open, and then gives its reward after `onClose`, even if
    /// the next one was asked for. Meanwhile getOpenAd().isOverdue() returns true.
    virtual void showVideo(const std::string& page, const std::function<void()>& onReward,
                           const std::function<void()>& onClose);
    /// Forgets the functions of all videos, which then end without calling anybody.
    void cancelVideoCallback();

private:
    void endShow();
    void giveUpEnd() override;

    void onVideoAdShown(AdAdapter* unit) override;
    void onVideoAdOverdue(AdAdapter* unit) override;
    void onVideoAdRewardGot(AdAdapter* unit) override;
    void onVideoAdClosed(AdAdapter* unit) override;
    void onVideoAdClicked(AdAdapter* unit) override;

    /// What each video has yet to run when its reward is earned. A network may report that of an earlier
    /// video while the next one is opening.
    std::map<const AdAdapter*, std::function<void()>> onReward_;
    std::function<void()> onClose_;  ///< what the current video has yet to run
};

}  // namespace ad
