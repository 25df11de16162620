/*
 * Runs the custom actions on nodes in a stepped test scene and compares the positions they reach
 * with expected values. Sixty default steps make one second, so an action of one second ends on
 * the sixtieth step. The BeatBoss fixture adds a frame counter and a hit callback. Its tests
 * depend on the times that BeatBoss keeps for each id from one flight to the next, so the fixture
 * clears them when a test ends.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "Classes/effects/visual/actions/BeatBoss.h"
#include "Classes/effects/visual/actions/EfxShake.h"
#include "Classes/effects/visual/actions/Parabola.h"
#include "Classes/effects/visual/actions/SpiralAction.h"
#include "engine/base/WeakPtr.h"
#include "engine/math/Random.h"
#include "tests/engine/EngineTest.h"

namespace {

using namespace std::chrono_literals;
using engine::Node;
using engine::Vec2;

// Accepts a distance below 0.05, which absorbs the rounding of the expected values, and reports
// the actual position on failure.
MATCHER_P(IsAt, expected, "") {
    *result_listener << "is (" << arg->getPositionX() << ", " << arg->getPositionY() << ")";
    return arg->getPosition().distance(expected) < 0.05f;
}

class CustomActionsTest : public engine::EngineTest {
protected:
    /// Returns a new node in the scene that runs `action` from `position`.
    Node* run(Vec2 position, engine::Action* action) {
        Node* const node = Node::create();
        // The position is set before the action starts, since a shake must later return to where
        // its node stood.
        node->setPosition(position);
        scene->addChild(node);
        node->runAction(action);
        return node;
    }
};

// Angle and radius change evenly with time. In the second case 20 of 60 frames turn the node by a
// third of its quarter, from 90 to 60 degrees, while the radius shrinks from 90 to 70, which gives
// (70 cos 60, 70 sin 60) = (35, 60.62).
TEST_F(CustomActionsTest, ASpiralTurnsClockwiseOntoItsEndPoint) {
    struct Case {
        Vec2 start, afterAThird, end;
    };
    const Vec2 center(300, 500);
    const Case cases[] = {
        {{100, 0}, {0, -100}, {0, 100}},          // three quarters of a turn
        {{0, 90}, {35, 60.62f}, {30, 0}},         // a quarter, inwards
        {{-10, 10}, {27.32f, 7.32f}, {-40, 40}},  // in line with the end: a whole turn
        {{90, 0}, {-30, -51.96f}, {0, 0}},        // into the centre
        {{0, 0}, {25.98f, -15}, {0, 90}},         // out of the centre
    };
    for (const Case& each : cases) {
        // The action is created with the end point and the centre, and its reverse is what leads
        // from the node's own place to that end.
        const Node* const node =
            run(center + each.start, SpiralAction::create(1, center + each.end, center)->reverse());
        step(20);
        EXPECT_THAT(node, IsAt(center + each.afterAThird));
        // One frame before the end the node must already be close. The longest last step, six
        // degrees at a radius of about 90, is some 9.5 units, so the limit of 12 catches a jump
        // onto the end point.
        step(39);
        EXPECT_LT(node->getPosition().distance(center + each.end), 12);
        step();
        EXPECT_EQ(node->getPosition(), center + each.end);
    }
}

// The start angle of 45.9 degrees counts as 45. After a quarter of the time the node has turned 90
// degrees clockwise and lost a quarter of its radius, so it is at -45 degrees and 75 units: 75 *
// 0.7071 = 53.03. Turning from 45.9 would miss that by more than a unit.
TEST_F(CustomActionsTest, TheInwardSpiralMakesOneTurnFromAWholeDegree) {
    const Node* const node =
        run(Vec2(100, 0).rotated(engine::degreesToRadians(45.9f)), SpiralActionNew::create(1, {}));
    step(15);
    EXPECT_THAT(node, IsAt(Vec2(53.03f, -53.03f)));
    step(45);
    EXPECT_THAT(node, IsAt(Vec2()));
}

TEST_F(CustomActionsTest, AShakeGrowsAndEndsWhereItBegan) {
    const Vec2 home(12.3f, 45.6f);
    const Node* const node = run(home, EfxShake::create(1, 10));
    float widest = 0;
    for (int frame = 1; frame < 60; frame++) {
        step();
        const Vec2 offset = node->getPosition() - home;
        // Keeps the largest offset so far on either axis. It may be held against the limit of the
        // current frame because that limit only grows, from 10 / 60 on the first frame.
        widest = std::max({widest, std::abs(offset.x), std::abs(offset.y)});
        EXPECT_LE(widest, 10.001f * static_cast<float>(frame) / 60);
    }
    EXPECT_GT(widest, 5);
    step();
    EXPECT_EQ(node->getPosition(), home);
}

TEST_F(CustomActionsTest, AShakeMovesAtItsIntervalAndGoesHomeWhenStopped) {
    // The interval counts frames: 2 moves the node on every second frame, -1 on each frame and 0
    // only once.
    for (const auto& [interval, expected] : {std::pair{2, "x.x.x."}, {-1, "xxxxxx"}, {0, "x....."}}) {
        EfxShake* const shake = EfxShake::createWithStrength(1000, 18, 0, interval);
        // With scaling the offset would grow over the 1000 seconds. Six frames in it would be at
        // most 18 * 0.1 / 1000 = 0.0018, below the 0.01 that counts as a move here.
        shake->setProgressScaling(false);
        Node* const node = run({}, shake);
        std::string moves;
        for (int frame = 0; frame < 6; frame++) {
            const Vec2 before = node->getPosition();
            step();
            moves += before.distance(node->getPosition()) > 0.01f ? 'x' : '.';
            EXPECT_EQ(node->getPositionY(), 0);
        }
        EXPECT_EQ(moves, expected);
        node->stopAllActions();
        EXPECT_EQ(node->getPosition(), Vec2());
    }
}

// One second at 120 frames must give about 60 moves, as it would at 60 frames.
TEST_F(CustomActionsTest, AShakeTremblesNoFasterOnAFastDisplay) {
    const Node* const node = run({}, EfxShake::create(1000, 1000));
    int moves = 0;
    for (int frame = 0; frame < 120; frame++) {
        const Vec2 before = node->getPosition();
        step(1, 1.0f / 120);
        moves += before != node->getPosition();
    }
    EXPECT_NEAR(moves, 60, 1);
}

// The arguments are start, speed, angle in degrees and gravity. After one second x is 10 + 200 cos
// 30 = 183.21 and y is 20 + 100 - 50 = 70; after three seconds y is 20 + 300 - 450 = -130.
TEST_F(CustomActionsTest, AParabolaRisesAndFalls) {
    const Node* const node = run({}, Parabola::create({10, 20}, 200, 30, 100));
    step(60);
    EXPECT_THAT(node, IsAt(Vec2(183.21f, 70)));
    step(120);
    EXPECT_THAT(node, IsAt(Vec2(529.62f, -130)));
}

TEST_F(CustomActionsTest, AnArcIsLiftedAndTilted) {
    const Node* const node = run({}, ParabolaTo::create(1, {}, {400, 0}, 100, 60));
    step(30);
    // The tilt shows in x, which is 162.5 at half time and not the 200 of an upright arc.
    EXPECT_THAT(node, IsAt(Vec2(162.5f, 131.25f)));
    step(30);
    EXPECT_THAT(node, IsAt(Vec2(400, 0)));
}

class BeatBossTest : public CustomActionsTest {
protected:
    static constexpr Vec2 from{100, 100};
    static constexpr Vec2 monster{400, 600};

    // The times outlive the fixture. Each id used by a test must be cleared here, or the first
    // piece of a later test could count as a late one.
    ~BeatBossTest() override {
        BeatBoss::clearTimeCache(1);
        BeatBoss::clearTimeCache(2);
    }

    Node* fly(int64_t id, Vec2 to = monster) {
        return run(from, BeatBoss::create(from, to, id, [this](const Vec2& start) {
                       hitFrames.push_back(frame);
                       dashStart = start;
                   }));
    }
    // The counter advances after the step, so a callback that runs within the step records the
    // number of the frame under way, counted from 1.
    void play(int frames) {
        for (int i = 0; i < frames; i++, frame++)
            step();
    }

    int frame = 1;
    std::vector<int> hitFrames;
    Vec2 dashStart;
};

// The checks fall between the phases. Frame 15 is 0.25 seconds, just before the shortest rise
// ends, and frame 22 is 0.37 seconds, after the longest rise of 0.31 but before the earliest hit
// at 0.41.
TEST_F(BeatBossTest, ThePieceRisesDashesHitsOnceAndFallsAway) {
    const Node* const piece = fly(1);
    play(15);
    EXPECT_NEAR(piece->getPositionX(), from.x, 0.01f);
    EXPECT_GT(piece->getPositionY(), from.y + 160);
    EXPECT_EQ(piece->getLocalZOrder(), 101);
    play(7);
    EXPECT_GT(piece->getPositionX(), from.x + 30);
    EXPECT_EQ(piece->getOpacity(), 200);

    play(100);
    // The rise takes 0.26 to 0.31 seconds, and a first dash 0.15 to 0.225.
    EXPECT_THAT(hitFrames, testing::ElementsAre(testing::AllOf(testing::Ge(25), testing::Le(34))));
    EXPECT_EQ(dashStart.x, from.x);
    EXPECT_NEAR(dashStart.y, from.y + 204, 37);
    EXPECT_EQ(piece->getOpacity(), 255);
    EXPECT_EQ(piece->getLocalZOrder(), 102);
    EXPECT_FLOAT_EQ(piece->getScale(), 1.6f);
    EXPECT_LT(piece->getPositionY(), 0);
}

TEST_F(BeatBossTest, PiecesAtOneMonsterArriveInTurnEvenIfTheClockIsSetBack) {
    for (int i = 0; i < 8; i++)
        fly(1);
    play(20);
    clock.setWallTime(FakeClock::start - 1h);
    // The 90 frames played suffice for all hits: the first comes by frame 34, and seven gaps of at
    // most 8 frames add 56.
    play(70);
    ASSERT_EQ(hitFrames.size(), 8u);
    for (size_t i = 1; i < hitFrames.size(); i++)
        EXPECT_THAT(hitFrames[i] - hitFrames[i - 1], testing::AnyOf(7, 8));
}

TEST_F(BeatBossTest, OnlyTheSameMonstersEarlierPiecesCount) {
    // Returns the frames from launch to hit. It reads the last recorded hit, so the piece must
    // arrive within the 60 frames played.
    const auto framesOfFlight = [&](int64_t id) {
        const int start = frame;
        fly(id);
        play(60);
        return hitFrames.back() - start;
    };
    EXPECT_GE(framesOfFlight(1), 24);
    EXPECT_LE(framesOfFlight(1), 23) << "a late piece dashes in 0.06 seconds";
    EXPECT_GE(framesOfFlight(2), 24);
    BeatBoss::clearTimeCache(1);
    EXPECT_GE(framesOfFlight(1), 24);
}

TEST_F(BeatBossTest, ADashOfNoLengthArrivesToo) {
    // The same seed gives the second flight the same top as the first.
    engine::seedRandom(5);
    fly(1);
    play(40);
    engine::seedRandom(5);
    // The target is the very point where the dash starts, so anything divided by the length of the
    // way would no longer be finite.
    const Node* const piece = fly(2, dashStart);
    play(40);
    EXPECT_EQ(hitFrames.size(), 2u);
    EXPECT_TRUE(std::isfinite(piece->getPositionY()));
}

TEST_F(BeatBossTest, TheCallbackMayRemoveThePiece) {
    // The pointer is declared before the action because the callback captures it by reference and
    // reads it only at the hit. Being weak, it turns empty once the node is destroyed in the
    // middle of its own action.
    engine::WeakPtr<Node> piece;
    piece = run(from, BeatBoss::create(from, monster, 1, [&](const Vec2&) { piece->removeFromParent(); }));
    play(40);
    EXPECT_FALSE(piece);
}

}  // namespace
