/*
 * Stands in for rewarded videos: hasVideo() denies them, and showVideo() runs `onClose` before it
 * returns and never `onReward`, so callers are not left waiting.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsVideo.h"

#include "engine/base/Log.h"

namespace ad {

bool AdUtilsVideo::hasVideo(const std::string& /*placement*/) {
    return false;
}

void AdUtilsVideo::showVideo(const std::string& placement, const std::function<void()>& /*onReward*/,
                             const std::function<void()>& onClose) {
    engine::log("AdUtilsVideo: no ads yet for the placement %s", placement.c_str());
    if (onClose)
        onClose();
}

}  // namespace ad
