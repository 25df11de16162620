/*
 * Plays short levels to check the rules around a move: marks and hints, the reshuffle of a board
 * without a move, and the goals, moves and score that decide whether a level is won or lost. A
 * typical test opens a level from a text with start(), acts on it with tap() or play(), lets time
 * run with wait(), and then compares the board's text, the counters or the nodes in the scene. The
 * controllers are singletons that outlive a level, which is why some tests open a second level to
 * see that nothing is carried over. The times waited are part of what is tested: they lie just
 * before or just after the moment when something is due.
 */
#include <gmock/gmock.h>

#include <functional>
#include <optional>

#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/GameTools/LyBoostColorShow.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/ctlCandyReroll.h"
#include "Classes/game/PlayerData.h"
#include "engine/label/Label.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/FindNodes.h"

using namespace engine;

namespace {

// Asks the controller and not the scene, so it cannot tell how many dialogs are open. A test that
// cares about that counts the LyGameLose nodes.
bool isLost() {
    return CtlGameLose::getInstance()->isPopGameLose();
}

// ---- Marks and hints

class HintTest : public BoardTest {
protected:
    /// Returns the columns of the top row whose piece changes its picture within the time.
    std::string flashingColumns(float seconds) {
        // A flash is recognised by the part of the texture that the sprite shows. A change of
        // scale or colour alone would go unnoticed.
        const auto pictureOf = [](int column) { return findNode<Sprite>(at(column, 0))->getTextureRect(); };
        std::vector<Rect> before;
        // The first empty cell ends the row, so the result can be shorter than the level's text:
        // "r r y b . b" gives four columns.
        for (int column = 0; at(column, 0); column++)
            before.push_back(pictureOf(column));
        std::string columns(before.size(), '.');
        // The pictures are compared every tenth of a second, and a column keeps its x once it has
        // differed. The pieces must stay in the top row meanwhile, because they are looked up
        // again at each comparison.
        for (float time = 0; time < seconds; time += 0.1f) {
            wait(0.1f);
            for (int column = 0; column < std::ssize(before); column++) {
                if (pictureOf(column) != before[column])
                    columns[column] = 'x';
            }
        }
        return columns;
    }
};

TEST_F(HintTest, ThePiecesOfALargeGroupShowWhatItWouldMake) {
    // The b group has four pieces, too few for a special one. The five r promise a horizontal
    // piece, and the six g, four above and two below, a vertical one.
    start("refill: none; b b b b y g g g g / r r r r r y g g y");
    EXPECT_EQ(at(0, 0)->getData(), CANDY_TYPE_NORMAL);
    EXPECT_EQ(at(0, 1)->getData(), CANDY_TYPE_HOR);
    EXPECT_EQ(at(5, 0)->getData(), CANDY_TYPE_VER);
}

TEST_F(HintTest, TheMarksGoAsSoonAsTheGroupFallsApart) {
    start("refill: none; r r r r r / b b y g y / g y b y g");
    // Taking the b pair lets the first two r drop by a row. They now touch the other three only at
    // a corner, so the five become groups of two and three.
    play(0, 1);
    EXPECT_EQ(pieces(), ". . r r r / r r y g y / g y b y g");
    EXPECT_EQ(at(0, 1)->getData(), CANDY_TYPE_NORMAL);
    EXPECT_EQ(at(4, 0)->getData(), CANDY_TYPE_NORMAL);
}

TEST_F(HintTest, SpecialPiecesGlowWhileTheyAreSideBySide) {
    start("refill: none; = * y / r g y / r b g");
    const Node* const glows = game::_IG_TileMap->getLyCandyConnect();
    EXPECT_EQ(glows->getChildrenCount(), 2u);
    // The r pair under the striped piece goes, and the piece falls two rows away from its
    // neighbour. The glows are given a second to disappear.
    play(0, 1);
    wait(1);
    EXPECT_EQ(glows->getChildrenCount(), 0u);
}

TEST_F(HintTest, ASpecialPieceThatLandsBesideAnotherGlowsWithIt) {
    start("refill: none; = . g / r . g / r * b");
    // The striped piece falls two rows and lands to the left of the other special piece.
    play(0, 1);
    EXPECT_EQ(game::_IG_TileMap->getLyCandyConnect()->getChildrenCount(), 2u);
}

TEST_F(HintTest, TheLargestGroupFlashesAfterFiveIdleSecondsAndATouchPutsThatOff) {
    start("refill: none; r r y b b b");
    // The y stands alone, so the tap makes no move, but it still starts the idle time again.
    tap(2, 0);
    EXPECT_EQ(flashingColumns(4.5f), "......");
    tap(2, 0);
    EXPECT_EQ(flashingColumns(4.5f), "......");
    // This window runs from 4.5 to 7 seconds after the last tap and so contains the fifth. The two
    // checks below show that the hint pauses and then comes again.
    EXPECT_EQ(flashingColumns(2.5f), "...xxx");
    EXPECT_EQ(flashingColumns(2), "......");
    EXPECT_EQ(flashingColumns(2), "...xxx");
}

TEST_F(HintTest, EachMoveAndEachLevelHaveHintsOfTheirOwn) {
    // The second round starts with the tips switched off by the first, so it passes only if
    // opening a level switches them on again.
    for (int time = 0; time < 2; time++) {
        start("refill: none; r r y b b b");
        EXPECT_EQ(flashingColumns(5.5f), "...xxx");
        play(3, 0);
        // With the b group gone the row has three pieces left, and the r pair is now the largest
        // group.
        EXPECT_EQ(flashingColumns(5.5f), "xx.");
        // As if the level were left during a tutorial.
        CtlCandyIdel::getInstance()->setTipEnable(false);
    }
}

TEST_F(HintTest, ABoosterEndsTheHintForTheGroupThatItBreaksUp) {
    CtlToolsEfx::getInstance()->setGameOutToolData({0, 1, 1, 1});
    start("refill: none; r r y b b b");
    EXPECT_EQ(flashingColumns(5.5f), "...xxx");
    // The button only chooses the tool. The tap on the board that follows names the cell to break.
    stage.tap(game::ig_GameTools->getWorldPosition("outToolBtn"));
    tap(4, 0);
    wait(1);
    EXPECT_EQ(pieces(), "r r y b . b");
    // The gap at column 4 ends the watched row after four pieces. About 4.5 seconds have passed
    // since the booster's tap, so a new hint for the r pair is not due yet either.
    EXPECT_EQ(flashingColumns(3.5f), "....");
}

TEST_F(HintTest, HintsGoOnAfterTheGiftOfTheLevel) {
    start("level: 14; refill: none; r r y b b b");
    stage.tap(game::ig_GameTools->getWorldPosition("inToolBtn"));
    wait(1);
    stage.tap(findNode<LyBoostColorShow>(game::_lyGame.get())->getWorldPosition("btnOk"));
    // The flash is expected within two seconds of closing the dialog, sooner than the five that
    // follow a touch on the board.
    EXPECT_EQ(flashingColumns(2), "...xxx");
}

// ---- Reshuffling

using ReshuffleTest = BoardTest;

TEST_F(ReshuffleTest, ABoardWithoutAMoveIsDealtAgainButBlockersAndLockedPiecesStay) {
    // Once the g pair is gone, r b r b r has no two equal neighbours. D and the y on the locked
    // cell must keep their places while the five between are dealt again.
    start("refill: none; g g r b r b r D y; tiles:; . . . . . . . . l");
    play(0, 0);
    EXPECT_FALSE(canInput());
    wait(2.1f);
    settle();
    EXPECT_TRUE(canInput());
    EXPECT_THAT(pieces(), testing::MatchesRegex(R"(\. \. ([rb] ){5}D y)"));
    EXPECT_THAT(pieces(), testing::ContainsRegex("r r|b b"));
    // Only the tap was paid for; the reshuffle costs no move.
    EXPECT_EQ(moves(), 19);
}

TEST_F(ReshuffleTest, PiecesThatFlyReachTheirCellsEvenIfADealIsTriedMeanwhile) {
    start("refill: none; r r b");
    // Starts a deal by hand although the r pair is a move, so that the pieces are in the air when
    // the board is changed below.
    ctlCandyReroll::getInstance()->startReroll();
    wait(1.2f);
    // The middle piece is always one of the pair.
    at(1, 0)->removeSelf();
    map().setState(board::cellAt(1, 0), GRID_STATE_EMPTY);
    // An r and a b with a gap between them cannot form a pair in any order, so this second deal
    // fails. It must not disturb the flight of the first.
    EXPECT_FALSE(ctlCandyReroll::canOfferMove());
    EXPECT_EQ(level.findFault(), "");
}

TEST_F(ReshuffleTest, APlainPieceOfAFreeCodeIsDealtToo) {
    s_level_cfg record = content::parseLevel("refill: none; r _ b r");
    // The two r can only meet in the last two cells, because a hole cuts off the first. If the
    // changed piece were left out of the deal, no pair could arise and the level would be lost.
    record.pieces[0].type = CANDY_TYPE{4};
    level.open(record);
    level.skipIntro();
    wait(2.1f);
    EXPECT_TRUE(canInput());
    EXPECT_FALSE(isLost());
}

TEST_F(ReshuffleTest, ASpecialPieceOnItsOwnIsAMove) {
    start("refill: none; g g r * b");
    // No two of the remaining pieces match, yet input stays open because the special piece can be
    // tapped alone.
    play(0, 0);
    EXPECT_TRUE(canInput());
}

TEST_F(ReshuffleTest, IfNoDealHelpsTheLevelIsLostAndARevivedLevelTriesAgain) {
    start("refill: none; goals: 1 red; g g r b y");
    play(0, 0);
    wait(1.1f);
    EXPECT_TRUE(isLost());
    EXPECT_EQ(level.findFault(), "");

    wait(2);
    // Revives the level by hand by clearing the loss and returning the input that it took. The
    // board still holds r b y, so the next attempt fails as well.
    CtlGameLose::getInstance()->resetLost();
    CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_GAME_LOSE_MOVELIMIT);
    wait(1.2f);
    EXPECT_TRUE(isLost());
}

