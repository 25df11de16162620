#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/math/Geometry.h"

/// A house ad as the maker's server delivers it: an archive with the scenes and pictures of a full-screen ad
/// for one app, and of the icon that other ads show of that app. All ads use the same names for their
/// pictures.
struct HouseAd {
    struct Picture {
        std::string png;
        int width = 0;
        int height = 0;
    };

    // Where the ad's buttons are, in the design's coordinates. The design is in the middle of the screen.
    static constexpr engine::Vec2 closeButton{600, 1100};
    static constexpr engine::Vec2 downloadButton{320, 200};
    /// The width of an icon's cell in the strip at the bottom.
    static constexpr float cellSize = 150;

    std::string name;
    /// Covers the whole screen.
    Picture background;
    Picture icon;
    /// Shows the text and the buttons, in the design's size. It may be missing.
    Picture front = {};

    std::string makeArchive() const;
    /// Returns the files in the archive, each a name and its content. The names begin with the ad's folder.
    std::vector<std::pair<std::string, std::string>> makeFiles() const;

    /// Returns a sprite sheet whose only frame is a whole picture file.
    static std::string makeSheet(const std::string& frame, const std::string& file, int width, int height);
};
