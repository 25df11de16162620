/*
 * Finds the node's component by name or adds it once, then holds that component instead of the
 * node itself.
 */
#include "engine/scene/WeakNode.h"

#include "engine/scene/Node.h"

namespace engine {

WeakNode::WeakNode(Node* node) {
    constexpr const char* name = "WeakNode";
    if (!node)
        return;
    component_ = node->getComponent(name);
    if (!component_) {
        component_ = adopt(new Component());
        component_->setName(name);
        node->addComponent(component_.get());
    }
}

}  // namespace engine
