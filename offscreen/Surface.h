#pragma once

namespace offscreen {

/// A drawing surface without a display, with an OpenGL ES 2 context that renders in software. The context is
/// current on the creating thread while the object lives. This class does not use the engine, so programs
/// that load the product's library can link it.
class Surface {
public:
    /// Creates a surface of the given size in pixels, with depth and stencil buffers.
    Surface(int width, int height);
    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    /// Returns false if the machine has no driver. The constructor has then printed the error to
    /// standard error.
    bool isValid() const { return valid_; }

private:
    bool create(int width, int height);

    // EGL's handles.
    void* display_ = nullptr;
    void* surface_ = nullptr;
    void* context_ = nullptr;
    bool valid_;
};

}  // namespace offscreen
