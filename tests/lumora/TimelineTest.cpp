/*
 * Plays the sequences of small scenes and checks node positions, recorded reports and calls to the
 * device at chosen times. A test builds a scene, show() reads and displays it, player() gives
 * access to its ORVAnimationManager, and wait() moves time on by seconds. Screen records what a
 * delegate, listener, scene root or owner gets to hear, and can run a reaction in the middle of a
 * report, which is how tests stop, restart or destroy things at awkward moments. The later
 * fixtures cover channels, the choice of sprite frames and scenes embedded in other scenes.
 */
#include "tests/lumora/TimelineTest.h"

#include <cmath>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/base/EngineConfig.h"
#include "engine/events/Event.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/device/Vibrator.h"
#include "engine_ext/facades/OrvAudio.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/RecordingBridge.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using Strings = std::vector<std::string>;

/// Records the sequence notifications and callbacks that it receives.
class Screen : public Node, public ORVAnimationManagerDelegate, public ORVSelectorResolver {
public:
    static Screen* create() { return engine::create<Screen>(); }

    void completedAnimationSequenceNamed(const char* name, int, int tag) override {
        hear("completed", name, tag);
    }
    void completedAnimationAndPlayNextSequenceNamed(const char* name, int, int tag) override {
        hear("goes on", name, tag);
    }
    void stopAnimationSequenceNamed(const char* name, int, int tag) override { hear("stopped", name, tag); }
    // Does not run onReport, unlike the other reports.
    void animManagerReleased() override { heard.push_back("released"); }

    MenuItemSelector onResolveORVCCMenuItemSelector(RefCounted*, const char*) override { return nullptr; }
    ControlSelector onResolveORVCCControlSelector(RefCounted*, const char*) override { return nullptr; }
    CallFuncSelector onResolveORVCCCallFuncSelector(RefCounted*, const char* name) override {
        return std::string_view(name) == "open" ? static_cast<CallFuncSelector>(&Screen::open) : nullptr;
    }
    void open(Node* node) {
        // Tells whether the node passed in is this screen, as for a callback to the document root,
        // or another one, as for a callback to an owner.
        heard.push_back(node == this ? "open itself" : "open");
        react();
    }

    /// Returns the entries recorded since the last call.
    Strings take() { return std::exchange(heard, {}); }

    Strings heard;
    /// Runs once, on the next notification or callback.
    std::function<void()> onReport;

private:
    void hear(const char* what, const char* name, int tag) {
        heard.push_back(std::string(what) + " " + name + " " + std::to_string(tag));
        // Comes last because the reaction may destroy this screen; nothing here may touch a member
        // afterwards.
        react();
    }
    void react() {
        // Moving the function into a local variable first makes it run once, and lets it finish
        // even if it destroys this screen, and with it onReport.
        if (const auto reaction = std::exchange(onReport, nullptr))
            reaction();
    }
};

/// A scene with three one-second sequences: "a", which is chained to "b", and "c". Each moves the root to a
/// different position.
class PlaybackTest : public TimelineTest {
protected:
    PlaybackTest() {
        SceneBuilder builder;
        const SceneSequence b = builder.sequence("b", 1);
        const SceneSequence a = builder.sequence("a", 1).then(b);
        const SceneSequence c = builder.sequence("c", 1);
        builder.root("CCNode")
            .set("opacity", byte(200))
            .animate(a, "position", {{0, position(0, 0)}, {1, position(100, 0)}})
            .animate(b, "position", {{0, position(0, 0)}, {1, position(200, 0)}})
            .animate(c, "position", {{0, position(0, 0)}, {1, position(300, 0)}})
            .animate(c, "opacity", {{0, byte(0)}, {1, byte(100)}});
        // No sequence is set to play by itself, so the root rests at its base values, opacity 200
        // among them, until a test starts one.
        root = show(builder);
        player().setDelegate(screen.get());
    }

    /// Returns a completion callback that records how the sequence ended.
    AnimationCompletion note() {
        // Going by the tests, 0 stands for a sequence that goes on to the next in its chain, 1 for
        // one that ends without a successor and 2 for one that is stopped.
        return [this](Node*, AnimationCompleteType type) { ends.push_back(static_cast<int>(type)); };
    }
    int id(const char* name) { return player().getSequenceId(name); }

    Node* root;
    // The screen is the player's delegate from the constructor on, while the listener is passed
    // along with one run and hears of that one only.
    engine::RefPtr<Screen> screen = Screen::create();
    engine::RefPtr<Screen> listener = Screen::create();
    std::vector<int> ends;
};

