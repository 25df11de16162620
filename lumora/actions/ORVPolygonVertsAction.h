#pragma once

#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

namespace lumora {

/// Interpolates the vertices of a PolygonClippingNode. Does nothing on other nodes. A vertex with no
/// counterpart in `end` stays at its start position.
class ORVPolygonVertsAction : public engine::ActionInterval {
public:
    using Polygon = std::vector<engine::Vec2>;

    static ORVPolygonVertsAction* create(float duration, const Polygon& start, const Polygon& end);
    bool initWithDuration(float duration, const Polygon& start, const Polygon& end);
    ORVPolygonVertsAction* clone() const override { return create(duration_, start_, end_); }

    void update(float progress) override;

private:
    Polygon start_;
    Polygon end_;
};

}  // namespace lumora
