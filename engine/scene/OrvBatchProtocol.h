#pragma once

#include <string>

namespace engine {

class Node;

/// A node's state for run-time texture merging: the merge area that its images come from.
class OrvBatchProtocol {
public:
    virtual ~OrvBatchProtocol() = default;

    /// Sets the merge area. A node with an empty id uses that of its nearest ancestor that has one.
    void setMergeID(const std::string& areaId) { mergeID = areaId; }
    /// Returns the id that applies to the node: its own, or that of the nearest ancestor that has one. It is
    /// empty if there is none.
    static const std::string& getMergeID(const Node* node);

    /// True for the root of every loaded scene. A merge result that is propagated down a tree stops
    /// at such a node.
    bool isMergeRoot = false;
    std::string mergeID;
};

}  // namespace engine
