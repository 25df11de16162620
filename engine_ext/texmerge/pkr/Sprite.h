#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Geometry.h"

namespace pkr {

/// A picture on its way from its source texture to an atlas page.
struct Sprite {
    /// The name of the frame in the page's sprite sheet.
    std::string name;
    /// The offset from the centre of the untrimmed picture to the centre of the trimmed one, with y up.
    engine::Vec2 offset;
    engine::Size sourceSize;
    float scaleRatio = 1;

    /// The size of the picture as it is stored in the source texture.
    int32_t width = 0;
    int32_t height = 0;
    /// True if it is stored there turned clockwise by 90 degrees.
    bool rotated = false;
    /// Premultiplied RGBA pixels: the picture with a ring of one pixel around it, which belongs to the sprite
    /// so that filtering at its edges finds fitting colours.
    std::vector<uint8_t> block;

    /// The upper left corner of the picture on its page.
    int32_t pageX = 0;
    int32_t pageY = 0;
    /// True if the page stores it turned by 90 degrees compared with the source texture.
    bool placedRotated = false;
};

}  // namespace pkr
