#pragma once

#include <cstdint>
#include <vector>

#include "engine/actions/ActionTransform.h"
#include "engine/math/Geometry.h"

/// Small helpers used throughout the game. Main thread only.
class OrvUtil {
public:
    /// Returns a random integer from `a` to `b` inclusive, using rand(). Requires a <= b.
    static int randomInt(int a, int b);
    /// Returns a random element, using rand(). Requires that there is one.
    template <typename Values>
    static const typename Values::value_type& pick(const Values& values) {
        return values[randomInt(0, static_cast<int>(values.size()) - 1)];
    }
    /// Works like pick(), and removes the element. The others keep their order.
    template <typename T>
    static T takeRandom(std::vector<T>& values) {
        const auto chosen = values.begin() + (&pick(values) - values.data());
        T value = *chosen;
        values.erase(chosen);
        return value;
    }

    // These return the neighbours of a board cell. A cell is (column, row), with rows counted downwards. The
    // result may lie outside the board.
    static engine::Vec2 up(const engine::Vec2& p) { return {p.x, p.y - 1}; }
    static engine::Vec2 down(const engine::Vec2& p) { return {p.x, p.y + 1}; }
    static engine::Vec2 left(const engine::Vec2& p) { return {p.x - 1, p.y}; }
    static engine::Vec2 right(const engine::Vec2& p) { return {p.x + 1, p.y}; }
    static engine::Vec2 upLeft(const engine::Vec2& p) { return {p.x - 1, p.y - 1}; }
    static engine::Vec2 upRight(const engine::Vec2& p) { return {p.x + 1, p.y - 1}; }
    static engine::Vec2 downLeft(const engine::Vec2& p) { return {p.x - 1, p.y + 1}; }
    static engine::Vec2 downRight(const engine::Vec2& p) { return {p.x + 1, p.y + 1}; }

    /// Returns the time since 1970 in milliseconds, despite the name.
    static int64_t getCurrentTimeMicro();

    static float angel2Radian(float degrees);

    /// Returns the length of the curve that begins at `start`, approximated by ten line segments.
    static float estimateBezierLength(const engine::Vec2& start, const engine::BezierConfig& curve);

    /// Adds a layer at z order 0 to the running scene that blocks touches for `seconds`.
    static void LockScreenForSec(float seconds);
    /// Blocks touches with a layer above everything else, until unLockScreenByTag() is called. Two locks with
    /// the same tag need two unlocks.
    static void LockScreenByTag(int tag);
    static void unLockScreenByTag(int tag);
};
