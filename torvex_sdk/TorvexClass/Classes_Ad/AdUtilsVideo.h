#pragma once

#include <functional>
#include <string>

namespace ad {

/// Shows videos that the player watches for a reward. They are not implemented yet, so none is ever ready.
class AdUtilsVideo {
public:
    virtual ~AdUtilsVideo() = default;

    /// Returns whether a video is ready for the placement.
    virtual bool hasVideo(const std::string& placement);

    /// Shows a video. `onReward` runs when the reward is earned. `onClose` runs when the video closes, when
    /// its reward is cancelled, or at once if it cannot be shown. Each runs at most once. Does nothing while
    /// another video is showing.
    virtual void showVideo(const std::string& placement, const std::function<void()>& onReward,
                           const std::function<void()>& onClose);
};

}  // namespace ad
