/*
 * Walks the tree from its root on each execution and keeps in progress_ what has to last until the
 * next one. When a node returns Running, its parents note where they stand and pass that up, so
 * the next walk finds its way back to it. Waits compare against the workspace's clock and frame
 * counter, which must advance between executions. After stop() no further node is executed, and
 * execute() returns Invalid whatever the nodes made of it.
 */
#include "behaviour/TreeRun.h"

#include "behaviour/Workspace.h"

namespace behaviour {
namespace {

Status callAction(const Call& call, Agent& agent) {
    const engine::Value result = call.run(agent);
    // An action without an Integer result counts as done once it has been called. Of the Integers
    // only 1 and 3 keep their meaning; others, such as 0, become Failure.
    if (call.operation->result != Operation::Type::Integer)
        return Status::Success;
    const int status = result.asInt();
    return status == static_cast<int>(Status::Success) || status == static_cast<int>(Status::Running)
               ? static_cast<Status>(status)
               : Status::Failure;
}

}  // namespace

// The size comes from the member, since the parameter has been moved from. This needs tree_ to be
// declared before progress_.
TreeRun::TreeRun(std::shared_ptr<const Tree> tree) : tree_(std::move(tree)), progress_(tree_->nodes.size()) {}

Status TreeRun::execute(Agent& agent) {
    const Status status = executeNode(agent, 0);
    // The last operation may have stopped the run, with no node after it to notice.
    return isStopped_ ? Status::Invalid : status;
}

Status TreeRun::executeNode(Agent& agent, uint32_t index) {
    if (isStopped_)
        return Status::Invalid;
    const TreeNode& node = tree_->nodes[index];
    switch (node.kind) {
        case TreeNode::Kind::Sequence:
            // A sequence goes on while its children succeed, a selector while they fail.
            return executeInOrder(agent, index, Status::Success);
        case TreeNode::Kind::Selector:
            return executeInOrder(agent, index, Status::Failure);
        case TreeNode::Kind::Parallel:
            return executeTogether(agent, index);
        case TreeNode::Kind::Loop:
            return repeat(agent, index);
        case TreeNode::Kind::Action:
            return callAction(node.call, agent);
        case TreeNode::Kind::Condition:
            return node.call.run(agent).asBool() ? Status::Success : Status::Failure;
        case TreeNode::Kind::WaitSeconds:
            return wait(index, Workspace::getInstance()->getTimeSinceStartup());
        case TreeNode::Kind::WaitFrames:
            return wait(index, Workspace::getInstance()->getFrameSinceStartup());
    }
    return Status::Invalid;
}

Status TreeRun::executeInOrder(Agent& agent, uint32_t index, Status expected) {
    Progress& progress = progress_[index];
    // 0 can stand for "none", because index 0 is the root and so nobody's child.
    const uint32_t first = progress.child != 0 ? progress.child : index + 1;
    // Cleared in advance, so that any outcome but Running makes the next execution begin with the
    // first child.
    progress.child = 0;
    // A node's end is the index of its next sibling: with children at 1 and 3, the first one's end
    // is 3, which skips its descendant at 2.
    for (uint32_t child = first; child < tree_->nodes[index].end; child = tree_->nodes[child].end) {
        const Status status = executeNode(agent, child);
        if (status == Status::Running)
            progress.child = child;
        if (status != expected)
            return status;
    }
    // Without children a sequence succeeds and a selector fails.
    return expected;
}

Status TreeRun::executeTogether(Agent& agent, uint32_t index) {
    bool isRunning = false;
    bool hasFailed = false;
    const uint32_t end = tree_->nodes[index].end;
    for (uint32_t child = index + 1; child < end; child = tree_->nodes[child].end) {
        Status& outcome = progress_[child].outcome;
        // A child that has ended keeps its outcome and is not executed again while others run. If
        // one fails at once and another waits, the Parallel returns Running until the wait is
        // over, then Failure.
        if (outcome == Status::Running)
            outcome = executeNode(agent, child);
        isRunning = isRunning || outcome == Status::Running;
        hasFailed = hasFailed || outcome == Status::Failure;
    }
    if (isRunning)
        return Status::Running;
    // Makes all children start afresh when the Parallel is executed again.
    for (uint32_t child = index + 1; child < end; child = tree_->nodes[child].end)
        progress_[child].outcome = Status::Running;
    return hasFailed ? Status::Failure : Status::Success;
}

Status TreeRun::repeat(Agent& agent, uint32_t index) {
    uint32_t& rounds = progress_[index].rounds;
    const Status status = executeInOrder(agent, index, Status::Success);
    if (status == Status::Running)
        return status;
    const double times = tree_->nodes[index].amount;
    // With times 3, the first two successful rounds return Running and the third returns Success.
    // A round that fails ends the loop at once.
    ++rounds;
    // Each round has an execution of its own, so that no loop can block the game.
    if (status == Status::Success && (times == 0 || rounds < times))
        return Status::Running;
    rounds = 0;
    return status;
}

Status TreeRun::wait(uint32_t index, double now) {
    Progress& progress = progress_[index];
    // The end is fixed when the wait begins. Waiting 3 frames from frame 10 returns Running up to
    // frame 12 and Success at 13, after which the next execution begins a new wait.
    if (!progress.isWaiting)
        progress.end = now + tree_->nodes[index].amount;
    progress.isWaiting = now < progress.end;
    return progress.isWaiting ? Status::Running : Status::Success;
}

}  // namespace behaviour
