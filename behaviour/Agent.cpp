/*
 * Connects an agent to the trees that the workspace shares and to its own progress in the current
 * one. Choosing or resetting a tree builds a fresh TreeRun, and each execution goes through that
 * run.
 */
#include "behaviour/Agent.h"

#include "behaviour/Workspace.h"
#include "engine/base/RefPtr.h"

namespace behaviour {

Agent::~Agent() = default;

bool Agent::btload(const std::string& path, bool forced) {
    return Workspace::getInstance()->loadTree(path, operations_, forced) != nullptr;
}

bool Agent::btsetcurrent(const std::string& path) {
    tree_ = Workspace::getInstance()->loadTree(path, operations_, false);
    btresetcurrent();
    return tree_ != nullptr;
}

Status Agent::btexec() {
    if (isExecuting_)
        return Status::Running;
    if (!run_)
        return Status::Invalid;
    // An operation may reset or release the agent.
    const engine::RefPtr<Agent> self(this);
    // This copy keeps the run alive when an operation resets the agent and so replaces run_.
    const std::shared_ptr<TreeRun> run = run_;
    isExecuting_ = true;
    const Status status = run->execute(*this);
    isExecuting_ = false;
    return status;
}

void Agent::btresetcurrent() {
    // A run in the middle of an execution learns only from this that it must end.
    if (run_)
        run_->stop();
    run_ = tree_ ? std::make_shared<TreeRun>(tree_) : nullptr;
}

}  // namespace behaviour
