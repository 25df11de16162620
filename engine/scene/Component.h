#pragma once

#include <string>

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// Something attached to a node that wants to know when the node enters and leaves the running scene.
class Component : public RefCounted {
public:
    virtual bool init() { return true; }

    /// Called while the owner enters or leaves, before its children do.
    virtual void onEnter() {}
    virtual void onExit() {}

    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }

    /// The node that carries this component, or null. Not retained.
    Node* getOwner() const { return owner_; }

private:
    friend class Node;

    std::string name_;
    Node* owner_ = nullptr;
};

}  // namespace engine
