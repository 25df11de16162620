/*
 * Runs the script operations that rotate, scale and move nodes, in the scene itself and in the
 * embedded scene "panel". The operations take names of temporary variables rather than numbers, so
 * times, angles and coordinates have to be stored before a call. They come in forms that do not
 * wait, that keep the tree waiting, and that start another tree at the end. Animation files are
 * written by the tests, and the operations map their path onto the start and end points given in
 * the call.
 */
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::Vec2;

/// Animates a star in the scene and one in an embedded scene, for half a second each time.
class AnimationOperationsTest : public ScriptTest {
protected:
    // These names stand in the calls wherever a number is wanted. The tree "done" adds 1 each time
    // it runs, so countDone() tells how many animations have reported their end.
    AnimationOperationsTest() {
        for (const auto& [name, number] : {std::pair{"half", 0.5f}, {"ten", 10.0f}, {"two", 2.0f}})
            tree->storageTemporaryVariables(name, number);
        saveTree("done", {"addCustomDataVar('b', 'done', 1)"});
    }
    /// Saves an animation file that moves a node to the right and back to the height where it began.
    void saveHop(const std::string& name = "hop", float seconds = 0.5f) {
        // The node rests until 0.1 seconds and then follows the curve through the control point
        // (5, 5) to (10, 0). The tests ask for other distances than these 10 units, so they also
        // show that the path is fitted to the given points.
        SceneBuilder builder;
        const SceneSequence hop = builder.sequence("hop", seconds);
        builder.root("CCNode").animate(hop, "position",
                                       {{0, position(0, 0)},
                                        {0.1f, position(0, 0), EasingType::Linear, {{0, 0}, {5, 5}, {10, 0}}},
                                        {seconds, position(10, 0)}});
        save(name + ".orvanim", builder);
    }
    std::string countDone() { return call("getCustomFloat('done')"); }

    QuorvelOrvManager* const panel = addSubScene("panel");
    Node* const star = add("star", Node::create());
    Node* const inner = addTo(panel, "star", Node::create());
};

TEST_F(AnimationOperationsTest, RotatesAndScalesWithoutWaiting) {
    call("playRotationAnim('b', 'star', 'half', 'ten', 'EaseIn')");
    call("playScaleAnim('b', 'star', 'half', 'two', '')");
    call("playSuborvRotationAnim('b', 'panel', 'star', 'half', 'two', '')");
    call("playSuborvScaleAnim('b', 'panel', 'star', 'half', 'ten', '')");
    // Half of the time has passed: the eased rotation is at 10 * 0.5 * 0.5 = 2.5, while the scale
    // without an ease is midway between 1 and 2.
    step(1, 0.25f);
    EXPECT_EQ(star->getRotation(), 2.5f) << "the ease is quadratic";
    EXPECT_EQ(star->getScale(), 1.5f);
    step(1, 0.25f);
    EXPECT_EQ(star->getRotation(), 10);
    EXPECT_EQ(inner->getRotation(), 2);
    EXPECT_EQ(inner->getScale(), 10);
    EXPECT_EQ(takeErrors(), "");
}

TEST_F(AnimationOperationsTest, TreeWaitsForRotationAndScale) {
    const std::string setTimes = "storageTemporaryVariables('half', 0.5)";
    // Each Wait operation is followed by its state query, which holds the tree until that
    // animation has ended. The four animations therefore run one after the other, half a second
    // each, and 'end' is set after 2 seconds.
    run({setTimes, "playRotationAnimWait('b', 'star', 'half', 'half', '')", "getRotationAnimState('star')",
         "playSuborvRotationAnimWait('b', 'panel', 'star', 'half', 'half', '')",
         "getSuborvRotationAnimState('panel', 'star')", "playScaleAnimWait('b', 'star', 'half', 'half', '')",
         "getScaleAnimState('star')", "playSuborvScaleAnimWait('b', 'panel', 'star', 'half', 'half', '')",
         "getSuborvScaleAnimState('panel', 'star')", "setCustomDataVar('b', 'end', 'reached')"});
    const auto getState = [&] {
        return std::vector{star->getRotation(), inner->getRotation(), star->getScale(), inner->getScale()};
    };
    // After the first half second just the star has turned. An animation started too early would
    // already show in one of the other three values.
    step(1, 0.5f);
    EXPECT_EQ(getState(), (std::vector{0.5f, 0.0f, 1.0f, 1.0f}));
    step(1, 0.5f);
    EXPECT_EQ(getState(), (std::vector{0.5f, 0.5f, 1.0f, 1.0f}));
    step(2, 0.5f);
    EXPECT_EQ(getState(), (std::vector{0.5f, 0.5f, 0.5f, 0.5f}));
    EXPECT_EQ(call("getCustomString('end')"), "reached");
}