TEST_F(PlaybackTest, ChainsPlayToTheirEndAndTellIt) {
    player().runAnimationsForSequenceIdTweenDuration(id("a"), 0, note(), listener.get());
    EXPECT_STREQ("a", player().getRunningSequenceName());
    wait(0.5f);
    EXPECT_EQ(50, root->getPositionX());
    EXPECT_EQ(Strings(), screen->take());

    wait(0.5f);
    EXPECT_EQ((Strings{"goes on a 0", "completed a 0"}), screen->take());
    EXPECT_EQ((Strings{"goes on a 0", "completed a 0"}), listener->take());
    EXPECT_EQ("a", player().getLastCompletedSequenceName());
    EXPECT_STREQ("b", player().getRunningSequenceName());

    wait(1);
    EXPECT_EQ(200, root->getPositionX());
    EXPECT_EQ(Strings{"completed b 0"}, screen->take());
    EXPECT_EQ(Strings(), listener->take()) << "it hears one end only";
    // The completion callback stays for the whole chain and runs at both ends, whereas the
    // listener heard only the first.
    EXPECT_EQ((std::vector{0, 1}), ends);
    EXPECT_FALSE(player().getRunningSequenceName());
    wait(5);
    EXPECT_EQ(Strings(), screen->take());
}

TEST_F(PlaybackTest, WhoeverHearsOfAnEndMayStopTheChain) {
    player().runAnimationsForSequenceIdTweenDuration(id("a"), 0, note());
    // Runs at "goes on a", the first of the two reports. The second one still arrives, but b does
    // not start, so the second wait leaves the root at x = 100.
    screen->onReport = [&] { player().stopAllNodeAction(); };
    wait(1);
    wait(1);
    EXPECT_EQ(100, root->getPositionX());
    EXPECT_EQ((Strings{"goes on a 0", "completed a 0"}), screen->take());
    EXPECT_EQ(std::vector{0}, ends);
}

TEST_F(PlaybackTest, AnotherSequenceStopsTheFirst) {
    player().runAnimationsForSequenceIdTweenDuration(id("c"), 0, note(), listener.get());
    wait(0.5f);
    EXPECT_EQ(50, root->getOpacity());

    player().runAnimationsWithListen(id("b"), listener.get());
    EXPECT_EQ(Strings{"stopped c 0"}, screen->take());
    EXPECT_EQ(Strings{"stopped c 0"}, listener->take());
    EXPECT_EQ(std::vector{2}, ends);
    // The first keyframe of b is in place as soon as the run starts, without a wait. Opacity has
    // no track in b and returns to its base value 200 from the 50 that c had reached.
    EXPECT_EQ(0, root->getPositionX());
    EXPECT_EQ(200, root->getOpacity()) << "what only the first one changed goes back";
    wait(1);
    EXPECT_EQ(Strings{"completed b 0"}, listener->take());
    EXPECT_EQ(std::vector{2}, ends);
}

TEST_F(PlaybackTest, WhatOthersRunOnItsNodesGoesOn) {
    int endCount = 0;
    // This action belongs to the test, not to the player. The waits below add up to its three
    // seconds, so it ends on time only if none of the player's starts and stops touch it.
    root->runAction(engine::Sequence::create(
        {engine::DelayTime::create(3), engine::CallFunc::create([&] { ++endCount; })}));
    player().runAnimations("a");
    wait(1);
    EXPECT_STREQ("b", player().getRunningSequenceName());
    player().refreshStatusOnFirstFream(id("c"), 0);
    player().stopAllNodeAction();
    wait(1);
    player().runAnimations("c");
    reader = nullptr;
    // Lets go of the player together with the reader above, while the root and its own action live
    // on.
    root->setUserObject(nullptr);
    EXPECT_EQ(0, endCount);
    wait(1);
    EXPECT_EQ(1, endCount) << "though the player is gone";
}

TEST_F(PlaybackTest, ALoopLeavesNothingBehind) {
    SceneBuilder builder;
    // The callback and the last keyframe both lie at 2 s, beyond the length of 1 s. Whatever is
    // unfinished at the end of a round has to be removed when the next begins, or the count of
    // running actions would grow with the rounds.
    const SceneSequence loop = builder.sequence("loop", 1).callback(2, "late", CallbackTarget::Event);
    builder.autoPlay(loop.then(loop))
        .root("CCNode")
        .animate(loop, "position", {{0, position(0, 0)}, {2, position(200, 0)}});
    const Node* const node = show(builder);
    for (int round = 0; round < 20; ++round) {
        wait(0.5f);
        EXPECT_EQ(50, node->getPositionX());
        EXPECT_EQ(3, node->getNumberOfRunningActions()) << "track, channel and end";
        wait(0.5f);
    }
}

TEST_F(PlaybackTest, ASequenceThatIsStoppedDuringItsTweenChangesNothing) {
    // The tween still has 0.25 s to go when the run is stopped. The position set by hand
    // afterwards shows whether a leftover action writes to the node later on.
    player().runAnimations("c", 0.5f);
    wait(0.25f);
    player().stopAllNodeAction();
    root->setPosition(7, 0);
    wait(1);
    EXPECT_EQ(7, root->getPositionX());
    EXPECT_EQ(0, root->getNumberOfRunningActions());
}

