#pragma once

#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/Value.h"

namespace engine {
class Node;
}

/// The interfaces that bind a scene file to the game's own objects. A class implements only those that it
/// needs; the reader detects them with dynamic_cast.
namespace lumora {

class NodeLoader;

/// The types of the handlers that scene files bind. Each is a member function of the target object.
using MenuItemSelector = void (engine::RefCounted::*)(engine::RefCounted* sender);
using CallFuncSelector = void (engine::RefCounted::*)(engine::Node* node);
using ControlSelector = void (engine::RefCounted::*)(engine::RefCounted* sender, int controlEvent);
using WidgetSelector = void (engine::RefCounted::*)(engine::RefCounted* sender, int eventKind);
using EditBoxSelector = void (engine::RefCounted::*)(engine::RefCounted* sender);

/// Receives the nodes and custom properties that a scene file names.
class ORVMemberVariableAssigner {
public:
    virtual ~ORVMemberVariableAssigner() = default;

    /// Offers `node` as the member `memberName` of `target`. Returns true if the member was assigned.
    virtual bool onAssignORVMemberVariable(engine::RefCounted* target, const char* memberName,
                                           engine::Node* node) = 0;
    /// Is called after every onAssignORVMemberVariable(), regardless of its result.
    virtual void onAssignORVMemberVariableWithClass(engine::RefCounted* /*target*/,
                                                    const char* /*memberName*/, engine::Node* /*node*/,
                                                    std::string /*nodeType*/) {}
    /// Offers a custom property of `target`. Returns true if the property was accepted.
    virtual bool onAssignORVCustomProperty(engine::RefCounted* /*target*/, const char* /*name*/,
                                           const engine::Value& /*value*/) {
        return false;
    }
};

/// Looks up handlers by the names used in scene files. Each method returns null for an unknown name.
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

/// Is notified of each node once the node and its children have been loaded.
class NodeLoaderListener {
public:
    virtual ~NodeLoaderListener() = default;
    virtual void onNodeLoaded(engine::Node* node, NodeLoader* loader) = 0;
};

/// Is notified when a sequence of an ORVAnimationManager completes or is stopped. `tag` is the value passed
/// to runAnimationsWithTag(): the latest one, or the one before it for a sequence interrupted by a new run.
class ORVAnimationManagerDelegate {
public:
    virtual ~ORVAnimationManagerDelegate() = default;

    /// Is called when a sequence has played to its end.
    virtual void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) = 0;
    /// Is called just before completedAnimationSequenceNamed() if a chained sequence plays next.
    virtual void completedAnimationAndPlayNextSequenceNamed(const char* /*name*/, int /*sequenceId*/,
                                                            int /*tag*/) {}
    /// Is called when a sequence is stopped or replaced before its end.
    virtual void stopAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {}
    /// Is called on the listener of a run if the animation manager is destroyed before the run ends.
    virtual void animManagerReleased() {}
};

}  // namespace lumora
