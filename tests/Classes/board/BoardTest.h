#pragma once

#include <gtest/gtest.h>

#include <string>

#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelControllers.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "content/levels/LevelText.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/SampleContent.h"

/// Plays levels that are written as text; see content/levels/FORMAT.md.
///
///     start("refill: none; b y / r r / g g");
///     play(0, 1);
///     EXPECT_EQ(pieces(), ". . / b y / g g");
///
/// A board without a move is reshuffled a second after it comes to rest, so most layouts have a spare pair.
class BoardTest : public testing::Test {
protected:
    /// Opens the level, and waits until it can be played.
    void start(const std::string& text) {
        level.open(content::parseLevel(text));
        level.skipIntro();
    }

    /// Taps a cell, and steps only the frame that carries the move out.
    void tap(int column, int row) { level.tap(board::cellAt(column, row)); }
    /// Taps a cell, and waits for the board to come to rest.
    void play(int column, int row) {
        tap(column, row);
        settle();
    }
    /// Hits a cell as an effect does that leaves the cell to its piece, and waits for the board to come to
    /// rest.
    void blast(int column, int row) {
        EXPECT_TRUE(map().canBeat(board::cellAt(column, row)));
        map().beat(board::cellAt(column, row), false, true);
        settle();
    }
    /// Gives the pieces their turn as the end of a move does, and waits for the board to come to rest.
    void passMove() {
        controllers::endMove();
        settle();
    }
    /// Waits for the board to come to rest, and fails if it does not or is then inconsistent.
    void settle() {
        ASSERT_TRUE(level.waitForRest()) << pieces();
        EXPECT_EQ(level.findFault(), "") << pieces();
    }
    void wait(float seconds) { level.wait(seconds); }

    std::string pieces() const { return level.formatPieces(); }
    std::string tiles() const { return level.formatTiles(); }
    static CtlGridMap& map() { return *CtlGridMap::getInstance(); }
    static GameCandy* at(int column, int row) { return map().getCandy(board::cellAt(column, row)); }
    static GRID_STATE stateAt(int column, int row) { return map().getState(board::cellAt(column, row)); }
    static int remaining(WIN_CANDY kind) { return CtlWinCondition::getInstance()->getRemaining(kind); }
    static int moves() { return CtlMoveLimit::getInstance()->getMoveLimit(); }
    static int score() { return CtlGameScore::getInstance()->getScore(); }
    static bool isWon() { return CtlWinCondition::getInstance()->isGameWin(); }
    static bool canInput() { return CtlGameInput::getInstance()->canInput(); }

    FreshProgress progress;
    SampleContent assets;
    SteppedEngine stage;
    PlayedLevel level{stage};
};
