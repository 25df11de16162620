#pragma once

#include "engine/math/Geometry.h"

namespace engine {

/// Clips everything drawn between open() and close() to a rectangle, intersected with any enclosing clip.
/// Clips can be nested. Both functions must be called while the render queue is being executed.
class ScissorClip {
public:
    /// Starts clipping to `rect`, which is in world points.
    void open(const Rect& rect);
    void close();

private:
    Rect outer_;
    bool hasOuter_ = false;
};

}  // namespace engine
