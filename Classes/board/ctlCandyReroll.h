#pragma once

#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/game/Singleton.h"

class GameCandy;

/// Reshuffles the coloured and special pieces, for a board without a move and for the reshuffle booster.
class ctlCandyReroll : public Singleton<ctlCandyReroll> {
public:
    /// The number of deals after which a board is taken to have no arrangement with a move.
    static constexpr int maxDeals = 15;

    /// Blocks input for 2 s. After 1 s the pieces are dealt to each other's cells until the board offers a
    /// move, and fly there. If no deal does, they stay where they are, and the level is lost unless the board
    /// had a move as it was, is not at rest, or has a LossHold. In the last two cases it is checked again.
    void startReroll();

    /// Returns whether the board offers a move, or would after a reshuffle. The pieces stay where they are.
    static bool canOfferMove();

    /// Returns the seconds that a piece needs to turn counter-clockwise about `center` from `start` to
    /// `target`, if a whole turn takes `fullTurn`. The result is at most 1, and is 1 for no turn at all. It
    /// is 0 if either point is the centre.
    static float caculateFlyTime(const engine::Vec2& center, const engine::Vec2& start,
                                 const engine::Vec2& target, float fullTurn);
    /// Flies the piece to the centre of the cell, in a turn about the board's centre. It stops if the piece
    /// is given another cell meanwhile.
    static void candyFly(GameCandy* piece, const Cell& cell);
    /// Returns the index of a random piece to deal into `cell`, which is not the one that is there already.
    /// Returns -1 if there are fewer than two pieces. Each must have a cell of its own.
    static int calcPosMathCandy(const std::vector<GameCandy*>& pieces, const Cell& cell);

private:
    static void reshuffle();
    /// Deals the pieces until the board offers a move. If no deal does, puts them back and returns false.
    static bool dealMove(const std::vector<GameCandy*>& pieces);
    static void deal(std::vector<GameCandy*> pieces, std::vector<Cell> cells);
};
