#pragma once

#include <cstdint>

#include "engine/math/Geometry.h"
#include "engine/schedule/Clock.h"

namespace engine {
class Node;
class Touch;
}  // namespace engine

/// Small helpers for random numbers, the time, touches and a physics table. Main thread only.
class KelmCommonUtils {
public:
    /// Returns a random number from `a` to `b` inclusive, using rand().
    static float randFloat(float a, float b);

    /// Returns the milliseconds since 1970.
    static int64_t millisecondNow() { return engine::wallMilliseconds(); }
    /// Mirrors `y` about the middle of `height`.
    static float flipYInHeight(float y, float height) { return height - y; }
    /// Works like randFloat(), for whole numbers.
    static int randInt(int a, int b);

    /// Returns whether the touch, in the node's own space, lies in a rectangle the size of its bounding box.
    static bool isTouchInNode(const engine::Touch* touch, const engine::Node* node);

    /// Convert from the physics world, whose y axis points down, to the window.
    static float getUIPosX(float x);
    static float getUIPosY(float y);
    static engine::Vec2 getUIPos(float x, float y) { return {getUIPosX(x), getUIPosY(y)}; }
    /// Convert from the window to the physics world.
    static float getPhyPosX(float x);
    static float getPhyPosY(float y);
    /// Converts from the physics world to the table's picture, measured from its lower left corner.
    static engine::Vec2 getHoleUIPosInTable(const engine::Vec2& position);
};
