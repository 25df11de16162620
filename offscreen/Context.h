#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "offscreen/Surface.h"

namespace offscreen {

/// OpenGL ES 2 in software, without a display. A context is current, and stands behind the gl:: table, from
/// its making until its end; there is one at a time. Textures, programs and render targets that were made
/// before are valid in it.
class Context {
public:
    /// With a frame buffer of that many pixels, depth and stencil included.
    Context(int width, int height);
    ~Context();
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    /// False, with a log line, where the machine has no driver.
    bool isValid() const { return valid_; }
    int getWidth() const { return width_; }
    int getHeight() const { return height_; }

    /// RGBA, top row first.
    std::vector<uint8_t> readPixels() const;
    /// What a screen would show, without transparency.
    bool savePng(const std::string& path) const;

private:
    int width_;
    int height_;
    Surface surface_;
    bool valid_;
};

}  // namespace offscreen
