#pragma once

#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

namespace lumora {

/// Moves a node through a list of points, taking equal time between each pair. An empty list does nothing.
class BezierEqualPointsAction : public engine::ActionInterval {
public:
    /// Creates the action from points in the coordinates of the node's parent. If `orientToPath` is set, the
    /// node rotates to face its direction of travel.
    static BezierEqualPointsAction* create(float duration, std::vector<engine::Vec2> points,
                                           bool orientToPath);
    bool initWithDuration(float duration, std::vector<engine::Vec2> points, bool orientToPath);
    BezierEqualPointsAction* clone() const override { return create(duration_, points_, orientToPath_); }

    void update(float progress) override;

private:
    void turnAlong(engine::Vec2 way);

    std::vector<engine::Vec2> points_;
    bool orientToPath_ = false;
};

}  // namespace lumora
