#pragma once

#include "engine/math/Geometry.h"

namespace engine {
class Node;
class ProgressTimer;
class Sprite;
}  // namespace engine

/// How a progress timer shows its sprite; see engine::ProgressTimer.
struct s_progress_args {
    engine::Vec2 midpoint;
    engine::Vec2 barChangeRate;
    bool reverseDirection;
    int type;
};

class UIUtil {
public:
    /// Creates a progress timer that shows the sprite's image, adds it to the sprite's parent with the same
    /// position, scale and rotation, and hides the sprite. Returns the timer, which the parent owns. The
    /// sprite must have a parent.
    static engine::ProgressTimer* createCCProgressTimeFromCCSprite(engine::Sprite* sprite,
                                                                   const s_progress_args& args);

    /// Scales a node uniformly so that it just fits in the window. Does nothing if `node` is null or has no
    /// size.
    static void adaptiveWinSize(engine::Node* node);
};