TEST_F(ReshuffleTest, AReshuffleInVainWaitsForWhatMaySaveTheLevel) {
    // The loss is put off for as long as this object lives. It is an optional so that the test can
    // end it in the middle with reset().
    std::optional<LossHold> hold(std::in_place);
    start("refill: none; goals: 1 red; r b y");
    ctlCandyReroll::getInstance()->startReroll();
    wait(3);
    EXPECT_FALSE(isLost());
    hold.reset();
    wait(1.2f);
    EXPECT_TRUE(isLost());
}

TEST_F(ReshuffleTest, TheLastMoveLosesOnceAndDoesNotReshuffle) {
    // Both reasons to lose come together here: the moves are used up, and r b y offers no group.
    // Still, only one dialog may open.
    start("refill: none; moves: 1; goals: 1 red; g g r b y");
    play(0, 0);
    wait(3);
    EXPECT_EQ(pieces(), ". . r b y");
    EXPECT_EQ(findNodes<LyGameLose>(stage.scene().get()).size(), 1u);
}

TEST_F(ReshuffleTest, ARevivedLevelTakesInputAgainWhateverHasLostIt) {
    CtlGameLose* const loss = CtlGameLose::getInstance();
    const std::function<void()> causes[] = {[loss] { loss->setGameLose(LoseKind::OutOfMoves); },
                                            [loss] { loss->gameLoseByReroll(); }};
    for (const auto& lose : causes) {
        start("r r g g");
        lose();
        EXPECT_FALSE(canInput());
        // Called twice on purpose. The moves end at 28, eight more than the twenty that a level
        // has unless its text says otherwise.
        LyGame::getRunning()->addStepCallback();
        LyGame::getRunning()->addStepCallback();
        wait(4);
        EXPECT_TRUE(canInput());
        EXPECT_EQ(moves(), 28);
    }
}

