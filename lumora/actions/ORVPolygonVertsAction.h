#pragma once

#include <vector>

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

namespace lumora {

/// Moves the corners of a PolygonClippingNode; other nodes stay unchanged. A corner without end stays where
/// it starts.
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
