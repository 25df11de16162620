/*
 * Checks the script operations that play, stop and await timelines, in a scene and in one embedded
 * in it. A test starts sequences by call or from a tree, moves time on by steps of a chosen length
 * and reads the progress from the x position of each root. Waiting shows as state 3, a complete
 * sequence as 1, and a stopped, replaced or missing one as 2. Several tests let a tree or a
 * callback act in the middle of a stop or an end, where the order of events matters most.
 */
#include "lumora/scripting/waiters/TimelineWaiters.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using namespace values;

/// A scene and one embedded in it. In each, sequence 0 moves the root by 100 points and sequence 1 by 200
/// points in a second.
class TimelineOperationsTest : public ScriptTest {
protected:
    TimelineOperationsTest() {
        SceneBuilder builder;
        const SceneSequence near = builder.sequence("near", 1);
        const SceneSequence far = builder.sequence("far", 1);
        builder.root("CCNode")
            .animate(near, "position", {{0, position(0, 0)}, {1, position(100, 0)}})
            .animate(far, "position", {{0, position(0, 0)}, {1, position(200, 0)}});
        outer = show(manager.get(), builder);
        // The panel is already there, since member initializers run before this body.
        inner = show(panel, builder);
    }
    /// Adds the scene, and gives the manager its timelines.
    engine::Node* show(QuorvelOrvManager* owner, const SceneBuilder& builder) {
        // The new root hangs directly in the test's scene and not below the owner's root node, so
        // removing it leaves the manager in place.
        engine::Node* const root = read(builder);
        scene->addChild(root);
        owner->setORVAnimationManager(reader->getAnimationManager());
        return root;
    }

    QuorvelOrvManager* const panel = addSubScene("panel");
    engine::Node* outer;
    engine::Node* inner;
};

TEST_F(TimelineOperationsTest, PlaysAndStopsTimelines) {
    // The sequence number is read from the start of the text, past blanks and up to the first
    // other character, so " 1 far" plays sequence 1. After half a second that is 100 of 200 points
    // outside, and 50 of 100 inside.
    call("playTimeLine('b', ' 1 far')");
    call("playSuborvTimeLine('b', 'panel', '0')");
    step(1, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 100);
    EXPECT_EQ(inner->getPositionX(), 50);

    // Stops the outer scene alone: the inner one moves on from 50 to 75 in the next quarter of a
    // second.
    call("stopTimeLine('b')");
    step(1, 0.25f);
    EXPECT_EQ(outer->getPositionX(), 100);
    EXPECT_EQ(inner->getPositionX(), 75);
    call("stopSuborvTimeLine('b', 'panel')");
    step(1, 0.25f);
    EXPECT_EQ(inner->getPositionX(), 75);
    call("playTimeLine('b', 'far')");
    step(1, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 100) << "the text is no number";
    EXPECT_EQ(takeErrors(), "");

    call("playTimeLine('b', '0')");
    call("playSuborvTimeLine('b', 'panel', '0')");
    step(1, 0.5f);
    // Stopping the trees of the outer scene also stops the timelines of both scenes, so each stays
    // at the 50 points it had reached.
    manager->stopAllBehaviacTree();
    step(1, 0.25f);
    EXPECT_EQ(outer->getPositionX(), 50);
    EXPECT_EQ(inner->getPositionX(), 50);
}

TEST_F(TimelineOperationsTest, TreeWaitsUntilTheSequenceEndsOrIsStopped) {
    const auto getState = [&] { return call("getTimeLineState('')"); };
    call("playTimeLineWait('b', '1')");
    EXPECT_EQ(getState(), "3");
    step(2, 0.5f);
    EXPECT_EQ(getState(), "1");

    call("playSuborvTimeLineWait('b', 'panel', '1')");
    call("stopSuborvTimeLine('b', 'panel')");
    EXPECT_EQ(getState(), "2");
    // Starting another sequence in the same scene ends the first one early, which the waiting tree
    // sees as a failure, just like a stop.
    call("playTimeLineWait('b', '1')");
    call("playTimeLine('b', '0')");
    EXPECT_EQ(getState(), "2");
}

