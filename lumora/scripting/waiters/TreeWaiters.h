#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "lumora/scripting/OrvBehaviacTreeDelegate.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace lumora {

/// The base of the waiters for other trees. Those get the arguments that the waiting tree had prepared when
/// the waiter was created, and continue if it stops waiting for them.
class TreeWaiter : public WaitableStateBase, private orv::OrvBehaviacTreeDelegate {
public:
    /// `manager` runs the tree in `file`. It may be null and is not retained.
    TreeWaiter(orv::OrvBehaviacTree* father, QuorvelOrvManager* manager, const std::string& file);

protected:
    ~TreeWaiter() override;

    /// Creates an agent for the tree, which is to be run next. If that fails, returns null and ends the
    /// waiting with a failure.
    engine::RefPtr<orv::OrvBehaviacTree> createTree();
    /// Returns false if that tree has ended, or was released because its scene has closed.
    bool hasTree() const { return bool(tree_); }
    /// Is called when that tree has ended, however it did.
    virtual void onTreeEnd() = 0;
    /// No longer waits for that tree.
    void cancel() override;

private:
    void onTreeRunningEnd(orv::OrvBehaviacTree* tree, behaviour::Status status,
                          const std::string& treeName) override;

    engine::WeakPtr<QuorvelOrvManager> manager_;
    std::string file_;
    orv::OrvBehaviacTree::BoolMap bools_;
    orv::OrvBehaviacTree::TextMap texts_;
    engine::WeakPtr<orv::OrvBehaviacTree> tree_;
};

/// Has a tree call another one, like a function. A failure of that one counts as a success too. The waiting
/// fails if that one's scene closes first.
class SubTreeWaiter : public TreeWaiter {
public:
    using TreeWaiter::TreeWaiter;
    void run(QuorvelErrorInfo& error) override;
    void onFatherWaits() override;

protected:
    void onTreeEnd() override { onSuccessEnd(); }
};

/// Runs a tree again and again, until that tree, the loop's body, ends the loop. A long loop of short rounds
/// takes several frames.
class LoopWaiter : public TreeWaiter {
public:
    using TreeWaiter::TreeWaiter;
    void run(QuorvelErrorInfo& /*error*/) override { startRounds(); }
    void onFatherWaits() override;

    /// Returns the number of rounds so far, including the current one.
    int getLoopTimes() const { return loopTimes_; }
    /// Ends the loop. The body continues to its own end.
    void onLoopEnd();

protected:
    void onTreeEnd() override;

private:
    void startRounds();

    int loopTimes_ = 0;
    /// True while startRounds() runs.
    bool isStarting_ = false;
    /// True between two rounds.
    bool isRoundOver_ = true;
};

}  // namespace lumora
