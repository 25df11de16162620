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
    /// Puts a progress timer with the sprite's picture in the sprite's place, below its parent, and hides the
    /// sprite.
    static engine::ProgressTimer* createCCProgressTimeFromCCSprite(engine::Sprite* sprite,
                                                                   const s_progress_args& args);

    /// Scales a node so that it just fits into the window. Null is harmless.
    static void adaptiveWinSize(engine::Node* node);
};
