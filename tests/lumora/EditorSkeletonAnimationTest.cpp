/*
 * Steps a skeleton node frame by frame and compares the rotation of its first bone with the angle
 * for the time reached. The animation "swing" turns evenly from 0 to -90 degrees, and 60 steps
 * make one second, so 15 steps add -22.5 degrees.
 */
#include "lumora/nodes/EditorSkeletonAnimation.h"

#include "lumora/actions/SpineAction.h"
#include "tests/engine/EngineTest.h"
#include "tests/skeleton/SkeletonFixture.h"

namespace lumora {
namespace {

/// An arm that the animation "swing" rotates by -90 degrees in one second.
class EditorSkeletonAnimationTest : public engine::EngineTest {
protected:
    EditorSkeletonAnimationTest() { scene->addChild(node); }

    float getRotation() const { return node->getSkeleton().getPose().bones[0].rotation; }

    EditorSkeletonAnimation* const node =
        EditorSkeletonAnimation::createWithData(skeleton::readSkeleton(skeleton::armSkeleton).get());
};

TEST_F(EditorSkeletonAnimationTest, StandsAtTheTimeOfItsFrame) {
    // Without looping, time 3 stops at the end; with it, 1.25 wraps to 0.25, which is -22.5
    // degrees.
    const struct {
        SkeletonFrame frame;
        float rotation;
    } cases[] = {
        {{"swing", 0.5f, false}, -45}, {{"swing", 3, false}, -90}, {{"swing", 1.25f, true}, -22.5f},
        {{"swing", -1, true}, 0},      {{"missing", 1, true}, 0},
    };
    for (const auto& [frame, rotation] : cases) {
        // Starts each case from -67.5 degrees, so a frame that had no effect would show.
        node->setFrame({"swing", 0.75f, false});
        node->setFrame(frame);
        step(5);
        EXPECT_NEAR(rotation, getRotation(), 0.01f) << frame.animation << " " << frame.time;
    }
}

TEST_F(EditorSkeletonAnimationTest, PlaysFromItsFrameAndGoesBackToIt) {
    node->setFrame({"swing", 0.5f, false});
    node->setAutoPlay(true);
    step(15);
    EXPECT_NEAR(-67.5f, getRotation(), 2);
    node->setAutoPlay(false);
    step(15);
    EXPECT_NEAR(-45, getRotation(), 0.01f);
}

TEST_F(EditorSkeletonAnimationTest, ActionPlaysForItsTime) {
    node->runAction(SpineAction::create(0.5f, {"swing", 0, true}));
    step(20);
    EXPECT_NEAR(-30, getRotation(), 3);
    // 35 steps exceed the half second, so the action has ended and cleared pose and track.
    step(15);
    EXPECT_EQ(0, getRotation());
    EXPECT_FALSE(node->getState().getCurrent(0));
}

}  // namespace
}  // namespace lumora
