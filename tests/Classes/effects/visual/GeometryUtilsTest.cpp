/*
 * Checks the geometry helpers against figures small enough to work out by hand: angles, triangles,
 * lines, segments and circles, then the conversions between physics and screen coordinates, random
 * integers and touches. Most of these are static functions that need no scene. The last test does
 * need one: it reads a node from a built scene file and follows the callbacks of its timeline.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "Classes/effects/visual/geometry/KelmCCBNode.h"
#include "Classes/effects/visual/geometry/KelmCommonUtils.h"
#include "Classes/effects/visual/geometry/KelmMathUtils.h"
#include "Classes/effects/visual/geometry/KelmMathUtils_Line.h"
#include "Classes/effects/visual/geometry/KelmMathUtils_round.h"
#include "engine/events/Touch.h"
#include "tests/Classes/ScreenTest.h"

namespace {

using engine::Vec2;
using Common = KelmCommonUtils;
using Line = KelmMathUtils_Line;
using Math = KelmMathUtils;

// The point that the intersection functions return when there is no intersection. It is compared
// like any other result.
constexpr Vec2 none{99999, 99999};

// Returns an assertion result instead of a bool so that a failure prints both points.
testing::AssertionResult isNear(Vec2 actual, Vec2 expected) {
    return testing::AssertionResult(actual.distance(expected) < 0.01f)
           << "(" << actual.x << ", " << actual.y << ") for (" << expected.x << ", " << expected.y << ")";
}

// Makes the scene reader create a KelmCCBNode wherever a file names the class under which this
// loader is registered.
class NodeClassLoader : public lumora::NodeLoader {
    engine::Node* createNode(engine::Node*, lumora::ORVReader*) override {
        return engine::create<KelmCCBNode>();
    }
};

using GeometryUtilsTest = ScreenTest;

TEST_F(GeometryUtilsTest, AnglesAreFoldedIntoTheirRanges) {
    // The columns are the angle and its expected value in 0 to 360, in -180 to 180 and without a
    // sign. Both ends of the first range occur: 720 gives 360, while -360 gives 0. Near 3.6e17
    // neighbouring doubles are 64 apart, so the last angle is exact, but taking off 360 again and
    // again would neither stay exact nor finish in reasonable time.
    const double cases[][4] = {{720, 360, 0, 0},    {270, 270, -90, 90}, {180, 180, 180, 180},
                               {-30, 330, -30, 30}, {-360, 0, 0, 0},     {3.6e17 + 64, 64, 64, 64}};
    for (const auto& [angle, positive, signedAngle, unsignedAngle] : cases) {
        EXPECT_EQ(Math::angleTo0_360(angle), positive);
        EXPECT_EQ(Math::angleTo_180_180(angle), signedAngle);
        EXPECT_EQ(Math::angleOrSupplementaryAngle(angle), unsignedAngle);
    }
    // The functions take and return degrees: the cosine of 60 is 0.5, whose arcsine is 30.
    EXPECT_NEAR(Math::asin(Math::cos(60)), 30, 1e-9);
    EXPECT_NEAR(Math::acos(Math::tan(45) / 2), 60, 1e-9);
}

// The tolerance lies between one and two units below the short edge. The loop walks along the long
// slanted edge, where rounding could put a point just outside.
TEST_F(GeometryUtilsTest, ATriangleHoldsItsEdgesAndALittleMore) {
    const Vec2 a(0, 0), b(4, 0), c(0, 300);
    EXPECT_EQ(Math::areaOfTriangle(a, b, c), 600);
    EXPECT_TRUE(Math::isPointInTriangle({2, -1}, a, b, c));
    EXPECT_FALSE(Math::isPointInTriangle({2, -2}, a, b, c));
    for (int i = 0; i <= 100; i++)
        EXPECT_TRUE(Math::isPointInTriangle(b.lerp(c, static_cast<float>(i) / 100), a, b, c)) << i;
}

TEST_F(GeometryUtilsTest, MeanAndSpread) {
    EXPECT_EQ(Math::getAvg({1, 2, 3, 4}), 2.5f);
    // The result is the square root of the mean squared deviation: (2.25 + 0.25 + 0.25 + 2.25) / 4
    // = 1.25 before the root. An empty list gives 0 instead of a division by zero.
    EXPECT_FLOAT_EQ(Math::getVariance({1, 2, 3, 4}), std::sqrt(1.25f));
    EXPECT_EQ(Math::getVariance({}), 0);
}

TEST_F(GeometryUtilsTest, FindsTheNearestPointOfALineAndOfASegment) {
    KelmMathUtils_Line_PointInfo toLine;
    // The line through (0, 2) at 45 degrees is y = x + 2, so the foot for (4, 2) is (2, 4). The
    // offset points from the foot to the point.
    Line::create({0, 2}, 45.0)->getPointInfo(toLine, {4, 2});
    EXPECT_TRUE(isNear(toLine.foot, {2, 4}));
    EXPECT_TRUE(isNear(toLine.offset, {2, -2}));
    EXPECT_NEAR(toLine.distance, std::sqrt(8), 1e-4);

    struct Case {
        Vec2 p, a, b, nearest;
        bool onSegment;
    };
    // The first two segments are vertical and horizontal, where a slope would be infinite or zero.
    // For the last two the foot lies beyond an end, so the nearest point is that end and onSegment
    // is false.
    const Case cases[] = {{{7.3f, 5}, {0.1f, 9}, {0.1f, 0}, {0.1f, 5}, true},
                          {{3, -7.3f}, {0, 0.1f}, {9, 0.1f}, {3, 0.1f}, true},
                          {{-1, -5}, {0, 0}, {4, 4}, {0, 0}, false},
                          {{9, 4}, {0, 0}, {4, 4}, {4, 4}, false}};
    for (const Case& each : cases) {
        KelmMathUtils_Line_Segments_PointInfo info;
        Line::getPointWithLineSegments(info, each.p, each.a, each.b);
        EXPECT_TRUE(isNear(info.point, each.nearest));
        EXPECT_TRUE(isNear(info.offset, each.p - each.nearest));
        EXPECT_NEAR(info.distance, each.p.distance(each.nearest), 1e-4);
        EXPECT_EQ(info.onSegment, each.onSegment);
    }
}

TEST_F(GeometryUtilsTest, SegmentsCrossTouchOverlapOrMiss) {
    struct Case {
        Vec2 first[2], second[2];
        Vec2 intersection, crossing;
    };
    // The two functions agree except for segments that overlap on one line. For (0, 0)-(4, 4) and
    // (2, 2)-(6, 6) they return different ends of the shared part, hence two expected columns.
    const Case cases[] = {
        {{{0, 0}, {8, 4}}, {{1, 2}, {3, 0}}, {2, 1}, {2, 1}},
        {{{0, 0}, {4, 0}}, {{2, 0}, {2, 5}}, {2, 0}, {2, 0}},
        {{{2, 0}, {2, 5}}, {{0, 0}, {4, 0}}, {2, 0}, {2, 0}},
        {{{0, 0}, {4, 0}}, {{2, 1}, {2, 5}}, none, none},
        {{{2, 1}, {2, 5}}, {{0, 0}, {4, 0}}, none, none},
        {{{0, 0}, {4, 4}}, {{0, 1}, {4, 5}}, none, none},
        {{{0, 0}, {4, 4}}, {{2, 2}, {6, 6}}, {4, 4}, {2, 2}},
        {{{1, 2}, {1, 0}}, {{1, 2}, {1, 6}}, {1, 2}, {1, 2}},
        {{{1, 0}, {1, 1}}, {{1, 2}, {1, 6}}, none, none},
    };
    for (const auto& [first, second, intersection, crossing] : cases) {
        // The argument orders differ: getIntersection takes both starts and then both ends,
        // ab_cross_cd takes one segment after the other.
        EXPECT_TRUE(isNear(Line::getIntersection(first[0], second[0], first[1], second[1]), intersection));
        EXPECT_TRUE(isNear(Line::ab_cross_cd(first[0], first[1], second[0], second[1]), crossing));
    }
}

TEST_F(GeometryUtilsTest, AWayMeetsACircleAtItsNearSide) {
    // At y = 13 the way passes 3 above the centre of a circle of radius 5, so it cuts at 10 - 4
    // and 10 + 4, and the cut nearer to the start is expected. At 15 it only touches, at 16 it
    // misses, and the last way stops at x = 5, short of the circle.
    const Vec2 cases[][3] = {{{0, 13}, {30, 13}, {6, 13}},
                             {{30, 13}, {0, 13}, {14, 13}},
                             {{0, 15}, {30, 15}, {10, 15}},
                             {{0, 16}, {30, 16}, none},
                             {{0, 13}, {5, 13}, none}};
    for (const auto& [from, to, expected] : cases)
        EXPECT_TRUE(isNear(KelmMathUtils_round::getIntersection(5, {10, 10}, from, to), expected));

    KelmMathUtils_Round_LineInfo info;
    // An endless line yields both cuts, here with the larger x first; the comparison is exact and
    // depends on that order.
    KelmMathUtils_round::create(5, {10, 10})->getLineInfo(info, Line::create({0, 13}, Vec2(1, 13)));
    EXPECT_EQ(info.kind, KelmMathUtils_Round_LineInfo::Kind::TwoPoints);
    EXPECT_EQ(info.points, (std::vector<Vec2>{{14, 13}, {6, 13}}));
}

TEST_F(GeometryUtilsTest, ConvertsBetweenPhysicsAndTheScreen) {
    EXPECT_TRUE(isNear(Common::getUIPos(1000, 100), {1177.12f, 252.29f}));
    EXPECT_TRUE(isNear({Common::getPhyPosX(1177.117f), Common::getPhyPosY(252.288f)}, {1000, 100}));
    // Both coordinates are divided by 1.4001 and y changes its sign: 1400.1 / 1.4001 = 1000 and
    // 784.056 / 1.4001 = 560.
    EXPECT_TRUE(isNear(Common::getHoleUIPosInTable({1400.1f, -784.056f}), {1000, 560}));
}

TEST_F(GeometryUtilsTest, RandomIntegersCoverTheirRange) {
    std::set<int> drawn;
    // Both bounds belong to the range. With 200 even draws from four values, missing one is
    // practically impossible.
    for (int i = 0; i < 200; i++)
        drawn.insert(Common::randInt(-1, 2));
    EXPECT_EQ(drawn, (std::set<int>{-1, 0, 1, 2}));
}

TEST_F(GeometryUtilsTest, ATouchIsTestedInTheNodesOwnSpace) {
    engine::Node* const node = engine::Node::create();
    node->setContentSize({20, 10});
    node->setPosition(100, 100);
    const auto finger = engine::adopt(new engine::Touch(0));
    // In the node's space this is (19, 9), inside its size of 20 by 10; the second location
    // becomes (19, 11), above its top edge.
    finger->setLocation({119, 109});
    EXPECT_TRUE(Common::isTouchInNode(finger.get(), node));
    finger->setLocation({119, 111});
    EXPECT_FALSE(Common::isTouchInNode(finger.get(), node));
}

TEST_F(GeometryUtilsTest, ASceneNodeCallsBackAfterTheLatestRunOfATimeline) {
    // The loader must be registered before the file is read, as the reader creates the root by its
    // class name.
    library->registerNodeLoader("KelmCCBNode", engine::adopt(new NodeClassLoader()).get());
    lumora::SceneBuilder file;
    const lumora::SceneNode root = file.root("KelmCCBNode");
    addWalk(file.sequence("walk", 0.5f), root, 0.5f);
    auto* const node = dynamic_cast<KelmCCBNode*>(scenes.read(file));
    ASSERT_TRUE(node);
    scene->addChild(node);
    node->playAnimation("walk");
    KelmCCBNode::setChildAnimationManager(reader.get(), node);

    Names calls;
    node->playAnimationWithNameAndCallback("walk", [&] { calls.emplace_back("first"); });
    step(20);
    node->playAnimationWithNameAndCallback("walk", [&] { calls.emplace_back("second"); });
    // The timeline lasts 30 frames. The first run would have ended 10 frames after the restart, so
    // its callback would show up within these 28 steps; the second run ends within the next four.
    step(28);
    EXPECT_EQ(calls, Names{});
    step(4);
    EXPECT_EQ(calls, Names{"second"});
    EXPECT_FLOAT_EQ(node->getPositionX(), 30);
}

}  // namespace
