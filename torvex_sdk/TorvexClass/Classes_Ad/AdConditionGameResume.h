#pragma once

namespace ad {

/// Decides whether an ad may be shown when the player returns to the game. None is shown after a pause that
/// the SDK itself caused. Used on the main thread.
class AdConditionGameResume {
public:
    static AdConditionGameResume* shared() {
        static auto* const instance = new AdConditionGameResume();
        return instance;
    }

    /// Tells that the SDK is about to leave the game, for a store page or a purchase. This holds until the
    /// next return.
    void pauseBySDK() { pausedBySDK_ = true; }
    void onResume() { pausedBySDK_ = false; }

    /// Whether the ads went through their own pause since the last return.
    void setOnPauseState(bool paused) { onPauseState_ = paused; }
    bool getOnPauseState() const { return onPauseState_; }

    bool isResumeCanShow() const { return !pausedBySDK_ && !_pausedByAd; }

    /// True while a full-screen ad is open. Whoever opens or closes one sets this.
    bool _pausedByAd = false;

private:
    AdConditionGameResume() = default;

    bool pausedBySDK_ = false;
    bool onPauseState_ = false;
};

}  // namespace ad
