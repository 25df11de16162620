#pragma once

#include <string>

namespace engine {

/// What a node knows of the run-time texture merge: the merge area that its pictures come from.
class OrvBatchProtocol {
public:
    virtual ~OrvBatchProtocol() = default;

    /// An empty id means that of the nearest ancestor that has one.
    void setMergeID(const std::string& areaId) { mergeID = areaId; }

    /// Set on the root of every loaded scene: a merge result that is handed down a tree stops there.
    bool isMergeRoot = false;
    std::string mergeID;
};

}  // namespace engine
