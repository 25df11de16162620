/*
 * Checks the level screen around the board: the goal tip at the start, the layers for effects, the
 * shakes, the background and the echo of the move counter. Each test opens a level, sets off one
 * of these and steps the stage while it reads positions or weak pointers. The shakes move the
 * whole screen node, so its position shows their reach and has to return to the origin. The
 * background test repeats its check for several screen shapes, with a margin wide enough for the
 * strongest shake.
 */
#include "Classes/UI/level/LyGame.h"

#include <algorithm>

#include "Classes/UI/level/LyGameTip.h"
#include "Classes/board/CellGoal.h"
#include "engine/label/Label.h"
#include "engine/sprite/Sprite.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/FindNodes.h"
#include "tests/tools/Picture.h"

namespace {

using engine::Vec2;

class LyGameTest : public BoardTest {
protected:
    static LyGame* screen() { return LyGame::getRunning(); }

    /// Returns how far the screen strays from the origin along each axis within a second.
    Vec2 measureShake() {
        // Keeps the largest distance of 60 frames for each axis, regardless of direction. The
        // shake must have been started before the call, and it should be over afterwards, because
        // the tests then expect the screen at the origin.
        Vec2 reach;
        for (int frame = 0; frame < 60; frame++) {
            stage.step();
            const Vec2 position = screen()->getPosition();
            reach = {std::max(reach.x, std::abs(position.x)), std::max(reach.y, std::abs(position.y))};
        }
        return reach;
    }
};

TEST_F(LyGameTest, TheGoalTipBlocksInputUntilItHasPassedAndThenLeaves) {
    level.open(content::parseLevel("goals: 7 red; r r"));
    // A weak pointer becomes null when the tip is destroyed, which lets the test see the removal
    // without keeping the tip alive.
    const engine::WeakPtr tip(findNode<LyGameTip>(screen()));
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->getMember<CellGoal>("lyGoal1")->getShownCount(), 7);
    EXPECT_FALSE(tip->getByName("lyGoal2")->isVisible());

    // Input is still blocked 0.1 s before the entry animation ends. It is open 0.5 s after the
    // end, while the tip still exists, and the tip has gone 0.2 s later.
    wait(tip->iAnimTime("in") - 0.1f);
    EXPECT_FALSE(canInput());
    wait(0.6f);
    EXPECT_TRUE(canInput());
    EXPECT_TRUE(tip);
    wait(0.2f);
    EXPECT_FALSE(tip);
}

TEST_F(LyGameTest, EffectsLieOverTheirCellsOnBoardsOfAnySize) {
    // The boards are the two extremes: a single row of two cells, and nine columns by nine rows.
    for (const char* const board : {"r r", "r r r r r r r r r / r / r / r / r / r / r / r / r"}) {
        start(board);
        const Vec2 cell = map().getGridPosition({1, 0});
        for (const engine::Node* const layer :
             {screen()->getLyEfxBehind(), screen()->getLyScore(), screen()->getLyEfx(),
              screen()->getLyEfxFront(), screen()->getLyEfxCollectFront()})
            EXPECT_EQ(layer->convertToWorldSpace(cell), level.getWorldPoint({1, 0}));
    }
}

TEST_F(LyGameTest, OnlyASmallShakeStartsDuringAnotherAndAllEndAtHome) {
    start("r r");
    // The first call wins and the other two are ignored. The vertical shake alone gives no
    // movement along x and about 15 along y.
    screen()->tilemapShakeV();
    screen()->tilemapShakeH();
    screen()->tilemapShake();
    const Vec2 vertical = measureShake();
    EXPECT_EQ(vertical.x, 0);
    EXPECT_NEAR(vertical.y, 15, 1);

    screen()->tilemapShakeV();
    // The vertical shake does not move x, so any reach along x proves that the small one has
    // started as well.
    screen()->tilemapShakeSmall();
    EXPECT_GT(measureShake().x, 0);
    EXPECT_EQ(screen()->getPosition(), Vec2());

    screen()->tilemapShake();
    screen()->tilemapShakeBig();
    EXPECT_GT(measureShake().x, 10) << "a medium shake blocks no other";
    EXPECT_EQ(screen()->getPosition(), Vec2());
}

class LevelBackgroundTest : public LyGameTest, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(LevelBackgroundTest, CoversTheScreenDuringTheStrongestShake) {
    constexpr float reach = 18;
    const auto [width, height] = GetParam();
    const Picture picture(stage, width, height);
    level.open(content::parseLevel("r r"));
    const engine::Sprite* const background = screen()->getSprite("bgSprite");
    const engine::Size size = background->getContentSize();
    const Vec2 low = background->convertToWorldSpace({});
    const Vec2 high = background->convertToWorldSpace({size.width, size.height});
    // The background must extend 18 beyond each edge. When a shake shifts the screen by that much,
    // no gap opens on the opposite side.
    EXPECT_LE(std::max(low.x, low.y), -reach);
    EXPECT_GE(high.x, static_cast<float>(width) + reach);
    EXPECT_GE(high.y, static_cast<float>(height) + reach);
}

// The shapes are a common tall screen, a still taller one of the same width, and a wide one of 3
// to 4.
INSTANTIATE_TEST_SUITE_P(Shapes, LevelBackgroundTest,
                         testing::Values(std::pair(640, 1136), std::pair(640, 1387), std::pair(852, 1136)));

TEST_F(LyGameTest, TheEchoOfTheMovesShowsTheirNumberAndRemovesItself) {
    start("moves: 12; r r");
    const engine::Node* const parent = screen()->getLabel("lbMoveLimit")->getParent();
    screen()->showStepLbEfx();
    // The echo was added last, so it is the newest child of the label's parent. The cast gives
    // null if no such layer was added.
    const engine::WeakPtr echo(dynamic_cast<QCoreLayer*>(parent->getChildren().back()));
    ASSERT_TRUE(echo);
    EXPECT_EQ(echo->getLabel("lbMoveLimit")->getString(), "12");
    wait(1);
    EXPECT_FALSE(echo);
}

}  // namespace
