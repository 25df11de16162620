/*
 * Plays animation files on a plain node and checks its position, rotation, opacity and scale at
 * chosen times. The fixture keeps the node in the running scene so that `wait()` advances its
 * actions, and `load()` writes a scene as an animation file and reads it back. Other tests cover
 * the action that moves a node along a list of points, and files that cannot be used or lack
 * something.
 */
#include "lumora/timeline/LumoraAnim.h"

#include "engine/actions/Action.h"
#include "engine/actions/ActionEase.h"
#include "lumora/actions/BezierEqualPointsAction.h"
#include "tests/lumora/TimelineTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Node;
using engine::Vec2;

class LumoraAnimTest : public TimelineTest {
protected:
    LumoraAnimTest() { scene->addChild(node.get()); }

    // The file is saved under one extension and requested under another, so each use also shows
    // that the loader puts in its own. A second call overwrites the first file.
    engine::RefPtr<LumoraAnim> load(const SceneBuilder& builder) {
        save("fly.orvanim", builder);
        return LumoraAnim::createFromAnimFile("fly.any");
    }

    const engine::RefPtr<Node> node = Node::create();
};

TEST_F(LumoraAnimTest, ThePathLeadsFromStartToEnd) {
    SceneBuilder builder;
    const SceneSequence fly = builder.sequence("fly", 1);
    // The path runs straight to (60, 10) in the first quarter, then over the peak (85, 35) to
    // (110, 10) until 0.75. It is 100 units from start to end and has a detour to its left.
    builder.root("CCNode")
        .set("position", position(10, 10))
        .set("opacity", byte(200))
        .animate(fly, "position",
                 {{0, position(10, 10)},
                  {0.25f, position(60, 10), EasingType::Linear, {{60, 10}, {85, 35}, {110, 10}}},
                  {0.75f, position(110, 10)}})
        .animate(fly, "opacity", {{0.5f, byte(100)}})
        .animate(fly, "scale", {{0, scaleLock(1, 1)}, {1, scaleLock(3.5f, 2.5f)}});
    const engine::RefPtr<LumoraAnim> animation = load(builder);
    EXPECT_EQ(Vec2(10, 10), animation->getStartPosition());
    EXPECT_EQ(Vec2(110, 10), animation->getEndPosition());

    // The new path is rotated 90 degrees to the left and is twice as long.
    animation->setStartPosition({0, 0});
    // The path's 100 units to the right become 200 units upwards. Each offset (x, y) from the
    // start turns into (-2y, 2x).
    animation->setEndPosition({0, 200});
    node->runAction(animation->getAction(true));
    const auto expectAt = [&](float x, float y) {
        EXPECT_NEAR(x, node->getPositionX(), 0.001f);
        EXPECT_NEAR(y, node->getPositionY(), 0.001f);
    };
    wait(0.125f);
    expectAt(0, 50);
    wait(0.125f);
    expectAt(0, 100);
    wait(0.125f);
    // After 0.375 a quarter of the second part is done, halfway up to the peak, at (72.5, 22.5).
    // Its offset (62.5, 12.5) from the start becomes (-25, 125).
    expectAt(-25, 125);
    // Rotation counts clockwise from facing right, so up to the left, 135 degrees
    // counterclockwise, is -135.
    EXPECT_NEAR(-135, node->getRotation(), 0.001f) << "it flies up to the left";
    wait(0.375f);
    expectAt(0, 200);
    wait(0.25f);
    EXPECT_EQ(100, node->getOpacity());
    // The last key asks for 3.5 by 2.5, and the node is expected to end with the whole parts.
    EXPECT_EQ(Vec2(3, 2), Vec2(node->getScaleX(), node->getScaleY()));
}

TEST_F(LumoraAnimTest, AFigureFacesAlongItsPathHoweverSlowItIs) {
    const std::vector<Vec2> path = {{0, 0}, {100, 0}, {333.3f, 777.7f}};
    // The last leg leads 233.3 to the right and 777.7 up, which is 73.3 degrees counterclockwise.
    const float lastAngle = -73.3f;
    // The angle is expected in the parent's coordinates, so turning the parent must not change it.
    node->getParent()->setRotation(90);
    // The easing makes the last steps tiny: one frame before the end, only (1/128)^5 of the way is
    // left. A direction taken from such small moves could be lost to rounding, yet the angle has
    // to hold.
    node->runAction(engine::EaseQuinticOut::create(BezierEqualPointsAction::create(1, path, true)));
    for (int frame = 1; frame <= 128; ++frame) {
        // 1/128 is exact in binary, so 128 frames add up to exactly 1 second and the action ends
        // in the last one.
        wait(1 / 128.0f);
        EXPECT_NEAR(node->getPositionX() < 100 ? 0 : lastAngle, node->getRotation(), 0.1f) << frame;
    }
    EXPECT_EQ(path.back(), node->getPosition());

    // Clears the angle left by the first run, which would otherwise satisfy the check below.
    node->setRotation(0);
    node->runAction(BezierEqualPointsAction::create(1, path, true));
    wait(1);
    // The single step goes straight from start to end, a direction of about -66.8 degrees. The
    // node has to take the angle of the last leg instead.
    EXPECT_NEAR(lastAngle, node->getRotation(), 0.1f) << "in a single frame";
}

TEST_F(LumoraAnimTest, AFileWithoutAnimationIsRefused) {
    SceneBuilder still;
    // There is a sequence, but no property is animated in it.
    still.sequence("still", 1);
    still.root("CCNode");
    folder.write("broken.orvanim", "not a scene");
    EXPECT_FALSE(load(still));
    EXPECT_FALSE(LumoraAnim::createFromAnimFile("broken"));
    EXPECT_FALSE(LumoraAnim::createFromAnimFile("missing"));
}

TEST_F(LumoraAnimTest, WhatAFileLacksFailsAnAssertion) {
    SceneBuilder builder;
    const SceneSequence fade = builder.sequence("fade", 1);
    builder.root("CCNode").animate(fade, "opacity", {{0, byte(255)}, {1, byte(5)}});
    node->runAction(load(builder)->getAction(false));
    wait(1);
    EXPECT_EQ(5, node->getOpacity()) << "it plays without a path";
    EXPECT_NE(std::string::npos, log.text().find("(init, "));
    EXPECT_NE(std::string::npos, log.text().find("LumoraAnim.cpp"));
    // The log keeps its text between these calls, so this has to be checked before the file with
    // two sequences adds its message.
    EXPECT_EQ(std::string::npos, log.text().find("(_loadAnimFile, "));

    // The builder still holds "fade", so the file now has two sequences where the loader expects
    // one.
    builder.sequence("one too many", 1);
    save("two.orvanim", builder);
    LumoraAnim::createFromAnimFile("two");
    EXPECT_NE(std::string::npos, log.text().find("(_loadAnimFile, "));
}

}  // namespace
}  // namespace lumora