TEST_F(PlaybackTest, APositionThatTheFileLacksGoesBackToTheOrigin) {
    SceneBuilder builder;
    const SceneSequence moving = builder.sequence("moving", 1);
    builder.sequence("still", 1);
    // Unlike the fixture's opacity, the position has no value of its own in this scene. Starting
    // "still", which has no tracks, therefore puts it back to 0 from 50.
    builder.root("CCNode").animate(moving, "position", {{0, position(0, 0)}, {1, position(100, 0)}});
    const Node* const node = show(builder);
    player().runAnimations("moving");
    wait(0.5f);
    EXPECT_EQ(50, node->getPositionX());
    player().runAnimations("still");
    EXPECT_EQ(0, node->getPositionX());
}

TEST_F(PlaybackTest, ReportsCarryTheTagOfTheirRun) {
    player().runAnimationsWithTag(id("c"), 3);
    // Starting c again stops its earlier run, which is reported under the old tag 3.
    player().runAnimationsWithTag(id("c"), 7);
    EXPECT_EQ(Strings{"stopped c 3"}, screen->take());
    wait(1);
    EXPECT_EQ(Strings{"completed c 7"}, screen->take());

    player().runAnimationsWithTag(id("c"), 8);
    player().stopAllNodeAction();
    EXPECT_EQ(Strings{"stopped c 8"}, screen->take());
    player().stopAllNodeAction();
    wait(2);
    EXPECT_EQ(Strings(), screen->take());
}

TEST_F(PlaybackTest, UnknownSequencesStartAndStopNothing) {
    player().runAnimations("c");
    // An unknown name or id is ignored before the running sequence is touched: c ends as usual and
    // note() is not called, not even with a stop.
    player().runAnimations("d");
    player().runAnimationsForSequenceNamedTweenDuration("d", 1, note());
    player().runAnimationsWithTag(17, 5);
    player().runAnimations(-1, 0);
    wait(1);
    EXPECT_EQ(Strings{"completed c 0"}, screen->take());
    EXPECT_EQ(std::vector<int>(), ends);
}

TEST_F(PlaybackTest, TheNameOfNoRunningSequenceIsUnknown) {
    // This is null, since nothing runs. Calls that take a name have to accept it and treat it like
    // an unknown one.
    const char* const running = player().getRunningSequenceName();
    EXPECT_EQ(0, player().getSequenceDuration(running));
    player().runAnimations(running);
    EXPECT_FALSE(player().getRunningSequenceName());
}

TEST_F(PlaybackTest, ASceneThatHasBeenCleanedUpPlaysNothing) {
    const engine::RefPtr<Node> holder(root);
    player().runAnimations("c");
    root->removeFromParentAndCleanup(false);
    EXPECT_STREQ("c", player().getRunningSequenceName()) << "it is only paused";
    scene->addChild(root);
    // This removal cleans up, which ends the actions for good, so the player has to give up its
    // running sequence as well.
    root->removeFromParent();
    EXPECT_FALSE(player().getRunningSequenceName());
}

TEST_F(PlaybackTest, ATweenDelaysEverythingButTheChannels) {
    root->setPosition(7, 0);
    // The tween waits instead of sliding towards the first keyframe: x stays 7, becomes 0 after
    // 0.5 s and is halfway, at 150, after 1 s. The end comes at 0.5 + 1 = 1.5 s.
    player().runAnimations("c", 0.5f);
    wait(0.25f);
    EXPECT_EQ(7, root->getPositionX());
    wait(0.25f);
    EXPECT_EQ(0, root->getPositionX());
    wait(0.5f);
    EXPECT_EQ(150, root->getPositionX());
    EXPECT_EQ(Strings(), screen->take());
    wait(0.5f);
    EXPECT_EQ(Strings{"completed c 0"}, screen->take());
}

TEST_F(PlaybackTest, SpeedChangesTheTracksAlone) {
    player().runAnimations("c");
    wait(0.25f);
    // At 0.25 s x is 75. The next 0.25 s count double, giving 75 + 150 = 225, and 0.125 s more
    // reach 300. The end is still reported at 1 s, as the speed does not apply to it.
    player().updateSpeed(2);
    wait(0.25f);
    EXPECT_EQ(225, root->getPositionX());
    wait(0.125f);
    EXPECT_EQ(300, root->getPositionX());
    EXPECT_EQ(Strings(), screen->take());
    wait(0.375f);
    EXPECT_EQ(Strings{"completed c 0"}, screen->take());
}

TEST_F(PlaybackTest, AFirstFrameStandsStill) {
    player().runAnimations("a");
    wait(0.5f);
    // Stops the running a, with a report, and shows the first keyframes of c without starting it,
    // so nothing moves or reports in the next two seconds.
    player().refreshStatusOnFirstFream(id("c"), 0);
    EXPECT_EQ(Strings{"stopped a 0"}, screen->take());
    wait(2);
    EXPECT_EQ(0, root->getPositionX());
    EXPECT_EQ(0, root->getOpacity());
    EXPECT_EQ(Strings(), screen->take());
}

