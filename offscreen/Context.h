#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "offscreen/Surface.h"

namespace offscreen {

/// A software OpenGL ES 2 context that needs no display. Throughout its lifetime it is current and the
/// engine's gl:: functions use it. Only one may exist at a time. Textures, programs and render targets that
/// already exist are recreated in the new context.
class Context {
public:
    /// Creates a context with a frame buffer of the given size in pixels, including depth and
    /// stencil buffers.
    Context(int width, int height);
    ~Context();
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    /// Returns false if the machine has no driver. The constructor has then reported the error.
    bool isValid() const { return valid_; }
    int getWidth() const { return width_; }
    int getHeight() const { return height_; }

    /// Returns the frame buffer's pixels as RGBA, top row first.
    std::vector<uint8_t> readPixels() const;
    /// Saves the frame buffer as an opaque PNG file. Returns false if the file cannot be written.
    bool savePng(const std::string& path) const;

private:
    int width_;
    int height_;
    Surface surface_;
    bool valid_;
};

}  // namespace offscreen