TEST_F(TimelineOperationsTest, NobodyWaitsForAMissingSequence) {
    // One text is no number, the other is the number of a sequence that does not exist. Both must
    // fail at once and leave no waiter behind, as no end would ever come to release it.
    for (const std::string sequence : {"nowhere", "7"}) {
        call("playTimeLineWait('b', '" + sequence + "')");
        EXPECT_EQ(call("getTimeLineState('')"), "2");
        EXPECT_NE(log.text().find("has no timeline \"" + sequence + "\""), std::string::npos) << log.text();
        call("playTimeLineWithCallBack('b', '" + sequence + "', 'done')");
        EXPECT_TRUE(manager->getAsyncWaiters().empty());
    }
}

TEST_F(TimelineOperationsTest, NobodyWaitsForASceneThatHasClosed) {
    run({"playSuborvTimeLineWait('b', 'panel', '1')",
         "<selector><action>getSuborvTimeLineState('panel', '1')</action>"
         "<action>setCustomDataVar('b', 'state', 'failed')</action></selector>"});
    step(4);
    EXPECT_EQ(call("getCustomString('state')"), "");
    // Removes the scene while its sequence plays. The wait must then fail, so that the selector
    // moves on to its second action; otherwise the tree would hang.
    inner->removeFromParent();
    step(4);
    EXPECT_EQ(call("getCustomString('state')"), "failed");
}

TEST_F(TimelineOperationsTest, AbandonedSequencePlaysOnAndLeavesOthersAlone) {
    call("playTimeLineWait('b', '1')");
    // The second wait takes the place of the first, whose waiter is destroyed, as the log shows.
    // Its sequence goes on regardless and brings the outer root to 200.
    call("playSuborvTimeLineWait('b', 'panel', '1')");
    EXPECT_NE(log.text().find("[behav] PlayTimelineWaiter::~PlayTimelineWaiter()"), std::string::npos);
    const auto other = engine::adopt(new orv::OrvBehaviacTree(manager.get(), "other"));
    QuorvelErrorInfo error;
    other->startWaiting(engine::adopt(new PlayTimelineWaiter(other.get(), panel, "7")), error);
    // Another tree gives up its own wait on the same panel. That must not disturb sequence 1
    // there, whose wait still ends in success.
    other->stop();
    step(2, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 200);
    EXPECT_EQ(call("getSuborvTimeLineState('panel', '1')"), "1");
}

TEST_F(TimelineOperationsTest, TreeThatHearsOfAStopCannotReplaceTheNewSequence) {
    // Stopping sequence 1 wakes the tree while sequence 0 is being started, and the tree at once
    // asks for 1 again. That request has to fail: an end at 100 points means sequence 0 kept
    // playing, where sequence 1 would have reached 200.
    run({"playTimeLineWait('b', '1')",
         "<selector><action>getTimeLineState('1')</action><action>playTimeLineWait('b', "
         "'1')</action></selector>",
         "<selector><action>getTimeLineState('1')</action>"
         "<action>setCustomDataVar('b', 'state', 'failed')</action></selector>"});
    call("playTimeLine('b', '0')");
    step(2, 0.5f);
    EXPECT_EQ(outer->getPositionX(), 100);
    EXPECT_EQ(call("getCustomString('state')"), "failed") << "it does not wait for ever";
}

TEST_F(TimelineOperationsTest, TreeThatHearsOfAnEndMayPlayAnotherSequenceThanTheChainedOne) {
    SceneBuilder builder;
    const SceneSequence idle = builder.sequence("idle", 1);
    // When "enter" ends, "idle" would follow by itself, but the waiting tree asks for "leave" at
    // that very moment. The tree's choice must win.
    const SceneSequence enter = builder.sequence("enter", 1).then(idle);
    const SceneSequence leave = builder.sequence("leave", 1);
    builder.root("CCNode").animate(leave, "position", {{0, position(0, 0)}, {1, position(300, 0)}});
    const engine::Node* const root = show(manager.get(), builder);
    const auto playAndWait = [](const SceneSequence& sequence) {
        return "playTimeLineWait('b', '" + std::to_string(sequence.id()) + "')";
    };
    run({playAndWait(enter), "getTimeLineState('')", playAndWait(leave), "getTimeLineState('')",
         "setCustomDataVar('b', 'state', 'left')"});
    // Two seconds in all: one for "enter", which moves nothing, and one for "leave", which ends at
    // 300.
    step(4, 0.5f);
    EXPECT_EQ(root->getPositionX(), 300);
    EXPECT_EQ(call("getCustomString('state')"), "left");
}