TEST_F(PlaybackTest, ANodesTracksRunApartFromThePlayer) {
    Node* const other = Node::create();
    scene->addChild(other);
    // The action starts from the values the node has, not from the first keyframes, and adds the
    // offset to the target position. Halfway, x is (0 + 305) / 2 = 152.5 and y is (0 + 6) / 2 = 3;
    // opacity is (255 + 100) / 2 = 177.5, cut to 177.
    other->runAction(player().getNodeAniByName("c", root, {5, 6}));
    wait(0.5f);
    EXPECT_EQ(engine::Vec2(152.5f, 3), other->getPosition());
    EXPECT_EQ(177, other->getOpacity());
    EXPECT_EQ(0, root->getPositionX());

    // There is no action for an unknown sequence, nor for a node that the sequence does not
    // animate.
    EXPECT_FALSE(player().getNodeAniByName("d", root, {}));
    EXPECT_FALSE(player().getNodeAniByName("c", other, {}));
}

TEST_F(PlaybackTest, TracksOfOneKeyframeGiveAnActionThatDoesNothing) {
    SceneBuilder builder;
    const SceneSequence still = builder.sequence("still", 1);
    // A lone keyframe leaves nothing to move between. The result is an action of almost no length,
    // not null, and it does not even apply the keyframe's x = 100.
    builder.root("CCNode").animate(still, "position", {{0.5f, position(100, 0)}});
    Node* const node = show(builder);
    engine::FiniteTimeAction* const action = player().getNodeAniByName("still", node, {});
    ASSERT_TRUE(action);
    EXPECT_NEAR(0, action->getDuration(), 0.001f);

    root->runAction(action);
    step(2);
    EXPECT_EQ(0, root->getNumberOfRunningActions());
    EXPECT_EQ(0, root->getPositionX());
}

// ---- Completion callbacks may do anything

TEST_F(PlaybackTest, AReportStartsTheNextSequence) {
    // The callback starts c while the end of b is still being reported. The screen, which then
    // becomes a listener for c, hears of b once as delegate; of c it hears twice, as delegate and
    // as listener.
    player().runAnimationsForSequenceIdTweenDuration(
        id("b"), 0,
        [&](Node*, AnimationCompleteType) { player().runAnimationsWithListen(id("c"), screen.get()); },
        listener.get());
    wait(1);
    EXPECT_EQ(Strings{"completed b 0"}, listener->take());
    EXPECT_EQ(Strings{"completed b 0"}, screen->take()) << "as delegate, not yet as listener";
    EXPECT_STREQ("c", player().getRunningSequenceName());
    wait(1);
    EXPECT_EQ((Strings{"completed c 0", "completed c 0"}), screen->take());
}

TEST_F(PlaybackTest, AStopReportCannotHoldUpTheSequenceThatCausedIt) {
    // Starting c stops b, whose callback tries to start a. The player has to settle on c, the
    // sequence that the outer call asked for: a leaves no report at all.
    const AnimationCompletion again = [&](Node*, AnimationCompleteType) { player().runAnimations("a"); };
    player().runAnimationsForSequenceIdTweenDuration(id("b"), 0, again);
    player().runAnimationsForSequenceIdTweenDuration(id("c"), 0, note());
    EXPECT_STREQ("c", player().getRunningSequenceName());
    wait(1);
    EXPECT_EQ(300, root->getPositionX());
    EXPECT_EQ((Strings{"stopped b 0", "completed c 0"}), screen->take());
    EXPECT_EQ(std::vector{1}, ends);
}

TEST_F(PlaybackTest, AReportDestroysTheScene) {
    // Makes the root itself a Screen, so that the one who hears the report is the node it
    // destroys.
    registerType<Screen>("Screen");
    // At the end of a chained sequence, at the end of an unchained one, and in the middle of one.
    for (const char* const name : {"a", "b", "c"}) {
        SceneBuilder builder;
        const SceneSequence b = builder.sequence("b", 1);
        const SceneSequence a = builder.sequence("a", 1).then(b);
        builder.sequence("c", 1).callback(0.5f, "open", CallbackTarget::DocumentRoot);
        builder.root("Screen").animate(a, "position", {{0, position(0, 0)}, {1, position(100, 0)}});
        Screen* const own = dynamic_cast<Screen*>(show(builder));
        player().runAnimations(name);
        bool isDestroyed = false;
        own->onReport = [&] {
            // Gives up the reader and the scene while the player is still in the middle of its
            // report. react() has moved this function out of the screen beforehand, so it can
            // still set the flag.
            reader = nullptr;
            own->removeFromParent();
            isDestroyed = true;
        };
        wait(0.5f);
        wait(0.5f);
        wait(1);
        EXPECT_TRUE(isDestroyed);
    }
}

TEST_F(PlaybackTest, AListenerMayDieWhileOthersHear) {
    player().runAnimationsForSequenceIdTweenDuration(
        id("c"), 0,
        [&](Node*, AnimationCompleteType) {
            // The order counts: the listener is taken off the player's list before the test gives
            // up its reference.
            player().removeListener(listener.get());
            listener = nullptr;
        },
        listener.get());
    wait(1);
    EXPECT_EQ(Strings{"completed c 0"}, screen->take());
}

