#pragma once

#include <string>

#include "behaviour/Status.h"

namespace orv {

class OrvBehaviacTree;

/// Is notified when a tree ends.
class OrvBehaviacTreeDelegate {
public:
    virtual ~OrvBehaviacTreeDelegate() = default;
    virtual void onTreeRunningEnd(OrvBehaviacTree* tree, behaviour::Status status,
                                  const std::string& treeName) = 0;
};

}  // namespace orv

/// Follows what the trees of a scene do, for development.
class OrvBehaviacTreeTraceDelegate {
public:
    virtual ~OrvBehaviacTreeTraceDelegate() = default;
    virtual void onTreeStart(const std::string& /*treeName*/) {}
    virtual void onTreeEnd(const std::string& /*treeName*/, behaviour::Status /*status*/) {}
    virtual void onStepStart(const std::string& /*treeName*/, const std::string& /*blockId*/) {}
    /// `error` is a JSON object with the members "blockId", "errorDes", "errorType" and "treeName".
    virtual void onError(const std::string& /*error*/) {}
};
