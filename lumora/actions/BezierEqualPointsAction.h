#pragma once

#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

namespace lumora {

/// Leads a node through points that lie equally far apart in time. Without points it stays where it is.
class BezierEqualPointsAction : public engine::ActionInterval {
public:
    /// The points are in the coordinates of the node's parent. With `orientToPath` the node turns to where it
    /// goes.
    static BezierEqualPointsAction* create(float duration, std::vector<engine::Vec2> points,
                                           bool orientToPath);
    bool initWithDuration(float duration, std::vector<engine::Vec2> points, bool orientToPath);
    BezierEqualPointsAction* clone() const override { return create(duration_, points_, orientToPath_); }

    void update(float progress) override;

private:
    void turnTowards(engine::Vec2 point);

    std::vector<engine::Vec2> points_;
    bool orientToPath_ = false;
};

}  // namespace lumora