TEST_F(PlaybackTest, AnAnimatedNodeLeavesOnItsWay) {
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("fall", 1);
    builder.root("CCNode").child("CCNode").animate(sequence, "position",
                                                   {{0, position(0, 0)}, {1, position(100, 0)}});
    Node* const parent = show(builder);
    player().runAnimations("fall", 0.5f);
    wait(0.25f);
    // Serves only as a key for the lookup below; the node is gone by then.
    Node* const address = parent->getChildren().front();
    parent->removeAllChildren();
    wait(0.25f);
    EXPECT_TRUE(player().getTracks(address).empty()) << "a new node may get the same address";
    player().runAnimations("fall");
    player().updateSpeed(2);
    wait(1);
    EXPECT_EQ("fall", player().getLastCompletedSequenceName());
}

TEST_F(PlaybackTest, OnlyTheListenerHearsThatThePlayerDies) {
    player().runAnimationsForSequenceIdTweenDuration(id("c"), 0, note(), listener.get());
    root->removeFromParent();
    reader = nullptr;
    step();
    EXPECT_EQ(Strings{"released"}, listener->take());
    EXPECT_EQ(Strings(), screen->take());
    EXPECT_EQ(std::vector<int>(), ends);
}

// ---- Channels

class ChannelTest : public TimelineTest {
protected:
    ChannelTest() { registerType<Screen>("Screen"); }
};

TEST_F(ChannelTest, CallbacksReachRootOwnerAndEvents) {
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("a", 1)
                                       .callback(0, "open", CallbackTarget::DocumentRoot)
                                       .callback(0.5f, "unknown", CallbackTarget::DocumentRoot)
                                       .callback(0.5f, "open", CallbackTarget::Owner)
                                       .callback(1, "glow", CallbackTarget::Event);
    builder.autoPlay(sequence).root("Screen");
    Strings events;
    engine::EventDispatcher* const dispatcher = director->getEventDispatcher();
    const char* const names[] = {"__CCCallFuncSelector__open",
                                 "ORVAnimationManager_ActionForCallbackChannel_OrvWiseEvent"};
    for (const char* const name : names) {
        dispatcher->addCustomEventListener(name, scene.get(), [&](engine::EventCustom* event) {
            // Calls of "open" come without a text and are noted as "call"; an event callback hands
            // over its name, here "glow".
            const auto* const text = event->getUserData<std::string>();
            events.push_back(text ? *text : "call");
        });
    }
    const engine::RefPtr<Screen> owner = Screen::create();
    Screen* const root = dynamic_cast<Screen*>(show(builder, owner.get()));

    wait(0.25f);
    EXPECT_EQ(Strings{"open itself"}, root->take());
    EXPECT_EQ(Strings(), owner->take());
    wait(0.25f);
    EXPECT_EQ(Strings{"open"}, owner->take());
    wait(0.5f);
    EXPECT_EQ((Strings{"call", "call", "glow"}), events);
    // Screen resolves "open" alone, so the callback with the other name ends in the log.
    EXPECT_TRUE(log.text().ends_with(" calls \"unknown\", which the game does not have\n"));
    // The listeners hold a reference to the local events, so they have to go before the test
    // returns.
    for (const char* const name : names)
        dispatcher->removeCustomEventListeners(name);
}

TEST_F(ChannelTest, AnOwnerThatIsGoneIsNotCalled) {
    SceneBuilder builder;
    builder.sequence("a", 1).callback(0, "open", CallbackTarget::Owner);
    builder.root("CCNode");
    engine::RefPtr<Screen> owner = Screen::create();
    show(builder, owner.get());
    // Keeps the player alive without its reader. The count of 1 below shows that the player holds
    // no reference to its owner, and a callback to an owner that is gone is skipped without
    // holding up the sequence.
    const engine::RefPtr<ORVAnimationManager> timelines = &player();
    reader = nullptr;
    step();
    EXPECT_EQ(1, owner->getReferenceCount());
    owner = nullptr;
    timelines->runAnimations("a");
    wait(1);
    EXPECT_EQ("a", timelines->getLastCompletedSequenceName());
}

TEST_F(ChannelTest, AnOwnerThatIsNoNodeMayBeDestroyedFirst) {
    struct Controller : engine::RefCounted {};
    const auto timelines = engine::adopt(new ORVAnimationManager());
    engine::RefPtr<Controller> owner = engine::adopt(new Controller());
    timelines->setOwner(owner.get());
    EXPECT_EQ(owner.get(), timelines->getOwner());
    owner = nullptr;
    EXPECT_FALSE(timelines->getOwner());
}

TEST_F(ChannelTest, ScenesWithCallbacksEndWithTheirLastHolder) {
    SceneBuilder builder;
    const SceneSequence sequence = builder.sequence("a", 1).callback(0, "open", CallbackTarget::DocumentRoot);
    builder.autoPlay(sequence).root("Screen");
    const engine::RefPtr<Node> neverShown = read(builder);
    const engine::RefPtr<Node> shown = show(builder);
    reader = nullptr;
    wait(0.5f);
    shown->removeFromParent();
    step();
    // A callback to the root must not hold the root, or scene and player would keep each other
    // alive. One scene was merely read, the other played and removed, and both have no holder left
    // but the test.
    EXPECT_EQ(1, neverShown->getReferenceCount());
    EXPECT_EQ(1, shown->getReferenceCount());
}

