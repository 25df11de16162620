#pragma once

#include <map>
#include <string>

#include "engine/base/WeakPtr.h"

class OrvBakeNode;

/// The nodes that a baked node updates together with itself and draws just before its slots. There is at most
/// one for each slot. None of them is retained, and one that is attached to another host is no longer here.
class BakeAttachments {
public:
    /// Attaches `node` to `host`, which owns this object. Does nothing if the slot has a node already.
    void add(const std::string& slotName, OrvBakeNode* node, OrvBakeNode* host);
    /// These detach nodes, which then update and draw themselves again.
    void remove(const std::string& slotName);
    void removeAll();

    /// Advances the attached nodes in the order of their slots' names. If nodes are attached or detached,
    /// before the call or by a listener during it, the remaining nodes wait for the next call.
    void update(float dt, bool byTimeline);

    /// Returns the node that is attached to the slot, or null.
    OrvBakeNode* find(const std::string& slotName) const;
    /// Returns true if `node` is attached here, or to one of the attached nodes.
    bool contains(const OrvBakeNode* node) const;

private:
    /// Returns the node of an entry, or null if it is gone or has another host.
    OrvBakeNode* stillHere(const engine::WeakPtr<OrvBakeNode>& attached) const;

    std::map<std::string, engine::WeakPtr<OrvBakeNode>> nodes_;  ///< by slot name
    int changes_ = 0;                                            ///< how often nodes_ has changed
    int knownChanges_ = 0;  ///< the value of changes_ at the end of the last update()
};
