#pragma once

#include <string>

/// The downloaded icon of one house ad.
struct IconCcbiPathData {
    static constexpr int noIndex = -1;

    /// The full path of the sprite sheet that the icon's scene uses. It must be loaded before the scene.
    std::string plistPath;
    /// The full path of the icon's scene.
    std::string ccbiPath;
    /// The position of the ad in its placement's list, or noIndex if there is no icon.
    int index = noIndex;
};
