#pragma once

namespace ad {

/// Knows whether a full-screen ad is open. Whoever shows ads reports to it what happens, and everybody else
/// asks it. There is one for each kind of ad.
///
/// Reports may come late, twice or never. No frames run while the ad of a network covers the game, so most of
/// them come only after the player has returned.
class OpenAd {
public:
    // ---- Reports

    /// An ad was asked for, and may cover the game at any moment.
    void onAsked();
    /// The ad is on the screen. This has no effect if no ad was asked for, or if it has closed already.
    void onOpened();
    /// The player has earned the reward of a video, which is still on the screen.
    void onRewarded();
    /// The ad has not opened in time. Nobody waits for it any more, but it may still open.
    void onOverdue();
    /// The ad has closed, or cannot be opened.
    void onEnded();
    /// Nothing covers the game. If an ad was on the screen, its end was not reported.
    void onUncovered();
    /// The player is back in the game. The end of the ad may not have been reported yet, nor its opening.
    void onReturn();
    /// An ad covers the game for which nobody has asked here. This lasts until the player returns.
    void onOtherOpened() { mayCover_ = true; }

    // ---- Questions

    /// Returns whether somebody waits for the end of the ad, so that no other may be asked for.
    bool isAwaited() const { return phase_ == Phase::asked || phase_ == Phase::open; }
    /// Returns whether the ad has opened, and its end was not reported yet.
    bool isOpen() const { return phase_ == Phase::open || phase_ == Phase::rewarded; }
    /// Returns whether the ad has opened, and the player has not been back in the game since. It may be a
    /// view above the running game.
    bool isOnScreen() const { return isOpen() && mayCover_; }
    /// Returns whether the ad has not opened in time, and may still do so.
    bool isOverdue() const { return phase_ == Phase::overdue; }
    /// Returns whether the ad covers the game or is about to, so that a pause of the game is its doing. A
    /// video no longer counts once it has given its reward.
    bool coversGame() const { return mayCover_ && phase_ != Phase::overdue && phase_ != Phase::rewarded; }
    /// Returns whether no other ad may greet the player at the next return, which may be the return from this
    /// one.
    bool silencesReturn() const { return mayCover_; }

private:
    enum class Phase { none, asked, overdue, open, rewarded };

    Phase phase_ = Phase::none;
    bool mayCover_ = false;  ///< the player has not been back in the game since the ad may have opened
};

}  // namespace ad
