#pragma once

#include <string>

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// An object attached to a node that is notified when the node enters or leaves the running scene.
class Component : public RefCounted {
public:
    virtual bool init() { return true; }

    /// Called when the owner enters or leaves the scene, before the owner's children do. Also called when the
    /// component is added to or removed from a running node.
    virtual void onEnter() {}
    virtual void onExit() {}

    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }

    /// Returns the node that this component is attached to, or null. The component does not retain it.
    Node* getOwner() const { return owner_; }

private:
    friend class Node;

    std::string name_;
    Node* owner_ = nullptr;
};

}  // namespace engine