TEST_F(ChannelTest, SoundsPlayWhileTheyAreOn) {
    struct Recorder : orvprotocol::OrvAudioImpl {
        using OrvAudioImpl::playAudio;
        void playAudio(const std::string& name) override { heard.push_back(name); }
        void playAudio(const std::string& bank, const std::string& event, bool flag,
                       const std::vector<orvprotocol::AudioParam>& parameters) override {
            heard.push_back(bank + " " + event + (flag ? " flag" : ""));
            for (const auto& parameter : parameters) {
                heard.push_back(parameter.name + " " + std::to_string(int(parameter.value)) + " " +
                                std::to_string(int(parameter.third)));
            }
        }
        void setEventVolume(const std::string&, const std::string&, int32_t volume) override {
            heard.push_back("volume " + std::to_string(volume));
        }
        Strings heard;
    };
    const auto recorder = std::make_shared<Recorder>();
    orvprotocol::OrvAudio::getInstance()->setAudioImpl(recorder);
    SceneBuilder builder;
    builder.sequence("a", 1)
        .sound(0, "sfx.old/click.mp3")
        .sound(0, "plain")
        .wise(0.5f, "bank", "event", 80, true, {{"pitch", 2}});
    builder.root("CCNode");
    show(builder);

    player().runAnimations("a");
    wait(0.25f);
    // Only the last extension is cut off: the dot in the folder name stays, and a name without an
    // extension is unchanged.
    EXPECT_EQ((Strings{"sfx.old/click", "plain"}), std::exchange(recorder->heard, {}));
    wait(0.25f);
    EXPECT_EQ((Strings{"volume 80", "bank event flag", "pitch 2 0"}), std::exchange(recorder->heard, {}));

    // A global switch, turned on again right after the run so that later tests have their sounds.
    EngineConfig::setCCBAudioEnable(false);
    player().runAnimations("a");
    wait(1);
    EngineConfig::setCCBAudioEnable(true);
    EXPECT_EQ(Strings(), recorder->heard);
    orvprotocol::OrvAudio::getInstance()->setAudioImpl(nullptr);
}

TEST_F(ChannelTest, VibrationsReachTheDevice) {
    using Arguments = RecordingBridge::Arguments;
    RecordingBridge java;
    Vibrator::getInstance()->setEnable(true);
    SceneBuilder builder;
    builder.autoPlay(builder.sequence("a", 1).shake(0.5f, 10, 20).shake2(1, "double")).root("CCNode");
    show(builder);

    wait(0.5f);
    ASSERT_EQ(1, java.calls().size());
    EXPECT_EQ((Arguments{10, 20}), java.calls()[0].arguments);
    wait(0.5f);
    ASSERT_EQ(2, java.calls().size());
    EXPECT_EQ(Arguments{std::string("double")}, java.calls()[1].arguments);
    Vibrator::getInstance()->setEnable(false);
}

// ---- Sprite frames

class TimelineFramesTest : public TimelineTest {
protected:
    TimelineFramesTest() {
        // The widths 4, 2 and 1 tell the tests which picture a frame was made from; the first two
        // share the name gem.png in different folders.
        folder.paint("gem.png", 4, 4, [](int, int) { return engine::red; });
        folder.paint("ui/gem.png", 2, 2, [](int, int) { return engine::red; });
        folder.paint("empty.png", 1, 1, [](int, int) { return engine::red; });
    }
    ~TimelineFramesTest() override {
        // Done here rather than in the tests, so that these global settings are reset even after a
        // failed assertion.
        EngineConfig::setIgnoreCCBPath(false);
        EngineConfig::setDefaultEmptyPic("");
    }

    float widthOf(const std::string& frame, const std::string& sheet, bool useDefault = false) {
        const engine::SpriteFrame* const found = timelines->getSpriteFrameByName(frame, sheet, useDefault);
        return found ? found->getRect().size.width : 0;
    }

    /// Looking for merged frames creates a folder on the device.
    const FakeDevice device;
    const engine::RefPtr<ORVAnimationManager> timelines = engine::adopt(new ORVAnimationManager());
};

TEST_F(TimelineFramesTest, ComeFromCacheSheetOrPicture) {
    timelines->setORVRootPath("ui/");
    EXPECT_EQ(2, widthOf("gem.png", ""));
    EXPECT_EQ(0, widthOf("gem.png", "missing.plist"));
    EngineConfig::setIgnoreCCBPath(true);
    // The sheet that failed above no longer prevents the search, and the width 2 shows that the
    // picture under ui/ was taken, not the one 4 wide.
    EXPECT_EQ(2, widthOf("gem.png", "missing.plist"));
    EXPECT_EQ(0, widthOf("missing.png", ""));
    EngineConfig::setDefaultEmptyPic("empty.png");
    EXPECT_EQ(1, widthOf("missing.png", "", true));

    engine::SpriteFrameCache::getInstance()->addSpriteFrame(engine::SpriteFrame::create("gem.png"),
                                                            "gem.png");
    // The cached frame wins over the picture under ui/, which is 2 wide.
    EXPECT_EQ(4, widthOf("gem.png", ""));
}