TEST_F(ReshuffleTest, APieceFliesAsLongAsItsTurnTakesButASecondAtMost) {
    // Measured from {1, 0}, the target {0, 5} is a quarter turn away and {1, 1} an eighth, which
    // makes 0.5 and 0.25 seconds. {0, -1} and {3, 0} reach the limit of one second, and a target
    // equal to the start takes no time.
    const std::pair<Vec2, float> cases[] = {
        {{0, 5}, 0.5f}, {{1, 1}, 0.25f}, {{0, -1}, 1}, {{3, 0}, 1}, {{}, 0}};
    for (const auto& [target, seconds] : cases)
        EXPECT_FLOAT_EQ(ctlCandyReroll::caculateFlyTime({}, {1, 0}, target, 2), seconds);
}

// ---- Goals, moves and score

class GoalsTest : public BoardTest {
protected:
    static const Label* movesLabel() { return game::_lyGame->getLabel("lbMoveLimit"); }
    static float barPercent() { return findNode<ProgressTimer>(game::_lyGame.get())->getPercentage(); }
    static int litStars() {
        int count = 0;
        for (const char* const star : {"gameStar1", "gameStar2", "gameStar3"})
            count += timelineOf(game::_lyGame->getByName(star)) == "enable";
        return count;
    }
};

