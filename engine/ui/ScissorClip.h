#pragma once

#include "engine/math/Geometry.h"

namespace engine {

/// Cuts what is drawn between open() and close() to a rectangle, and to the one that is in force already.
/// Clips nest. Both are called while the render queue is executed.
class ScissorClip {
public:
    /// In world points.
    void open(const Rect& rect);
    void close();

private:
    Rect outer_;
    bool hasOuter_ = false;
};

}  // namespace engine
