#pragma once

#include <memory>
#include <string>

#include "behaviour/OperationTable.h"
#include "behaviour/Status.h"
#include "behaviour/TreeRun.h"
#include "engine/base/RefCounted.h"

namespace behaviour {

/// Executes a behaviour tree. The tree calls the operations of the agent's class.
class Agent : public engine::RefCounted {
public:
    /// `operations` must outlive the agent and the workspace's trees.
    explicit Agent(const OperationTable& operations) : operations_(operations) {}

    /// Loads the tree in the file `path` + ".xml" into the workspace, again if it is already there and
    /// `forced` is set. Returns false if that fails.
    bool btload(const std::string& path, bool forced = false);
    /// Makes that tree the agent's current one, to be executed from its start. Returns false, and leaves the
    /// agent without a tree, if it cannot be loaded.
    bool btsetcurrent(const std::string& path);

    /// Executes the current tree once and returns how that ended. Returns Invalid if there is none.
    /// Operations may execute other agents, but an agent that is executing returns Running at once.
    Status btexec();
    bool isExecuting() const { return isExecuting_; }

    /// Starts the current tree over with the next execution. One in progress ends after the operation that it
    /// is in, and returns Invalid.
    void btresetcurrent();

protected:
    ~Agent() override;

private:
    const OperationTable& operations_;
    std::shared_ptr<const Tree> tree_;
    std::shared_ptr<TreeRun> run_;
    bool isExecuting_ = false;
};

}  // namespace behaviour
