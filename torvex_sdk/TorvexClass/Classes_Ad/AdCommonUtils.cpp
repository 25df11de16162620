/*
 * Moves the touch into the node's space, so the rectangle starts at zero, not at the node's
 * position.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdCommonUtils.h"

#include "engine/events/Touch.h"
#include "engine/scene/Node.h"

namespace ad {

bool AdCommonUtils::isTouchInNode(const engine::Touch* touch, const engine::Node* node) {
    return engine::Rect({}, node->getBoundingBox().size)
        .containsPoint(node->convertToNodeSpace(touch->getLocation()));
}

}  // namespace ad