TEST_F(GoalsTest, TheLevelIsWonWhenItsLastGoalIsMetAndTheMovesLeftBecomeScore) {
    start("refill: none; moves: 5; goals: 2 red, 1 blue; r r r b b g g");
    play(0, 0);
    EXPECT_EQ(remaining(WIN_CANDY_RED), 0);
    EXPECT_FALSE(isWon());
    tap(3, 0);
    EXPECT_TRUE(isWon());
    EXPECT_FALSE(canInput());

    wait(6);
    EXPECT_NE(findNode<LyGameWin>(stage.scene().get()), nullptr);
    EXPECT_EQ(moves(), 0);
    EXPECT_EQ(CtlMoveLimit::getInstance()->getUseMoveLimit(), 2);
    // Two groups, three moves, and the four other cells as one group.
    EXPECT_EQ(score(), 330 + 160 + 3 * 2000 + 560);
}

TEST_F(GoalsTest, TheMovesOfAClockThatTheLastTapClearsBecomeScoreToo) {
    start("refill: none; moves: 3; goals: 1 red; Tr r b b");
    play(0, 0);
    const int scoreOfMove = score();
    wait(8);
    // All three moves are still there after the tap, and the clock adds eight, so eleven moves are
    // turned into 22000 points.
    EXPECT_EQ(score() - scoreOfMove, (3 + 8) * 2000) << "the clock's tap is free";
    EXPECT_EQ(PlayerData::getInstance()->getLevelMes(game::_lvId)->score, score());
}

TEST_F(GoalsTest, TheLastMoveCanStillWinWithTheEffectThatItFires) {
    for (const char* const text : {"1 red; = b g b g b g b r", "1 bag; = b g b g b g b BAG1"}) {
        start(std::string("refill: none; moves: 1; goals: ") + text);
        tap(0, 0);
        // The last move is spent at once, while the effect has yet to reach the goal's piece at
        // the far end of the row. The loss must wait until the board has settled.
        EXPECT_EQ(moves(), 0);
        EXPECT_FALSE(isWon());
        settle();
        EXPECT_TRUE(isWon()) << text;
        EXPECT_FALSE(isLost()) << text;
    }
}

TEST_F(GoalsTest, ALevelWhoseGoalsAreMetIsNotLostBecauseSoapIsLeft) {
    // The first has no move left, and the second no group that a reshuffle could bring together.
    for (const char* const rest : {"moves: 1; SOAP _ r r b b", "moves: 9; SOAP _ r r b y"}) {
        // The paper lies under column 3, the second r, so the one tap meets the only goal and
        // leaves SOAP where it is.
        start(std::string("refill: none; goals: 1 paper; ") + rest + "; tiles:; . . . p");
        play(2, 0);
        wait(2);
        EXPECT_TRUE(isWon()) << rest;
        EXPECT_FALSE(isLost()) << rest;
    }
}

TEST_F(GoalsTest, AQuickFingerGetsNoMoveBeyondTheLast) {
    start("rule: y; moves: 1; goals: 2 red; g g r r");
    tap(0, 0);
    // The r pair would meet the goal, but the g pair has already used the only move.
    play(2, 0);
    EXPECT_EQ(pieces(), "y y r r");
    EXPECT_TRUE(isLost());
}

TEST_F(GoalsTest, TheMovesLeftAreCountedOffNoFasterOnAFastDisplay) {
    start("goals: 2 red; moves: 61; refill: none; r r _ b b");
    tap(0, 0);
    int frames = 0;
    for (int frame = 0; frame < 1200 && moves() > 0; frame++) {
        stage.step(1, 1.0f / 120);
        // Counting begins with the first move taken off, so the delay before it does not matter.
        // Sixty moves in 120 frames of 1/120 second are one move every two frames; one per frame
        // would give about 60.
        frames += moves() < 60;
    }
    EXPECT_NEAR(frames, 120, 3);
}

