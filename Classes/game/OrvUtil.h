#pragma once

#include <cstdint>

#include "engine/actions/ActionTransform.h"
#include "engine/math/Geometry.h"

/// Small helpers of the whole game. Main thread only.
class OrvUtil {
public:
    /// A whole number from `a` to `b`, both included, from C's rand(). Needs a <= b.
    static int randomInt(int a, int b);

    // The cells around a board cell, which is (column, row) with rows counted downwards. The result may lie
    // outside the board.
    static engine::Vec2 up(const engine::Vec2& p) { return {p.x, p.y - 1}; }
    static engine::Vec2 down(const engine::Vec2& p) { return {p.x, p.y + 1}; }
    static engine::Vec2 left(const engine::Vec2& p) { return {p.x - 1, p.y}; }
    static engine::Vec2 right(const engine::Vec2& p) { return {p.x + 1, p.y}; }
    static engine::Vec2 upLeft(const engine::Vec2& p) { return {p.x - 1, p.y - 1}; }
    static engine::Vec2 upRight(const engine::Vec2& p) { return {p.x + 1, p.y - 1}; }
    static engine::Vec2 downLeft(const engine::Vec2& p) { return {p.x - 1, p.y + 1}; }
    static engine::Vec2 downRight(const engine::Vec2& p) { return {p.x + 1, p.y + 1}; }

    /// Milliseconds since 1970, whatever the name says.
    static int64_t getCurrentTimeMicro();

    static float angel2Radian(float degrees);

    /// Length of the curve from `start`, measured along ten straight pieces.
    static float estimateBezierLength(const engine::Vec2& start, const engine::BezierConfig& curve);

    /// Keeps every touch from the running scene for so many seconds.
    static void LockScreenForSec(float seconds);
    /// The same, above everything, until unLockScreenByTag(). Two locks with one tag need two unlocks.
    static void LockScreenByTag(int tag);
    static void unLockScreenByTag(int tag);
};
