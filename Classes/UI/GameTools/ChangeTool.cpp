/*
 * Swaps two pieces that are picked up by two touches. The first accepted touch hides its piece
 * behind a gloved copy and leaves the tool holding it. The second blocks input and starts a chain
 * of timers: the gloves close, the copies trade places, the gloves open, and only then do the real
 * pieces change cells. Cancelling before that therefore only has to remove the copies and show the
 * pieces again.
 */
#include "Classes/UI/GameTools/ChangeTool.h"

#include <algorithm>

#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "Classes/pieces/TypeLists.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr float moveSeconds = 0.5f;

/// Returns whether a swap of the two would change nothing.
bool areAlike(const GameCandy& a, const GameCandy& b) {
    // The data word of a plain piece only tells which special piece its group would leave.
    return a.getType() == b.getType() && a.getColor() == b.getColor() &&
           (a.getType() == CANDY_TYPE_NORMAL || a.getData() == b.getData());
}

void putDown(GameCandy* piece, const Cell& cell) {
    CtlGridMap::getInstance()->setCandy(cell, piece);
    piece->resetJumpCount();
}

}  // namespace

bool ChangeTool::accepts(const Cell& cell) const {
    const GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
    const auto& types = BOOST_GLOVE_MATH_CANDY_TYPE_ARRAY;
    // The held piece refuses its own cell too, since it is alike to itself.
    return candy && !candy->isLock() &&
           std::count(std::begin(types), std::end(types), candy->getType()) > 0 &&
           !(first_.isStillThere() && areAlike(*first_.piece.get(), *candy));
}

void ChangeTool::onProcess(const Cell& cell) {
    // Something may have hit or moved the first piece since it was picked up.
    if (isHoldingPiece() && !first_.isStillThere())
        cancelToolUsing();
    // Cancelling clears first_, so if the first piece was lost, this touch picks up a new first
    // piece.
    if (!isHoldingPiece()) {
        first_ = pickUp(cell);
        CtlToolsEfx::getInstance()->setToolState(ToolState::Holding);
        return;
    }
    second_ = pickUp(cell);
    markFired();
    liftShade();
    after(second_.glove->iAnimTime("in"), "onGloveMoveStart_in", [this] { onGloveMoveStart(); });
}

ChangeTool::Pick ChangeTool::pickUp(const Cell& cell) {
    QQplaySoundEffect("sound_boost_out_gloveTouch.mp3");
    GameCandy* const piece = CtlGridMap::getInstance()->getCandy(cell);
    piece->removeConnectLayer();
    piece->setVisible(false);

    // The copy and its glove share one parent, so one action moves both and one removal ends both.
    Node* const floating = Node::create();
    floating->setPosition(piece->getCellPosition());
    game::_lyGame->getLyScore()->addChild(floating, piece->getLocalZOrder());
    floating->addChild(GameCandyFactory::creatCandy(cell, piece->getType(), piece->getColor(),
                                                    piece->getData(), CANDY_FAKE_COPY, false));
    QCoreLayer* const glove = createFadingScene("efxBoostGlove.lumora");
    floating->addChild(glove);
    glove->iPlayAnim("in");
    return {cell, piece, floating, glove};
}

bool ChangeTool::Pick::isStillThere() const {
    const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
    // An empty pick has a null piece, which ends the test before the grid is used.
    return piece && grid->getCandy() == piece.get() && grid->isStable();
}

void ChangeTool::onGloveMoveStart() {
    QQplaySoundEffect("sound_boost_out_gloveMove.mp3");
    first_.floating->runAction(MoveTo::create(moveSeconds, second_.floating->getPosition()));
    second_.floating->runAction(MoveTo::create(moveSeconds, first_.floating->getPosition()));
    after(moveSeconds, "SCHEDULE_BOOST_GLOVE_1", [this] { openGloves(); });
}

void ChangeTool::openGloves() {
    first_.glove->iPlayAnim("out");
    second_.glove->iPlayAnim("out");
    // Both gloves come from the same scene, so the duration of one serves for both.
    after(second_.glove->iAnimTime("out"), "onGloveMoveEnd_out", [this] { onGloveMoveEnd(); });
}

void ChangeTool::onGloveMoveEnd() {
    // If either piece has gone or its cell is not stable, neither is moved, but the use is still
    // counted.
    if (first_.isStillThere() && second_.isStillThere()) {
        putDown(first_.piece.get(), second_.cell);
        putDown(second_.piece.get(), first_.cell);
    }
    cancelToolUsing();
    onUseFinish();
    // Input opens last, when the copies are gone and the board is back to taps.
    unblockInput();
}

void ChangeTool::cancelToolUsing() {
    for (Pick* const pick : {&first_, &second_}) {
        if (pick->floating)
            pick->floating->removeFromParent();
        // A piece that still exists but has left the board stays hidden.
        if (pick->piece && pick->piece->isOnBoard())
            pick->piece->setVisible(true);
        *pick = {};
    }
    // This renews the groups' pictures and glows, and reshuffles if a swap has broken up the last group.
    CtlGridMap::getInstance()->requestMoveCheck();
}