TEST_F(AnimationOperationsTest, AnotherTreeRunsAfterwards) {
    call("playRotationAnimWithCallBack('b', 'star', 'half', 'ten', '', 'done')");
    call("playScaleAnimWithCallBack('b', 'star', 'half', 'two', '', 'done')");
    call("playSuborvRotationAnimWithCallBack('b', 'panel', 'star', 'half', 'ten', '', 'done')");
    call("playSuborvScaleAnimWithCallBack('b', 'panel', 'star', 'half', 'two', '', 'done')");
    // The animations last 0.5 seconds, so the steps to 0.4 and 0.6 lie on either side of their
    // end. All four report to the same counter.
    step(1, 0.4f);
    EXPECT_EQ(countDone(), "0");
    step(1, 0.2f);
    EXPECT_EQ(countDone(), "4");
    EXPECT_EQ(inner->getScale(), 2);
}

TEST_F(AnimationOperationsTest, PlaysFilesBetweenPointsOfTheWorld) {
    saveHop();
    // Moving the root makes world and local positions differ by 100. The call goes from (2, 10) to
    // (2, 0.5) in the world, and the star must end at the local (102, 0.5).
    manager->getRootNode()->setPosition(-100, 0);
    tree->storageTemporaryVariableBool(true);
    call("nodeSetAnimAction('b', 'star', 'hop', 'two', 'ten', 'two', 'half')");
    step(2, 0.25f);
    EXPECT_EQ(star->getPosition(), Vec2(102, 0.5f));
    EXPECT_NE(star->getRotation(), 0) << "it faces its way";

    call("nodeSetAnimActionWithCallBack('b', 'star', 'hop', 'done', 'two', 'ten', 'ten', 'ten')");
    step(1, 0.4f);
    EXPECT_EQ(countDone(), "0");
    step(1, 0.2f);
    EXPECT_EQ(countDone(), "1");
    EXPECT_EQ(star->getPosition(), Vec2(110, 10));

    call("nodeSetAnimWaitAction('b', 'star', 'hop', 'two', 'ten', 'two', 'two')");
    // The state is returned as a number in text: 3 while the file is playing, 1 once it has been
    // played, and 2 for a failure.
    EXPECT_EQ(call("getNodeAnimState('star', 'hop')"), "3");
    step(2, 0.3f);
    EXPECT_EQ(call("getNodeAnimState('star', 'hop')"), "1");
}

// The slow file would take the star to x = 10 after 2 seconds. The steps cover 2.6 seconds, so a
// slow track that was still alive would have the last word; the star has to stay at the 2 of the
// later file.
TEST_F(AnimationOperationsTest, ANodeEndsWhereTheLatestFileTakesIt) {
    saveHop("slow hop", 2);
    saveHop();
    call("nodeSetAnimAction('b', 'star', 'slow hop', 'two', 'two', 'ten', 'ten')");
    step(1, 0.1f);
    call("nodeSetAnimAction('b', 'star', 'hop', 'ten', 'ten', 'two', 'two')");
    step(5, 0.5f);
    EXPECT_NEAR(star->getPositionX(), 2, 0.001f);
}

// Three files overlap on one node. "appear" has position, scale and opacity for 1 second; "slow
// hop" takes over the position at 0.25 seconds, and "vanish" takes position and opacity at 0.5. A
// track that no later file has goes on to its own end, so the scale still reaches 3.
TEST_F(AnimationOperationsTest, AFileReplacesOnlyTheTracksThatItHas) {
    SceneBuilder appearing;
    const SceneSequence appear = appearing.sequence("appear", 1);
    appearing.root("CCNode")
        .animate(appear, "position", {{0, position(0, 0)}, {1, position(10, 0)}})
        .animate(appear, "scale", {{0, scaleLock(1, 1)}, {1, scaleLock(3, 3)}})
        .animate(appear, "opacity", {{0, byte(0)}, {1, byte(200)}});
    save("appear.orvanim", appearing);
    SceneBuilder vanishing;
    const SceneSequence vanish = vanishing.sequence("vanish", 0.25f);
    vanishing.root("CCNode")
        .animate(vanish, "position", {{0, position(0, 0)}, {0.25f, position(10, 0)}})
        .animate(vanish, "opacity", {{0, byte(0)}, {0.25f, byte(0)}});
    save("vanish.orvanim", vanishing);
    saveHop("slow hop", 2);

    call("nodeSetAnimActionWithCallBack('b', 'star', 'appear', 'done', 'two', 'two', 'ten', 'ten')");
    step(1, 0.25f);
    call("nodeSetAnimAction('b', 'star', 'slow hop', 'two', 'two', 'ten', 'ten')");
    // "appear" is now at half of its second: opacity 200 * 0.5 = 100 and scale 1 + 2 * 0.5 = 2.
    step(1, 0.25f);
    EXPECT_EQ(star->getOpacity(), 100) << "it goes on to appear";
    EXPECT_EQ(star->getScale(), 2);
    call("nodeSetAnimAction('b', 'star', 'vanish', 'ten', 'ten', 'two', 'two')");
    // This brings "appear" to 0.75 seconds. "vanish" has ended by now, but "done" belongs to
    // "appear" and is due at 1 second.
    step(1, 0.25f);
    EXPECT_EQ(countDone(), "0");
    step(1, 0.25f);
    EXPECT_EQ(countDone(), "1") << "what waits for the first file goes on when it was due";
    step(4, 0.5f);
    EXPECT_NEAR(star->getPositionX(), 2, 0.001f);
    EXPECT_EQ(star->getOpacity(), 0);
    EXPECT_EQ(star->getScale(), 3);
}