TEST_F(TimelineFramesTest, OfWholePicturesHaveTheNameThatAMergeKnowsThemBy) {
    timelines->setORVRootPath("ui/");
    EXPECT_EQ("ui/gem.png", timelines->getSpriteFrameByName("gem.png", "", false)->getName());
    EngineConfig::setIgnoreCCBPath(true);
    EXPECT_EQ("gem.png", timelines->getSpriteFrameByName("gem.png", "", false)->getName());
}

TEST_F(TimelineFramesTest, AreLookedUpAgainWhenTheirAreaIsMerged) {
    Node* const node = Node::create();
    const engine::RefPtr<engine::SpriteFrame> before = engine::SpriteFrame::create("ui/gem.png");
    engine::SpriteFrame* const merged = engine::SpriteFrame::create("gem.png");
    const auto keyframe = engine::adopt(new ORVKeyframe());
    keyframe->setValue(engine::Value(engine::ValueVector{engine::Value("sheet"), engine::Value("gem.png")}));
    keyframe->setObject(before.get());
    // Registers the keyframe for another lookup, as is done for the node below. Their frames are
    // replaced when a merge ends, found by the names stored with them.
    timelines->addDisplayFrameKeykframe(keyframe.get());
    timelines->setObject(before.get(), node, "displayFrame");
    timelines->addSpriteFrameForNode(node, "displayFrame", "gem.png", "sheet");
    engine::SpriteFrameCache::getInstance()->addSpriteFrame(merged, "gem.png");
    const auto finishMerge = [&](std::string area) {
        director->getEventDispatcher()->dispatchCustomEvent("K_EventForMergeFinish", &area);
    };

    timelines->setAreaId("map");
    // Replaces the area "map", so the end of that merge must leave the frames alone.
    timelines->setAreaId("level");
    finishMerge("map");
    EXPECT_EQ(before.get(), timelines->getObject(node, "displayFrame"));
    finishMerge("level");
    EXPECT_EQ(merged, timelines->getObject(node, "displayFrame"));
    EXPECT_EQ(merged, keyframe->getObject());
}

TEST_F(TimelineFramesTest, ThatWaitToBeShownOutliveAMerge) {
    SceneBuilder builder;
    const SceneSequence shine = builder.sequence("shine", 1);
    builder.sequence("rest", 1);
    builder.root("CCNode")
        .child("CCSprite")
        .set("displayFrame", spriteFrame("gem.png"))
        .animate(shine, "displayFrame", {{0, spriteFrame("ui/gem.png")}});
    Node* const sprite = show(builder)->getChildren().front();
    player().runAnimations("shine");
    wait(0.25f);
    player().runAnimations("rest", 0.5f);
    // Swaps the stored frame while the tween still waits to show it. The frame chosen at the start
    // of the run, 4 wide, is the one that appears at 0.5 s, not the new one of width 1; something
    // has to keep it alive until then.
    player().setObject(engine::SpriteFrame::create("empty.png"), sprite, "displayFrame");
    wait(0.25f);
    EXPECT_EQ(2, sprite->getContentSize().width);
    wait(0.25f);
    EXPECT_EQ(4, sprite->getContentSize().width);
}

TEST_F(TimelineFramesTest, GiveWayToThatOfTheLanguage) {
    SceneBuilder builder;
    const SceneSequence shine = builder.sequence("shine", 1);
    builder.sequence("rest", 1);
    builder.root("CCNode")
        .child("CCSpriteI18n")
        .set("displayFrame", spriteFrame("gem.png"))
        .set("spriteFrameI18n", spriteFrameI18n({{"en", {"empty.png", ""}}}))
        .animate(shine, "displayFrame", {{0, spriteFrame("ui/gem.png")}});
    const Node* const sprite = show(builder)->getChildren().front();
    // The frame for the language, 1 wide, wins over displayFrame, which is 4 wide. An animated
    // frame may replace it for a while, and going back leads to the frame of the language again.
    EXPECT_EQ(1, sprite->getContentSize().width);
    player().runAnimations("shine");
    EXPECT_EQ(2, sprite->getContentSize().width);
    player().runAnimations("rest");
    EXPECT_EQ(1, sprite->getContentSize().width);
}

// ---- Scenes inside scenes

class NestedTimelineTest : public TimelineTest {
protected:
    /// Saves a scene whose root moves to x = 100 in the first sequence, which may auto-play, and to x = 200
    /// in the sequence with id 1.
    void saveInner(bool autoPlay) {
        SceneBuilder inner;
        const SceneSequence first = inner.sequence("first", 1);
        const SceneSequence second = inner.sequence("second", 1);
        if (autoPlay)
            inner.autoPlay(first);
        // The child of the root is what moves, so showOuter() goes down two levels: to the root of
        // the embedded scene and then to this node.
        inner.root("CCNode")
            .child("CCNode")
            .animate(first, "position", {{0, position(10, 0)}, {1, position(100, 0)}})
            .animate(second, "position", {{0, position(20, 0)}, {1, position(200, 0)}});
        save("inner.lumora", inner);
    }

