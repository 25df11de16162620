#include "lumora/actions/ORVPolygonVertsAction.h"

#include <algorithm>

#include "engine/base/RefPtr.h"
#include "engine_ext/clipping/PolygonClippingNode.h"

namespace lumora {

ORVPolygonVertsAction* ORVPolygonVertsAction::create(float duration, const Polygon& start,
                                                     const Polygon& end) {
    return engine::createWith<ORVPolygonVertsAction>(&ORVPolygonVertsAction::initWithDuration, duration,
                                                     start, end);
}

bool ORVPolygonVertsAction::initWithDuration(float duration, const Polygon& start, const Polygon& end) {
    start_ = start;
    end_ = end;
    return ActionInterval::initWithDuration(duration);
}

void ORVPolygonVertsAction::update(float progress) {
    PolygonClippingNode* const node = dynamic_cast<PolygonClippingNode*>(target_);
    if (!node)
        return;
    Polygon corners = start_;
    for (size_t i = 0; i < std::min(start_.size(), end_.size()); ++i)
        corners[i] = start_[i].lerp(end_[i], progress);
    node->setPolygonVerts(corners, false, false);
}

}  // namespace lumora