TEST_F(TimelineOperationsTest, StopOfATimelineMayCloseItsScene) {
    // Held weakly, so the test can see the manager go away. Its root node owns it, so removing the
    // root destroys it.
    const engine::WeakPtr<QuorvelOrvManager> closing(addScene(scene.get()));
    closing->onAssignORVQuorvelOrvManagerQuorvelPath(closing.get(), "panel", panel);
    closing->setORVAnimationManager(manager->getORVAnimationManager());
    step();
    // The stop below calls this back, which destroys the manager while its own stopAllBehaviacTree
    // is still running.
    closing->getORVAnimationManager()->runAnimationsForSequenceIdTweenDuration(
        0, 0, [&](engine::Node*, AnimationCompleteType) { closing->getRootNode()->removeFromParent(); });
    call("playSuborvTimeLine('b', 'panel', '0')");
    closing->stopAllBehaviacTree();
    EXPECT_FALSE(closing);
    step(1, 0.5f);
    // The timeline was started but stopped before any step. Had it played on, the root would now
    // be at 50.
    EXPECT_EQ(inner->getPositionX(), 0) << "the scenes inside it stop as well";
}

TEST_F(TimelineOperationsTest, AnotherTreeRunsAfterACompleteSequence) {
    saveTree("done", {"addCustomDataVar('b', 'done', 1)"});
    call("playTimeLineWithCallBack('b', '0', 'done')");
    call("playSuborvTimeLineWithCallBack('b', 'panel', '0', 'done')");
    step(1, 0.5f);
    // A sequence that is stopped takes its waiter along without running "done". The outer one then
    // completes, so the tree has run once in the end.
    call("stopSuborvTimeLine('b', 'panel')");
    EXPECT_EQ(manager->getAsyncWaiters().size(), 1u);
    step(2, 0.5f);
    EXPECT_EQ(call("getCustomFloat('done')"), "1");
    EXPECT_TRUE(manager->getAsyncWaiters().empty());
}

TEST_F(TimelineOperationsTest, MissingSceneIsReported) {
    for (const char* const each :
         {"playSuborvTimeLine('b', 'cellar', '0')", "stopSuborvTimeLine('b', 'cellar')",
          "playSuborvTimeLineWait('b', 'cellar', '0')",
          "playSuborvTimeLineWithCallBack('b', 'cellar', '0', 'done')"}) {
        call(each);
        EXPECT_EQ(takeErrors(), "b 2 找不到这个路径[cellar]对应的orv文件\n") << each;
    }
    // Asking for the state of a missing scene is answered with a failure, so a tree that polls it
    // does not wait for ever.
    EXPECT_EQ(call("getSuborvTimeLineState('cellar', '0')"), "2");
    EXPECT_TRUE(manager->getAsyncWaiters().empty());
}

TEST_F(TimelineOperationsTest, TreeThatStopsWhatItWaitsForGoesOnOnce) {
    // As an argument, the state is merely stored, so the tree goes on while its wait is still
    // open. It then stops the very sequence it waits for. Being woken by that must not run the
    // remaining steps a second time: "times" has to be 2, one for each of the two additions.
    run({"playTimeLineWait('b', '1')", "<wait frames='1'/>",
         "storageTemporaryVariables('x', getTimeLineState(''))", "stopTimeLine('b')",
         "addCustomDataVar('b', 'times', 1)", "<wait frames='2'/>", "addCustomDataVar('b', 'times', 1)"});
    step(10);
    EXPECT_EQ(call("getCustomFloat('times')"), "2");
}

}  // namespace
}  // namespace lumora
