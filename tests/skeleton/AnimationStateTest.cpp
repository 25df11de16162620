/*
 * Drives an AnimationState in chosen time steps and checks the pose it writes into the skeleton
 * and the notices it gives. Most cases use the arm skeleton, where "swing" turns the arm from 0 to
 * -90 degrees and "stretch" moves the hand from 10 to 20, both in one second, so expected values
 * follow from the time played. Time is advanced first, then applied to the skeleton, then notices
 * are taken. The last case applies an Animation directly to a pose, without tracks.
 */
#include "skeleton/AnimationState.h"

#include <cmath>

#include "skeleton/Skeleton.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

namespace {

class AnimationStateTest : public ::testing::Test {
protected:
    /// Advances by `dt` and returns the notifications, such as "0:swing" for a completion and "0!bang"
    /// for an event.
    std::string step(float dt) {
        // update() moves the time and apply() writes the pose, so both must run before the notices
        // and the pose are looked at. The loop then empties the queue, leaving nothing for the
        // next step.
        state_.update(dt);
        state_.apply(&skeleton_);
        std::string told;
        while (const auto notice = state_.takeNotice()) {
            const bool completion = notice->kind == AnimationState::Notice::Kind::Completion;
            told += (told.empty() ? "" : " ") + std::to_string(notice->track) + (completion ? ":" : "!") +
                    notice->name;
        }
        return told;
    }

    float armRotation() const { return skeleton_.getPose().bones[0].rotation; }
    float handPosition() const { return skeleton_.getPose().bones[1].position.x; }

    // The skeleton and the state are built from the data, so it must stay declared before them.
    engine::RefPtr<SkeletonData> data_ = readSkeleton(armSkeleton);
    Skeleton skeleton_{data_.get()};
    AnimationState state_{data_.get()};
};

}  // namespace

TEST_F(AnimationStateTest, PlaysOnceAndHoldsTheEnd) {
    ASSERT_TRUE(state_.setAnimation(0, "swing", false));
    EXPECT_EQ(step(0.5f), "");
    EXPECT_FLOAT_EQ(armRotation(), -45);
    // The time reaches 1.2 and passes the end at 1, which is told once. Later steps hold -90 and
    // stay silent.
    EXPECT_EQ(step(0.7f), "0:swing");
    EXPECT_EQ(step(5), "");
    EXPECT_FLOAT_EQ(armRotation(), -90);
    // Moving the time back makes the end reachable again, so the completion is told a second time.
    state_.setTrackTime(0, 0);
    step(0);
    EXPECT_FLOAT_EQ(armRotation(), 0);
    EXPECT_EQ(step(1), "0:swing") << "it plays again";
}

TEST_F(AnimationStateTest, LoopsTellEachPass) {
    state_.setAnimation(0, "swing", true);
    EXPECT_EQ(step(0.75f), "");
    EXPECT_EQ(step(0.75f), "0:swing");
    EXPECT_FLOAT_EQ(armRotation(), -45);
    EXPECT_EQ(step(0.25f), "");
    // The time goes from 1.75 to 101.75. Many passes end within this step, but a single completion
    // is told.
    EXPECT_EQ(step(100), "0:swing");

    // "instant" has no keys and so lasts 0 seconds. Looping it completes once per step, not
    // endlessly.
    state_.setAnimation(0, "instant", true);
    EXPECT_EQ(step(0.1f), "0:instant");
    EXPECT_EQ(step(0.1f), "0:instant");
}

TEST_F(AnimationStateTest, ReplacingAndClearingTellNothing) {
    state_.setAnimation(0, "swing", false);
    // Passes the end without taking the notice, unlike step(). The completion of "swing" must then
    // vanish when the track is replaced or cleared.
    state_.update(2);
    state_.setAnimation(0, "stretch", false);
    EXPECT_EQ(step(2), "0:stretch");

    state_.setAnimation(0, "swing", false);
    state_.update(2);
    state_.clearTracks();
    EXPECT_EQ(step(2), "");
}