TEST_F(AnimationOperationsTest, TellsWhenAFileHasBeenPlayed) {
    saveHop();
    int ends = 0;
    QuorvelErrorInfo error;
    // The file moves 10 units, the points are 8 apart, and the star ends at 8.
    QuorvelOrvManager::runAnimFile(
        star, "hop", {0, 0}, {8, 0}, false, [&] { ends++; }, error);
    step(1, 0.4f);
    EXPECT_EQ(ends, 0);
    step(1, 0.2f);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(star->getPosition(), Vec2(8, 0));

    // A node without a parent is refused before any action is started on it. The error comes back
    // through the parameter, as this static function has no tree to report to.
    const engine::RefPtr<Node> loose = Node::create();
    QuorvelOrvManager::runAnimFile(
        loose.get(), "hop", {0, 0}, {8, 0}, false, [&] { ends++; }, error);
    EXPECT_EQ(error.errorType, QuorvelErrorInfo::target);
    EXPECT_EQ(loose->getNumberOfRunningActions(), 0u);
}

TEST_F(AnimationOperationsTest, AbandonedFileStopsItsNode) {
    saveHop();
    call("nodeSetAnimWaitAction('b', 'star', 'hop', 'two', 'ten', 'two', 'two')");
    step(1, 0.2f);
    // The new wait destroys the waiter of the first file, and that stops the first file's action.
    // One running action is left; the log line shows that the waiter was destroyed here and not at
    // the end of the test.
    call("nodeSetAnimWaitAction('b', 'star', 'hop', 'ten', 'ten', 'two', 'two')");
    EXPECT_EQ(star->getNumberOfRunningActions(), 1u);
    EXPECT_NE(log.text().find("[behav] NodeAnimWaiter::~NodeAnimWaiter()"), std::string::npos);
    step(2, 0.3f);
    EXPECT_EQ(call("getNodeAnimState('star', 'hop')"), "1");
}

TEST_F(AnimationOperationsTest, ReportsWhatCannotBePlayed) {
    // The rotation looks for the node first and gives up there, so its missing variables are not
    // reported. The file operation below reads its variables first and therefore reports both
    // mistakes.
    call("playRotationAnim('b', 'ghost', 'no time', 'no angle', '')");
    EXPECT_EQ(takeErrors(), "b 2 没找到【】中的【ghost】节点\n");
    call("nodeSetAnimAction('b', 'ghost', 'hop', 'two', 'no y', 'two', 'two')");
    EXPECT_EQ(takeErrors(), " 1 数字临时变量[no y]没有被储存\nb 2 没找到【】中的【ghost】节点\n");

    call("nodeSetAnimWaitAction('b', 'star', 'none', 'two', 'two', 'two', 'two')");
    EXPECT_EQ(takeErrors(), "b 2 [none] 没有找到这个动画\n");
    EXPECT_EQ(call("getNodeAnimState('star', 'none')"), "2");
    // A callback for a file that cannot be played must not leave a waiter in the manager. The
    // errors of this call are not checked, but they have to be taken so that they do not mix with
    // the next ones.
    call("nodeSetAnimActionWithCallBack('b', 'star', 'none', 'done', 'two', 'two', 'two', 'two')");
    EXPECT_TRUE(manager->getAsyncWaiters().empty());
    takeErrors();

    // The reference keeps the star alive once its parent has let it go. The manager still finds it
    // by name, and the missing parent is reported before the missing file 'none'.
    const engine::RefPtr<Node> loose = star;
    loose->removeFromParent();
    call("nodeSetAnimAction('b', 'star', 'none', 'two', 'two', 'two', 'two')");
    EXPECT_EQ(takeErrors(), "b 2 播放动画文件的节点，没有父节点，所以他不能播放\n");
}

}  // namespace
}  // namespace lumora