TEST_F(GoalsTest, TheNextLevelKnowsNothingOfTheWin) {
    start("refill: none; goals: 2 red; r r g g");
    play(0, 0);
    // The win is still being played out when the next level opens; the first test of this group
    // gives it six seconds.
    wait(1);
    start("refill: none; goals: 2 red; r r g g");
    EXPECT_FALSE(isWon());
    EXPECT_TRUE(canInput());
    EXPECT_EQ(score(), 0);
    EXPECT_EQ(remaining(WIN_CANDY_RED), 2);
    EXPECT_EQ(CtlMoveLimit::getInstance()->getUseMoveLimit(), 0);
    play(2, 0);
    EXPECT_EQ(pieces(), "r r . .");
}

TEST_F(GoalsTest, TheBarFollowsTheScoreAndLightsTheStarsThatItPasses) {
    start("stars: 1000 2000 4000; r r");
    // The scale is not even: 1500 points, halfway between the first two stars, stand at 55 percent
    // and 2000 at 80. A score far beyond the last star stays at 100.
    const struct {
        int added;
        float percent;
        int lit, earned;
    } cases[] = {{500, 15, 0, 1}, {1000, 55, 1, 1}, {500, 80, 2, 2}, {9000, 100, 3, 3}};
    for (const auto& [added, percent, lit, earned] : cases) {
        CtlGameScore::getInstance()->addScore(added);
        // One star is earned even below the first mark, so at 500 points the result is one
        // although none is lit.
        EXPECT_EQ(CtlGameScore::getInstance()->getStar(), earned);
        stage.step(2);
        // Two frames after the score has changed the bar must still be on its way, since it glides
        // and does not jump.
        EXPECT_LT(barPercent(), percent);
        wait(1);
        EXPECT_NEAR(barPercent(), percent, 0.01f);
        EXPECT_EQ(litStars(), lit);
    }
}

TEST_F(GoalsTest, TheMovesLabelWarnsAtTenAndShiftsOnlyWhenItLosesADigit) {
    start("moves: 102; r r");
    const float x = movesLabel()->getPositionX();
    const auto spendDownTo = [](int left) {
        while (moves() > left)
            CtlMoveLimit::getInstance()->reduceMoveNum();
    };
    spendDownTo(100);
    EXPECT_EQ(movesLabel()->getPositionX(), x);
    spendDownTo(11);
    // From 102 to 100 the label has three digits and stays put. Down to 11 it has lost one and has
    // moved by 5.
    EXPECT_EQ(movesLabel()->getPositionX(), x + 5);
    EXPECT_EQ(movesLabel()->getColor(), (Color3B{255, 255, 255}));

    spendDownTo(10);
    EXPECT_EQ(movesLabel()->getString(), "10");
    EXPECT_EQ(movesLabel()->getColor(), (Color3B{255, 0, 0}));
    const Node* const warnings = game::_lyGame->getByName("moveLeftNd");
    // Reaching ten adds a single warning, which removes itself within the four seconds below.
    EXPECT_EQ(warnings->getChildrenCount(), 1u);
    wait(4);
    EXPECT_EQ(warnings->getChildrenCount(), 0u);
}

TEST_F(GoalsTest, OnlyARedMovesLabelTurnsWhiteAfterAWin) {
    constexpr Color3B red{255, 0, 0}, white{255, 255, 255}, blue{0, 0, 255};
    for (const auto& [before, after] : {std::pair(red, white), {blue, blue}}) {
        start("refill: none; moves: 20; goals: 2 red; r r g g");
        play(0, 0);
        // The colour is set by hand, which saves spending the moves down to the warning. Blue
        // stands for a colour that updateMove() must leave alone.
        game::_lyGame->getLabel("lbMoveLimit")->setColor(before);
        game::_lyGame->updateMove();
        EXPECT_EQ(movesLabel()->getColor(), after);
    }
}

TEST(BackgroundTest, FollowsTheMapsPages) {
    // The levels sit on both sides of each border, such as 9 and 10 or 17 and 18. After the fourth
    // background, level 46 begins again with the first.
    const std::pair<int, int> cases[] = {{1, 1},  {9, 1},  {10, 2}, {17, 2}, {18, 3},
                                         {31, 3}, {32, 4}, {45, 4}, {46, 1}};
    for (const auto& [level, background] : cases)
        EXPECT_EQ(LyGame::getBackgroundNumber(level), background) << level;
}

}  // namespace
