#pragma once

#include <string>

#include "Classes/DarvCore/QCoreSpine.h"
#include "tests/Classes/board/BoardTest.h"

/// For the tests of pieces that are drawn by figures, and that take their time over a hit.
class FigureBoardTest : public BoardTest {
protected:
    /// Works like blast(), but does not wait.
    static void hit(int column, int row) { map().beat(board::cellAt(column, row), false, true); }

    /// Returns the number of pieces of a type on the board.
    static int count(CANDY_TYPE type) {
        int found = 0;
        for (const CtlGrid& grid : map().getGrids()) {
            const GameCandy* const candy = grid.getCandy();
            found += candy && candy->getType() == type && candy->getLogicPos() == grid.getLogicPos();
        }
        return found;
    }

    /// Returns the name of the animation that the piece in a cell is playing, if any.
    static std::string animationAt(int column, int row) {
        const QCoreSpine* const figure = at(column, row) ? at(column, row)->getSpine() : nullptr;
        const skeleton::Animation* const animation = figure ? figure->getState().getCurrent(0) : nullptr;
        return animation ? animation->name : "";
    }
};
