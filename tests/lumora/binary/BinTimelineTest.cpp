/*
 * Plays the timelines of binary scenes and checks values at chosen moments. A test builds a scene,
 * `show` reads it and adds it to the running scene, `play` starts a sequence and `wait` moves time
 * on. `play` and `player()` refer to the scene that was read last, so `show` has to come first.
 * The outcome is seen in node properties, in custom events and in `hasCompleted`, which only the
 * callback from `play` changes.
 */
#include "engine/actions/Action.h"
#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/particle/ParticleEmitter.h"
#include "tests/lumora/binary/BinSceneTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::ParticleEmitter;
using engine::Vec2;

/// Shows scenes and plays their timelines.
class BinTimelineTest : public BinSceneTest {
protected:
    Node* show(const SceneBuilder& builder) {
        Node* const root = readBinary(builder);
        scene->addChild(root);
        return root;
    }
    // The whole time passes in a single step, so values jump straight to the moment that is
    // checked.
    void wait(float seconds) { step(1, seconds); }
    void play(const char* sequence, float tween = 0) {
        // The callback also receives other kinds of ending, which leave the flag false. It holds a
        // pointer to the fixture.
        player().runAnimationsForSequenceNamedTweenDuration(
            sequence, tween, [this](Node*, AnimationCompleteType type) {
                hasCompleted = type == AnimationCompleteType::Completed;
            });
    }

    bool hasCompleted = false;
};

TEST_F(BinTimelineTest, TracksAnimateTheEnginesParticleSystems) {
    for (const bool isEngines : {true, false}) {
        SceneBuilder builder;
        const SceneSequence open = builder.sequence("open", 1);
        builder.root(isEngines ? "CCParticleSystemQuad" : "PyrelParticleSystem")
            .set("life", floatVar(7, 8))
            .animate(open, "life", {{0, floatVar(1, 2)}, {1, floatVar(3, 6)}})
            .animate(open, "gravity", {{0, point(0, 10)}, {1, point(20, 30)}});
        const auto* const system = dynamic_cast<const ParticleEmitter*>(show(builder));
        ASSERT_TRUE(system);
        play("open");
        // The first keyframe applies as soon as the sequence starts, before any time passes. The
        // other particle system ignores the tracks and keeps 7.
        EXPECT_EQ(isEngines ? 1 : 7, system->getLife());
        wait(0.5f);
        // Halfway, life is between 1 and 3, its variance between 2 and 6, and gravity between (0,
        // 10) and (20, 30).
        EXPECT_EQ(isEngines ? 2 : 7, system->getLife());
        EXPECT_EQ(isEngines ? 4 : 8, system->getLifeVar());
        EXPECT_EQ(isEngines ? Vec2(10, 20) : Vec2(), system->getGravity());
    }
}

TEST_F(BinTimelineTest, TheSpeedAppliesToTracksAndTheEndButNotToTheChannels) {
    SceneBuilder builder;
    const SceneSequence open = builder.sequence("open", 2);
    open.callback(1, "opened", CallbackTarget::Event);
    builder.root("CCNode").child("CCNode").animate(open, "rotation", {{0, degrees(0)}, {2, degrees(200)}});
    const Node* const child = show(builder)->getChildren().front();
    int eventCount = 0;
    director->getEventDispatcher()->addCustomEventListener(
        "ORVAnimationManager_ActionForCallbackChannel_OrvWiseEvent", scene.get(),
        [&](engine::EventCustom*) { ++eventCount; });

    play("open");
    // The speed is changed after the start, so it has to reach tracks that already run. At speed
    // 4, a quarter of a second covers 1 of the 2 seconds, which turns the node by 100 of 200
    // degrees.
    player().updateSpeed(4);
    wait(0.25f);
    EXPECT_EQ(100, child->getRotation());
    wait(0.25f);
    step();
    EXPECT_TRUE(hasCompleted);
    // The sequence is over after about half a second, but its callback at 1 second keeps to
    // unscaled time and fires only after the next wait.
    EXPECT_EQ(0, eventCount);
    wait(0.5f);
    EXPECT_EQ(1, eventCount);
}

