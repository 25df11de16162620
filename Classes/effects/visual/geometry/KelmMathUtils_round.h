#pragma once

#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

class KelmMathUtils_Line;

/// How a line meets a circle.
struct KelmMathUtils_Round_LineInfo {
    enum class Kind { Apart = 1, Tangent, TwoPoints };

    /// The distance from the centre to the line.
    double distance = 0;
    Kind kind = Kind::Apart;
    /// The common points. Of two, the one that lies farther in the line's direction comes first.
    std::vector<engine::Vec2> points;
};

/// A circle.
class KelmMathUtils_round : public engine::RefCounted {
public:
    static KelmMathUtils_round* create(double radius, const engine::Vec2& center);
    bool init(double radius, const engine::Vec2& center);

    void getLineInfo(KelmMathUtils_Round_LineInfo& info, const KelmMathUtils_Line* line) const;

    /// Returns the point nearest to `a` where the line through `a` and `b` meets the circle. Returns
    /// KelmMathUtils_Line::noPoint if there is none that is nearer to `a` than `b` is.
    static engine::Vec2 getIntersection(double radius, const engine::Vec2& center, const engine::Vec2& a,
                                        const engine::Vec2& b);

private:
    double radius_ = 0;
    engine::Vec2 center_;
};
