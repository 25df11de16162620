#pragma once

#include "behaviour/Status.h"
#include "engine/base/RefCounted.h"
#include "engine/base/WeakPtr.h"
#include "lumora/scripting/OrvBehaviacTree.h"
#include "lumora/scripting/QuorvelErrorInfo.h"

namespace lumora {

/// Work that a tree has started and waits for. The tree polls its state; see OrvBehaviacTree.
///
/// A subclass starts the work in run() and calls onSuccessEnd() or onFailureEnd() when it ends. Pass a new
/// waiter to OrvBehaviacTree::startWaiting().
class WaitableStateBase : public engine::RefCounted {
public:
    /// `father` is the agent that waits.
    explicit WaitableStateBase(orv::OrvBehaviacTree* father) : father_(father) {}

    /// Starts the work.
    virtual void run(QuorvelErrorInfo& error) = 0;
    /// Is called after each execution of the tree that does not end it.
    virtual void onFatherWaits() {}
    /// Cancels the work if it is still in progress. The agent calls it once, when it starts other work or
    /// ends. Nothing that the waiter does later reaches the agent.
    void abandon();

    /// Returns Running until the work has ended.
    behaviour::Status getRunningState() const { return state_; }

protected:
    ~WaitableStateBase() override;

    /// Stops the work, which is still in progress. Is called at most once.
    virtual void cancel() {}

    /// End the waiting; the first call decides how. If the tree has polled the waiter, it is executed at
    /// once, which may release the waiter: call these last.
    void onSuccessEnd() { end(behaviour::Status::Success); }
    void onFailureEnd() { end(behaviour::Status::Failure); }

    /// Returns the agent that waits, or null once it no longer does.
    orv::OrvBehaviacTree* getFatherTree() const { return father_.get(); }
    void setRunningState(behaviour::Status state) { state_ = state; }

private:
    void end(behaviour::Status state);

    engine::WeakPtr<orv::OrvBehaviacTree> father_;
    behaviour::Status state_ = behaviour::Status::Running;
};

}  // namespace lumora
