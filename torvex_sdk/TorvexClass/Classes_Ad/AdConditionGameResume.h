#pragma once

#include <atomic>

namespace ad {

/// Decides whether an ad may be shown when the player returns to the game. None is shown after a pause that
/// the SDK itself caused, nor after another ad. Main thread only, except for pauseBySDK().
class AdConditionGameResume {
public:
    static AdConditionGameResume* shared() {
        static auto* const instance = new AdConditionGameResume();
        return instance;
    }

    /// Tells that the SDK leaves the game, for an ad, a store page or a purchase. This holds until the next
    /// return. Any thread may call it, even while the game is in the background.
    void pauseBySDK() { pausedBySDK_ = true; }
    void onResume() { pausedBySDK_ = false; }

    /// Whether the ads went through their own pause since the last return.
    void setOnPauseState(bool paused) { onPauseState_ = paused; }
    bool getOnPauseState() const { return onPauseState_; }

    bool isResumeCanShow() const;

private:
    AdConditionGameResume() = default;

    std::atomic<bool> pausedBySDK_ = false;
    bool onPauseState_ = false;
};

}  // namespace ad
