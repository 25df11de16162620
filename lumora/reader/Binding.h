#pragma once

#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/Value.h"

namespace engine {
class Node;
}

/// The interfaces through which a scene file reaches the game's own objects. A class implements those that it
/// wants; an object is asked only when it does (by a checked cast).
namespace lumora {

class NodeLoader;

/// Handlers as scene files bind them: member functions of the target object's own class.
using MenuItemSelector = void (engine::RefCounted::*)(engine::RefCounted* sender);
using CallFuncSelector = void (engine::RefCounted::*)(engine::Node* node);
using ControlSelector = void (engine::RefCounted::*)(engine::RefCounted* sender, int controlEvent);
using WidgetSelector = void (engine::RefCounted::*)(engine::RefCounted* sender, int eventKind);
using EditBoxSelector = void (engine::RefCounted::*)(engine::RefCounted* sender);

/// Receives the nodes and custom properties that a scene file names.
class ORVMemberVariableAssigner {
public:
    virtual ~ORVMemberVariableAssigner() = default;

    /// True when the target took the node.
    virtual bool onAssignORVMemberVariable(engine::RefCounted* target, const char* memberName,
                                           engine::Node* node) = 0;
    /// Follows each call above, whatever that answered.
    virtual void onAssignORVMemberVariableWithClass(engine::RefCounted* /*target*/,
                                                    const char* /*memberName*/, engine::Node* /*node*/,
                                                    std::string /*nodeType*/) {}
    /// True when the target took the property.
    virtual bool onAssignORVCustomProperty(engine::RefCounted* /*target*/, const char* /*name*/,
                                           const engine::Value& /*value*/) {
        return false;
    }
};

/// Finds handlers by the names that a scene file gives them; null for an unknown name.
class ORVSelectorResolver {
public:
    virtual ~ORVSelectorResolver() = default;

    virtual MenuItemSelector onResolveORVCCMenuItemSelector(engine::RefCounted* target, const char* name) = 0;
    virtual CallFuncSelector onResolveORVCCCallFuncSelector(engine::RefCounted* /*target*/,
                                                            const char* /*name*/) {
        return nullptr;
    }
    virtual ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target, const char* name) = 0;
    virtual WidgetSelector onResolveORVUISliderSelector(engine::RefCounted* /*target*/,
                                                        const char* /*name*/) {
        return nullptr;
    }
    virtual EditBoxSelector onResolveORVUIEditBoxSelector(engine::RefCounted* /*target*/,
                                                          const char* /*name*/) {
        return nullptr;
    }
    virtual WidgetSelector onResolveORVUICheckBoxSelector(engine::RefCounted* /*target*/,
                                                          const char* /*name*/) {
        return nullptr;
    }
};

/// Hears of every node once its children are there.
class NodeLoaderListener {
public:
    virtual ~NodeLoaderListener() = default;
    virtual void onNodeLoaded(engine::Node* node, NodeLoader* loader) = 0;
};

/// Hears how the sequences of a timeline player end. `tag` is the one last given to runAnimationsWithTag().
class ORVAnimationManagerDelegate {
public:
    virtual ~ORVAnimationManagerDelegate() = default;

    virtual void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) = 0;
    /// Comes before the call above when another sequence is chained.
    virtual void completedAnimationAndPlayNextSequenceNamed(const char* /*name*/, int /*sequenceId*/,
                                                            int /*tag*/) {}
    virtual void stopAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {}
    /// The player that this object listens to is being destroyed.
    virtual void animManagerReleased() {}
};

}  // namespace lumora