    /// Shows a scene that embeds the inner one and starts `innerSequence` at 0.5 s. Returns the moving node.
    Node* showOuter(int innerSequence) {
        SceneBuilder outer;
        const SceneSequence sequence = outer.sequence("outer", 3);
        outer.root("CCNode")
            .child("ORVFile")
            .set("orvFile", orvFile("inner"))
            .animate(sequence, "animation", {{0.5f, animatedInteger(innerSequence)}});
        Node* const root = show(outer);
        player().runAnimations("outer");
        return root->getChildren().front()->getChildren().front();
    }
};

TEST_F(NestedTimelineTest, TimelinesStartThoseOfScenesInside) {
    saveInner(true);
    // Sequence 1 is started by its id; -1 and -2 both lead to the auto-play sequence, which goes
    // from 10 to 100.
    const struct {
        int sequence;
        float first;
        float last;
    } cases[] = {{1, 20, 200}, {-1, 10, 100}, {-2, 10, 100}};
    for (const auto& [sequence, first, last] : cases) {
        SCOPED_TRACE(sequence);
        const Node* const node = showOuter(sequence);
        EXPECT_EQ(first, node->getPositionX());
        wait(0.5f);
        // The inner scene shows the first frame from the start but does not move yet, although it
        // has an auto-play sequence: the outer keyframe at 0.5 s starts it. At 1 s it is halfway,
        // for sequence 1 at (20 + 200) / 2 = 110.
        EXPECT_EQ(first, node->getPositionX());
        wait(0.5f);
        EXPECT_EQ((first + last) / 2, node->getPositionX());
        wait(0.5f);
        EXPECT_EQ(last, node->getPositionX());
    }
}

TEST_F(NestedTimelineTest, AFigureLoopsAtItsOwnPaceWhileTheOuterSceneMovesIt) {
    SceneBuilder inner;
    const SceneSequence turn = inner.sequence("turn", 0.5f);
    inner.autoPlay(turn.then(turn))
        .root("CCNode")
        .animate(turn, "rotation", {{0, degrees(0)}, {0.5f, degrees(50)}});
    save("inner.lumora", inner);
    for (const bool isWholeScene : {false, true}) {
        SCOPED_TRACE(isWholeScene);
        SceneBuilder outer;
        const SceneSequence move = outer.sequence("move", 0.75f);
        outer.autoPlay(move.then(move));
        // In one case the embedded scene is a child, in the other it is the root of the outer
        // scene, so that both timelines run on the root.
        const SceneNode place = isWholeScene ? outer.root("ORVFile") : outer.root("CCNode").child("ORVFile");
        place.set("orvFile", orvFile("inner"))
            .animate(move, "position", {{0, position(0, 0)}, {0.75f, position(75, 0)}});
        const Node* const root = show(outer);
        const Node* const figure = isWholeScene ? root : root->getChildren().front();
        for (float time = 0.125f; time < 6; time += 0.125f) {
            wait(0.125f);
            // Both tracks change by 100 per second, so the remainder of the time gives the value:
            // at 0.625 s the rotation is 12.5 and x is 62.5. Steps of 0.125 are exact as floats
            // and meet the ends of both loops, where the value is back at 0.
            EXPECT_NEAR(100 * std::fmod(time, 0.5f), figure->getRotation(), 0.001f) << "after " << time;
            EXPECT_NEAR(100 * std::fmod(time, 0.75f), figure->getPositionX(), 0.001f) << "after " << time;
        }
    }
}

/// Adds the inner scene to itself as soon as it has been loaded.
class Page : public Node, public NodeLoaderListener {
public:
    static Page* create() { return engine::create<Page>(); }
    void onNodeLoaded(Node*, NodeLoader*) override {
        // Reads a second scene with a reader of its own while the outer one is still being read,
        // which must not mix up their players.
        ORVReader* const own = ORVReader::create(NodeLoaderLibrary::newDefaultNodeLoaderLibrary());
        addChild(own->readNodeGraphFromFile("inner"));
    }
};

TEST_F(NestedTimelineTest, AScenePlaysThoughItWasReadWhileAnotherOneWas) {
    registerType<Page>("Page");
    saveInner(true);
    SceneBuilder outer;
    outer.root("CCNode").child("Page");
    Node* const inner = show(outer)->getChildren().front()->getChildren().front();
    wait(1);
    const ORVAnimationManager* const own = ORVAnimationManager::fromNode(inner);
    ASSERT_TRUE(own);
    EXPECT_EQ("first", own->getLastCompletedSequenceName());
}

TEST_F(NestedTimelineTest, WithoutASequenceOfItsOwnTheInnerSceneStandsStill) {
    saveInner(false);
    const Node* const node = showOuter(-1);
    wait(1);
    wait(1);
    // With -1 and no auto-play sequence there is nothing to start, so the node is not even placed
    // at a first keyframe, x = 10 or 20.
    EXPECT_EQ(0, node->getPositionX());
}

}  // namespace
}  // namespace lumora
