/*
 * Checks the two waiters that follow an action on a node: one keeps a tree waiting, the other
 * starts the tree "done" when the action has ended. Both take an AbandonedAction, which decides
 * whether the action outlives a waiter that is given up. The tests start waiters through the two
 * helpers, step time, and read the state of the tree or the manager's list of waiters.
 */
#include "lumora/scripting/waiters/ActionWaiters.h"

#include "engine/actions/ActionTransform.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using behaviour::Status;
using engine::MoveTo;

class ActionWaitersTest : public ScriptTest {
protected:
    void startWaiting(engine::FiniteTimeAction* action,
                      AbandonedAction abandoned = AbandonedAction::Continues) {
        tree->startWaiting(engine::adopt(new ActionWaiter(tree.get(), node, action, abandoned)), error);
    }
    void startAsync(engine::FiniteTimeAction* action,
                    AbandonedAction abandoned = AbandonedAction::Continues) {
        engine::adopt(new ActionAsyncWaiter(manager.get(), "done", node, action, abandoned))->start(error);
    }

    engine::Node* const node = add("node", engine::Node::create());
    QuorvelErrorInfo error;
};

// The action lasts half a second, so 20 frames are too few and 40 are enough. A null action fails
// at once, without a step.
TEST_F(ActionWaitersTest, TreeWaitsForTheAction) {
    startWaiting(MoveTo::create(0.5f, {10, 0}));
    step(20);
    EXPECT_EQ(tree->getWaitableState(), Status::Running);
    step(20);
    EXPECT_EQ(tree->getWaitableState(), Status::Success);
    startWaiting(nullptr);
    EXPECT_EQ(tree->getWaitableState(), Status::Failure);
}

// A tree has one waiter, so each start abandons the one before. The first action continues, giving
// two with the second; the third start stops the second, leaving the first and the third.
TEST_F(ActionWaitersTest, AbandonedActionContinuesOrStops) {
    startWaiting(MoveTo::create(0.5f, {10, 0}));
    startWaiting(MoveTo::create(0.5f, {20, 0}), AbandonedAction::Stops);
    EXPECT_EQ(node->getNumberOfRunningActions(), 2u);
    startWaiting(MoveTo::create(0.5f, {30, 0}));
    EXPECT_EQ(node->getNumberOfRunningActions(), 2u) << "the first one is not stopped with the second";
    step(40);
    EXPECT_EQ(node->getPosition().x, 30);
    EXPECT_EQ(tree->getWaitableState(), Status::Success);
}

TEST_F(ActionWaitersTest, NobodyWaitsForANodeThatIsGone) {
    startWaiting(MoveTo::create(0.5f, {10, 0}), AbandonedAction::Stops);
    startAsync(MoveTo::create(0.5f, {10, 0}), AbandonedAction::Stops);
    // No step follows: removing the node must itself fail the waiting tree and empty the manager's
    // list.
    node->removeFromParent();
    EXPECT_EQ(tree->getWaitableState(), Status::Failure);
    EXPECT_TRUE(manager->getAsyncWaiters().empty());
}

TEST_F(ActionWaitersTest, CallbackTreeRunsAfterTheAction) {
    saveTree("done", {"setCustomDataVar('b', 'done', 'yes')"});
    startAsync(MoveTo::create(0.5f, {10, 0}));
    // A null action leaves no waiter behind, hence the size of 1 below.
    startAsync(nullptr);
    step(20);
    EXPECT_EQ(manager->getCustomString("done", error), "");
    EXPECT_EQ(manager->getAsyncWaiters().size(), 1u);
    step(20);
    EXPECT_EQ(manager->getCustomString("done", error), "yes");
    EXPECT_TRUE(manager->getAsyncWaiters().empty());
}

}  // namespace
}  // namespace lumora
