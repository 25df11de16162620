#pragma once

#include "engine/base/RefPtr.h"
#include "engine/scene/Component.h"

namespace engine {

/// Looks at a node without keeping it alive.
class WeakNode {
public:
    WeakNode() = default;
    explicit WeakNode(Node* node);

    /// Null once the node is gone.
    Node* get() const { return component_ ? component_->getOwner() : nullptr; }

private:
    // The node's own. All that look at one node share it.
    RefPtr<Component> component_;
};

}  // namespace engine