TEST_F(AnimationStateTest, ClearingKeepsThePoseAndAnEmptyAnimationResetsIt) {
    state_.setAnimation(0, "swing", false);
    step(0.5f);
    state_.clearTracks();
    EXPECT_EQ(state_.getCurrent(0), nullptr);
    // With no track left, applying changes nothing and the arm stays at -45. An empty animation
    // does take the pose back to the setup, and it tells no completion.
    step(1);
    EXPECT_FLOAT_EQ(armRotation(), -45);

    state_.setEmptyAnimations(0);
    EXPECT_EQ(step(0), "");
    EXPECT_FLOAT_EQ(armRotation(), 0);
}

TEST_F(AnimationStateTest, ANewAnimationLeavesNothingOfTheOldOne) {
    state_.setAnimation(0, "swing", false);
    // Setting an animation also drops the queue. If the queued "swing" survived, the arm would
    // turn during the second after "stretch" ends.
    state_.addAnimation(0, "swing", false);
    step(0.5f);
    state_.setAnimation(0, "stretch", false);
    for (int second = 0; second < 2; second++) {
        step(1);
        EXPECT_FLOAT_EQ(armRotation(), 0);
        EXPECT_FLOAT_EQ(handPosition(), 20);
    }
}

TEST_F(AnimationStateTest, MixesFromTheShownPose) {
    state_.setAnimation(0, "swing", false);
    step(1);
    state_.setMix(1);
    state_.setAnimation(0, "stretch", false);
    step(0.5f);
    // Half of the mix has passed: the arm is halfway from -90 to 0. "stretch" alone would have the
    // hand at 15, and half of the way there from 10 is 12.5.
    EXPECT_FLOAT_EQ(armRotation(), -45);
    EXPECT_FLOAT_EQ(handPosition(), 12.5f);
    // This mix starts from the shown -45, so after half of its 0.5 seconds the arm is at -22.5.
    state_.setEmptyAnimation(0, 0.5f);
    step(0.25f);
    EXPECT_FLOAT_EQ(armRotation(), -22.5f);
    step(0.25f);
    EXPECT_FLOAT_EQ(armRotation(), 0);
}

TEST_F(AnimationStateTest, QueuedAnimationsFollowWithoutAGap) {
    state_.setAnimation(0, "swing", true);
    state_.addAnimation(0, "stretch", false);
    state_.addAnimation(0, "swing", false);
    // A looping animation gives way to the queue at the end of its pass. The 0.5 seconds beyond
    // that end carry over, so "stretch" starts at 0.5 and no time is lost.
    EXPECT_EQ(step(1.5f), "0:swing");
    EXPECT_EQ(state_.getCurrent(0)->name, "stretch");
    EXPECT_FLOAT_EQ(state_.getTrackTime(0), 0.5f);
    EXPECT_EQ(step(1), "0:stretch");
    EXPECT_FLOAT_EQ(armRotation(), -45);
    EXPECT_EQ(step(1), "0:swing");
    // "swing" ended half a second ago. An animation queued that late starts now and is not dated
    // back: the hand is at 15, not 20.
    state_.addAnimation(0, "stretch", false);
    step(0.5f);
    EXPECT_FLOAT_EQ(handPosition(), 15);
}

TEST_F(AnimationStateTest, TracksPlayTogether) {
    state_.setAnimation(0, "swing", false);
    state_.setAnimation(3, "stretch", false);
    EXPECT_EQ(step(1), "0:swing 3:stretch");
    EXPECT_FLOAT_EQ(armRotation(), -90);
    EXPECT_FLOAT_EQ(handPosition(), 20);
    // Track 0 still plays, and the hand returns to its setup position of 10. Clearing all tracks
    // would keep the pose instead.
    state_.clearTrack(3);
    step(0);
    EXPECT_FLOAT_EQ(handPosition(), 10);
}

