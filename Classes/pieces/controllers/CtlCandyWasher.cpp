/*
 * Compares the paper on the board with the goal's remainder, and once it suffices calls
 * washerClose() on each registered piece still there.
 */
#include "Classes/pieces/controllers/CtlCandyWasher.h"

#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/tiles/CtlTilePaper.h"

bool CtlCandyWasher::isPaperEnough() {
    return CtlTilePaper::getInstance()->getCurPaperNum() >=
           CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_PAPER);
}

void CtlCandyWasher::washerRun() {
    if (!isPaperEnough())
        return;
    for (const auto& piece : getPieces())
        piece->washerClose();
}