TEST_F(BinTimelineTest, AStoppedSequenceDoesNotComplete) {
    SceneBuilder builder;
    builder.sequence("open", 1);
    builder.sequence("close", 3);
    builder.root("CCNode");
    show(builder);
    play("open");
    play("close");
    // After 2 seconds `open` would have ended, but `close` has taken its place. The second wait
    // likewise passes the 3 seconds of `close`, which has been stopped by then.
    wait(2);
    EXPECT_FALSE(hasCompleted);
    player().stopAllNodeAction();
    wait(2);
    EXPECT_FALSE(hasCompleted);
}

TEST_F(BinTimelineTest, PropertiesMoveToTheirStartDuringTheTween) {
    SceneBuilder builder;
    const SceneSequence open = builder.sequence("open", 1);
    builder.root("CCNode").animate(open, "rotation", {{0, degrees(90)}, {1, degrees(180)}});
    const Node* const root = show(builder);
    // The tween takes 1 second from the current 0 degrees to the first keyframe at 90, so half of
    // it gives 45. The sequence starts only then: 0.5 seconds into it, the rotation is 135.
    play("open", 1);
    wait(0.5f);
    EXPECT_EQ(45, root->getRotation());
    wait(1);
    EXPECT_EQ(135, root->getRotation());
}

TEST_F(BinTimelineTest, ANodesTracksRunApartFromThePlayer) {
    SceneBuilder builder;
    const SceneSequence open = builder.sequence("open", 1);
    const SceneSequence still = builder.sequence("still", 1);
    const SceneNode root = builder.root("CCNode").set("contentSize", size(200, 100));
    root.child("CCNode")
        .set("position", position(0, 0, PositionReferenceCorner::BottomLeft, PositionUnit::Percent,
                                  PositionUnit::Percent))
        .animate(open, "position", {{0.5f, position(0, 0)}, {1, position(50, 50)}})
        .animate(still, "position", {{0, position(0, 0)}});
    Node* const child = show(builder)->getChildren().front();

    Node* const other = Node::create();
    scene->addChild(other);
    // The track is taken from `child` but run on a node outside the scene that was read, without
    // playing the sequence. The last argument is an offset added to each position.
    other->runAction(player().getNodeAniByName("open", child, {10, 20}));
    wait(0.5f);
    // Before the first keyframe at 0.5 has passed, the node stays where it was, without the
    // offset.
    EXPECT_EQ(Vec2(), other->getPosition());
    wait(0.5f);
    // 50% of the original parent's 200 by 100 is (100, 50), and the offset (10, 20) is added to
    // that.
    EXPECT_EQ(Vec2(110, 70), other->getPosition());

    // There is no action for a track with a single keyframe, for an unknown sequence or for a node
    // without tracks in this scene.
    EXPECT_FALSE(player().getNodeAniByName("still", child, {}));
    EXPECT_FALSE(player().getNodeAniByName("none", child, {}));
    EXPECT_FALSE(player().getNodeAniByName("open", other, {}));
}

TEST_F(BinTimelineTest, SoundsHaveAPrefixAndAreReported) {
    // Only the prefixed file exists, so the plain name "tap.wav" cannot be found.
    folder.write("fx_tap.wav", "silence");
    SceneBuilder builder;
    const SceneSequence open = builder.sequence("open", 1);
    open.sound(0, "tap.wav");
    builder.root("CCNode");
    show(builder);
    int soundCount = 0;
    director->getEventDispatcher()->addCustomEventListener(
        "CCB_PLAY_SOUND", scene.get(),
        [&](engine::EventCustom* event) { soundCount += *event->getUserData<int>() > 0; });
    EngineConfig::setPushNotificationWhenCCBSoundPlayed(true);
    // Returns the running total, not the count of one call. The step is needed because a sound at
    // time 0 is played only once time moves on.
    const auto countAfterPlaying = [&](const std::string& prefix, bool isEnabled) {
        EngineConfig::setCcbEfxPrefix(prefix);
        EngineConfig::setCCBAudioEnable(isEnabled);
        play("open");
        step();
        return soundCount;
    };
    EXPECT_EQ(0, countAfterPlaying("fx_", false));
    EXPECT_EQ(0, countAfterPlaying("", true));
    EXPECT_EQ(1, countAfterPlaying("fx_", true));
    EngineConfig::setPushNotificationWhenCCBSoundPlayed(false);
    EngineConfig::setCcbEfxPrefix("");
}

}  // namespace
}  // namespace lumora
