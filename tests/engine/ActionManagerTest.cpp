/*
 * Steps the engine frame by frame and checks when actions run, how they are found and stopped and
 * what happens to them when their node leaves the scene. Actions started between frames run in the
 * next step, while those started during a step wait for the one after. The last test compares the
 * manager with a plain list of tags under random changes.
 */
#include <random>
#include <string>
#include <vector>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionManager.h"
#include "engine/actions/ActionTransform.h"
#include "engine/schedule/Scheduler.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

class ActionManagerTest : public EngineTest {
protected:
    // The scene owns the node, so the plain pointer is good for as long as the node stays there or
    // is held elsewhere.
    Node* addNode() {
        Node* node = Node::create();
        scene->addChild(node);
        return node;
    }
};

TEST_F(ActionManagerTest, ActionsStartedInAFrameWaitForTheNext) {
    Node* node = addNode();
    std::string record;
    const auto start = [&](char letter) {
        node->runAction(CallFunc::create([&record, letter] { record += letter; }));
    };
    // Three ways to start an action while a frame runs: from a task for the main thread, from
    // another action and from a timer. The outer action for b is started before the frame, so it
    // runs in the first step.
    director->getScheduler()->performOnMainThread([&] { start('a'); });
    node->runAction(CallFunc::create([&] { start('b'); }));
    node->scheduleOnce([&](float) { start('c'); }, 0, "c");
    step();
    EXPECT_EQ(record, "");
    step();
    EXPECT_EQ(record, "abc");
}

TEST_F(ActionManagerTest, ActionsWaitForTheirNodeAndLoseNoTime) {
    // Held here because the node is outside the scene for part of the test.
    const RefPtr<Node> node = Node::create();
    node->runAction(MoveTo::create(1, {100, 0}));
    // One frame of 5 s would finish the move of 1 s, but the node is not in the scene yet.
    step(1, 5);
    EXPECT_EQ(node->getPositionX(), 0);

    scene->addChild(node.get());
    step(1, 0.25f);
    EXPECT_EQ(node->getPositionX(), 25);
    // Without cleanup the action is kept and merely pauses. The 5 s spent outside do not count, so
    // two frames of 0.25 s in the scene make 50 of 100.
    node->removeFromParentAndCleanup(false);
    step(1, 5);
    scene->addChild(node.get());
    step(1, 0.25f);
    EXPECT_EQ(node->getPositionX(), 50);
}

TEST_F(ActionManagerTest, ActionsAreFoundAndStoppedByTag) {
    Node* node = addNode();
    std::vector<Action*> actions;
    for (const int tag : {1, 2, 1, 3, 1}) {
        // The plain pointers stay usable because a delay of 10 s keeps running until the test
        // stops it.
        actions.push_back(node->runAction(DelayTime::create(10)));
        actions.back()->setTag(tag);
    }
    EXPECT_EQ(node->getActionByTag(1), actions[0]);
    const RefVector<Action> tagged = director->getActionManager()->getActionsByTag(1, node);
    EXPECT_EQ(std::vector<Action*>(tagged.begin(), tagged.end()),
              (std::vector<Action*>{actions[0], actions[2], actions[4]}));
    // Stops just the oldest action with the tag, so the next one found is the third started.
    node->stopActionByTag(1);
    EXPECT_EQ(node->getActionByTag(1), actions[2]);
    node->stopAllActionsByTag(1);
    EXPECT_EQ(node->getActionByTag(1), nullptr);
    EXPECT_EQ(node->getNumberOfRunningActions(), 2u);
    node->stopAction(actions[3]);
    EXPECT_EQ(node->getActionByTag(2), actions[1]);
    EXPECT_EQ(node->getActionByTag(3), nullptr);
}

TEST_F(ActionManagerTest, StoppingAFinishedActionIsHarmless) {
    Node* node = addNode();
    Action* finished = node->runAction(DelayTime::create(0));
    node->runAction(DelayTime::create(10));
    step(2);
    // The action does not exist any more.
    node->stopAction(finished);
    // A null action is accepted and stops nothing.
    node->stopAction(nullptr);
    EXPECT_EQ(1u, node->getNumberOfRunningActions());
}

TEST_F(ActionManagerTest, StoppingActionsLeavesTimersAlone) {
    Node* node = addNode();
    int calls = 0;
    node->schedule([&](float) { calls++; }, "timer");
    node->runAction(DelayTime::create(1));
    node->stopAllActions();
    step(3);
    EXPECT_EQ(calls, 3);
}

TEST_F(ActionManagerTest, AnActionThatRunsAlreadyMovesToItsNewNode) {
    Node* first = addNode();
    Node* second = addNode();
    Action* action = first->runAction(MoveTo::create(1, {100, 0}));
    step(1, 0.5f);
    second->runAction(action);
    EXPECT_EQ(first->getNumberOfRunningActions(), 0u);
    step(2, 0.5f);
    // The first node stays where the action left it after half its time.
    EXPECT_EQ(first->getPositionX(), 50);
    EXPECT_EQ(second->getPositionX(), 100);
}

/// Runs actions that start and stop other actions at random, on nodes that are created and destroyed, and
/// checks them against a simple list of those that should be running.
TEST_F(ActionManagerTest, SurvivesEveryMixtureOfStartsAndStops) {
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(7);
    std::vector<RefPtr<Node>> nodes;
    // Holds the tags of the running actions for the node with the same index, oldest first, as
    // stopping by tag takes the oldest.
    std::vector<std::vector<int>> expected(20);
    for (size_t i = 0; i < expected.size(); i++)
        nodes.emplace_back(addNode());

    const auto change = [&] {
        const size_t which = random() % nodes.size();
        Node* node = nodes[which].get();
        std::vector<int>& tags = expected[which];
        const int tag = static_cast<int>(random() % 5);
        // Half of the outcomes start an action and a quarter stop one by tag, so there is usually
        // something to stop.
        switch (random() % 8) {
            case 0:
                node->stopAllActions();
                tags.clear();
                break;
            case 1:
                // Drops this list's reference to the old node, which the scene still holds until
                // the next line removes it. That line must therefore come second.
                nodes[which] = addNode();
                node->removeFromParent();
                tags.clear();
                break;
            case 2:
            case 3:
                node->stopActionByTag(tag);
                if (const auto found = std::find(tags.begin(), tags.end(), tag); found != tags.end())
                    tags.erase(found);
                break;
            default:
                // Far longer than the test runs, so an action ends only by being stopped and the
                // list stays exact.
                node->runAction(DelayTime::create(1e6f))->setTag(tag);
                tags.push_back(tag);
        }
    };
    for (int round = 0; round < 300; round++) {
        Node* trigger = addNode();
        // Makes ten changes while the manager is running actions. The loop below makes ten more
        // between frames, and these come first.
        trigger->runAction(CallFunc::create([&] {
            for (int i = 0; i < 10; i++)
                change();
        }));
        for (int i = 0; i < 10; i++)
            change();
        step();
        // The trigger has done its work, and removing it keeps the scene from growing with each
        // round.
        trigger->removeFromParent();
        for (size_t i = 0; i < nodes.size(); i++) {
            ASSERT_EQ(nodes[i]->getNumberOfRunningActions(), expected[i].size());
            for (const int tag : expected[i])
                ASSERT_NE(nodes[i]->getActionByTag(tag), nullptr);
        }
    }
}

}  // namespace
}  // namespace engine
