#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"
#include "engine/math/Geometry.h"

namespace pkr {

/// Where a picture that is to be packed comes from: a frame of a sprite sheet, or a whole image file.
struct Image_st {
    /// Adds frames of the sprite sheet file `plist` to `*out`: those with the given names that the sheet
    /// has, or all if no names are given. `scale` is the one that the page will be scaled by. A sheet that
    /// cannot be read is logged and adds nothing.
    static void CreateImages(const std::string& plist, const std::vector<std::string>& frameNames,
                             float scale, std::vector<Image_st>* out);

    /// The full path of the image file.
    std::string texturePath;
    std::string name;
    bool fromSheet = false;

    // What the sprite sheet says. An image file has only the defaults.

    /// The part of the image that holds the frame, measured from the upper left corner.
    engine::Rect rect;
    /// True if the frame is stored turned clockwise by 90 degrees.
    bool rotated = false;
    engine::Vec2 offset;
    engine::Size sourceSize;
    float scaleRatio = 1;
};

/// Returns the name of the image file that belongs to the sprite sheet file `plist` with the content `sheet`,
/// or "" if it is missing.
std::string findTextureOfSheet(const std::string& plist, const engine::ValueMap& sheet);

}  // namespace pkr