TEST_F(AnimationStateTest, ChangesAttachmentsAndDrawOrderAndRaisesEvents) {
    using Order = std::vector<uint16_t>;
    state_.setAnimation(0, "change", true);
    EXPECT_EQ(step(0.25f), "0!begin");
    EXPECT_EQ(skeleton_.getAttachment(1)->name, "square");
    EXPECT_EQ(skeleton_.getPose().drawOrder, Order({0, 1}));
    EXPECT_EQ(step(0.35f), "0!middle");
    EXPECT_EQ(skeleton_.getAttachment(1)->name, "quarter");
    EXPECT_EQ(skeleton_.getPose().drawOrder, Order({1, 0}));
    EXPECT_EQ(step(0.3f), "");
    EXPECT_EQ(skeleton_.getAttachment(1), nullptr);
    // The time goes from 0.9 to 1.1, so the step crosses the loop: the event at 1 comes first,
    // then the completion, then the event at 0 of the new pass. At 0.1 no attachment key is
    // reached yet, so the setup's "square" is back.
    EXPECT_EQ(step(0.2f), "0!end 0:change 0!begin");
    EXPECT_EQ(skeleton_.getAttachment(1)->name, "square");
}

TEST_F(AnimationStateTest, IgnoresWhatDoesNotExist) {
    state_.setAnimation(0, "swing", false);
    EXPECT_FALSE(state_.setAnimation(0, "fly", false));
    EXPECT_FALSE(state_.setAnimation(-1, "swing", false));
    EXPECT_FALSE(state_.addAnimation(AnimationState::maxTracks, "swing", false));
    state_.clearTrack(7);
    // A time that is not a number must not spoil the track time. The next half second still ends
    // at -45, which also shows that the refused calls left "swing" playing.
    step(NAN);
    step(0.5f);
    EXPECT_FLOAT_EQ(armRotation(), -45);
}

TEST(AnimationTest, FollowsTheWayBetweenKeys) {
    const engine::RefPtr<SkeletonData> data = readSkeleton(R"(
        "bones": [{"name": "a", "position": [5, 0], "scale": [2, 2]}],
        "animations": [{"name": "x", "bones": [{"bone": "a",
            "rotation": [[1, 10, "stepped"], [2, 20], [3, 30]],
            "position": [[0, 0, 0, [0.5, 0, 0.5, 1]], [1, 100, 10]],
            "scale": [[0, 3, 0.5]]}]}])");
    const Animation& animation = data->animations[0];
    EXPECT_FLOAT_EQ(animation.duration, 3);

    const auto at = [&](float time) {
        // Starts from a fresh copy of the setup pose, so one time does not build on another.
        Pose pose = data->setupPose;
        animation.apply(time, &pose);
        return pose.bones[0];
    };
    // Before the first key its value holds, and after the last key the last value does. A stepped
    // key keeps 10 until time 2, and from there on the rotation is linear.
    EXPECT_FLOAT_EQ(at(0).rotation, 10);
    EXPECT_FLOAT_EQ(at(1.99f).rotation, 10);
    EXPECT_FLOAT_EQ(at(2.5f).rotation, 25);
    EXPECT_FLOAT_EQ(at(9).rotation, 30);
    // Scale keys multiply the setup: 2 * 3 = 6 and 2 * 0.5 = 1. Position keys are added to it, so
    // halfway along x is 5 + 50 = 55.
    EXPECT_EQ(at(0).scale, engine::Vec2(6, 1));

    EXPECT_NEAR(at(0.5f).position.x, 55, 0.1);
    EXPECT_NEAR(at(0.5f).position.y, 5, 0.1);
    // Slow at first, fast in the middle.
    EXPECT_LT(at(0.25f).position.x, 20);
    EXPECT_GT(at(0.75f).position.x, 90);
}

}  // namespace skeleton
