#pragma once

#include <cstdint>

#include "engine/schedule/Clock.h"

namespace engine {
class Node;
class Touch;
}  // namespace engine

namespace ad {

/// Small helpers for ads that the game draws itself. Main thread only.
class AdCommonUtils {
public:
    /// Returns the milliseconds since 1970.
    static int64_t millisecondNow() { return engine::wallMilliseconds(); }
    /// Returns whether the touch, in the node's own space, lies in a rectangle the size of its bounding box.
    static bool isTouchInNode(const engine::Touch* touch, const engine::Node* node);
};

}  // namespace ad
