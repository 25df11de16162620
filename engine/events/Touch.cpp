#include "engine/events/Touch.h"

#include <cmath>

#include "engine/scene/Node.h"

namespace engine {

bool Touch::isInside(const Node& node) const {
    const Mat4 toWorld = node.getNodeToWorldTransform();
    // A flattened node has no inverse transform, and would seem to be in the corner of the screen.
    if (!std::isnormal(toWorld.m[0] * toWorld.m[5] - toWorld.m[1] * toWorld.m[4]))
        return false;
    return Rect({}, node.getContentSize()).containsPoint(toWorld.inverted().transformPoint(location_));
}

void Touch::setLocation(Vec2 location) {
    if (!placed_)
        start_ = location_ = location;
    placed_ = true;
    previous_ = location_;
    location_ = location;
}

}  // namespace engine
