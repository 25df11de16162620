/*
 * Supplies the steps from which the use of a booster is built. Aiming lists the cells that the
 * tool would act on and marks them; the hit later goes through the list that the last aim has
 * left. Subclasses choose the order of the steps, and must call unblockInput() themselves after
 * markFired().
 */
#include "Classes/UI/GameTools/GameTool.h"

#include <utility>

#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/DelayedStep.h"
#include "Classes/game/game.h"
#include "engine/sprite/Sprite.h"

// ---- Aiming

bool GameTool::startTip(const Cell& cell) {
    const bool accepted = accepts(cell);
    // The cells are looked up only after acceptance, because the straw's findCells() relies on the
    // piece that its accepts() has checked.
    cells_ = accepted ? findCells(cell) : std::vector<Cell>();
    for (const Cell& listed : cells_)
        tipSingleCandy(listed);
    return accepted;
}

// Marks pile up from one aim to the next until the caller clears them with removeMarks().
void GameTool::tipSingleCandy(const Cell& cell) {
    engine::Sprite* const mark = createSprite("boost_tip.png");
    mark->setPosition(CtlGridMap::getInstance()->getGridPosition(cell));
    game::_lyGame->getLyEfxTools()->addChild(mark);
}

void GameTool::removeMarks() {
    game::_lyGame->getLyEfxTools()->removeAllChildren();
}

// ---- The steps of a use

void GameTool::markFired() {
    // This is not taken back, so the next use needs a new tool.
    fired_ = true;
    // The hint would go on showing a group that the booster breaks up.
    CtlGridMap::getInstance()->stopTip();
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_BOOST_USE);
}

void GameTool::unblockInput() {
    CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_BOOST_USE);
}

void GameTool::liftShade() {
    game::_lyGame->iPlayAnim("boost out");
}

void GameTool::onUseFinish() {
    CtlToolsEfx::getInstance()->onToolUseFinish();
}

void GameTool::beatCandyByBoost() const {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Each cell is tested just before its own hit, since an earlier hit may have changed it.
    for (const Cell& cell : cells_) {
        // A cell that a hit has just emptied is held, and its paper has had that hit already.
        const CtlGrid* const grid = map->getCtlGrid(cell);
        const bool barePaper = grid->getState() == GRID_STATE_EMPTY && grid->getTile()->getPaperNum() > 0;
        if (grid->canBeat() || barePaper)
            map->beat(cell, false, true);
    }
}

void GameTool::after(float delay, const char* key, std::function<void()> step) {
    runAfter(this, delay, key, std::move(step));
}
