/*
 * Turns hits into sheets of paper on free cells. A hit soap dies and sends one sheet to each
 * fitting cell of the three by three block around it, while a washer survives and, half a second
 * later, sends one sheet to a random fitting cell of the whole board. Both choose cells with
 * tileCanWash and fly the picture with sendSheet, but the soap lays its paper on landing and the
 * washer before the flight. Once closed_ is set, a washer answers neither taps nor hits.
 */
#include "Classes/pieces/types/blockers/GameCandyWasher.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyWasher.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr char bubbles[] = "sound_die_candy_soap.mp3";
constexpr char rumble[] = "sound_candy_washer_tap.mp3";

// In seconds.
constexpr float soapSheetSeconds = 0.25f;
// About 0.283 seconds, which must stay longer than soapSheetSeconds (0.25), so that the sheets
// have landed when burstSoap checks the win conditions.
constexpr float soapRemoval = 17.0f / 60;
constexpr float washSeconds = 0.5f;
constexpr float washerSheetSeconds = 2.0f / 3;

// An empty cell qualifies as well as one with a loose piece. The null test comes first, so a
// caller can pass on whatever a lookup returned.
bool tileCanWash(const CtlGrid* grid) {
    if (!grid || grid->getTile()->getPaperNum() != 0 || grid->isTileLock())
        return false;
    const GameCandy* const candy = grid->getCandy();
    return !candy || (!candy->isFixed() && candy->getSide() == 1 && candy->getType() != CANDY_TYPE_PACMAN);
}

}  // namespace

GameCandyWasher::GameCandyWasher() : FigureCandy({.fixed = true, .score = 0}) {}

void GameCandyWasher::initUI() {
    CtlCandyWasher::getInstance()->registerCandy(this);
    if (isSoap()) {
        // Replaces the whole set of traits, so the `fixed` that the constructor gave is dropped as
        // well.
        traits_ = {.drops = true, .score = 0, .goal = WIN_CANDY_SOAP};
        countAsItem(CtlCandyNumSoap::getInstance());
    }
    const char* const name = isSoap() ? "Candy_Init_35" : "Candy_Init_35_1";
    showFigure(name, name);
}

std::string GameCandyWasher::getIdle() const {
    if (closed_)
        return "close";
    return isSoap() ? variantOf("init_", 3) : variantOf("init_", {1, 6, 6, 6, 1});
}

void GameCandyWasher::onTap(const Cell& /*cell*/) {
    if (closed_)
        return;
    QQplaySoundEffect(isSoap() ? bubbles : rumble);
    play("init_tap");
}

void GameCandyWasher::washerClose() {
    // The type is tested before the exchange, so closed_ is never set here on a soap, and a second
    // call does not replay the animation.
    if (isWasher() && !std::exchange(closed_, true))
        play("closing");
}

// ---- Laying paper

bool GameCandyWasher::ignoresHits() const {
    // With data word 2 this is false, with 3 it is true, and with 1 it depends on closed_ and on
    // the paper still needed.
    return !isSoap() && (!isWasher() || closed_ || CtlCandyWasher::isPaperEnough());
}

void GameCandyWasher::beatSelf(bool /*delayed*/) {
    if (isSoap()) {
        burstSoap();
    } else if (!ignoresHits()) {
        play("init_efx");
        QQplaySoundEffect(rumble);
        holdCellsFor(washSeconds);
        afterEachHit(washSeconds, [this] { washerWash(); });
    }
}

void GameCandyWasher::burstSoap() {
    play("init_efx");
    dead();
    QQplaySoundEffect(bubbles);
    collectItem();
    leaveCells();
    soapWash();
    // The captured hold lives as long as this callback, so it spans the time in which the sheets
    // are still in the air.
    after(soapRemoval, "GameCandy_dead", [this, hold = LossHold()] {
        releaseCellsAfterHit();
        // Only now is it known whether the soap has added to the paper goal.
        CtlWinCondition::getInstance()->checkAllConditionDone();
        removeSelf();
    });
}

void GameCandyWasher::soapWash() const {
    // Tests the tile again on landing, because two soaps close together can both choose it during
    // the quarter second of flight. It captures nothing, which lets it pass as the plain function
    // pointer that sendSheet takes.
    const auto layPaper = [](GameTile& tile) {
        if (tile.getPaperNum() == 0 && !tile.isLock())
            tile.addPaperAndUpdateGoalNum();
    };
    for (int row = -1; row <= 1; row++) {
        for (int column = -1; column <= 1; column++) {
            const CtlGrid* const grid =
                CtlGridMap::getInstance()->getCtlGrid(getLogicPos() + board::cellAt(column, row));
            if (tileCanWash(grid))
                sendSheet(grid->getTile(), soapSheetSeconds, layPaper);
        }
    }
}

// The sheet is laid at once, so that other washers count it, but it shows only when its picture has landed.
void GameCandyWasher::washerWash() const {
    QQplaySoundEffect(bubbles);
    std::vector<GameTile*> tiles;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (tileCanWash(&grid))
            tiles.push_back(grid.getTile());
    }
    // The goal is tested again here, since other paper may have been laid in the half second since
    // the hit.
    if (tiles.empty() || CtlCandyWasher::isPaperEnough())
        return;
    GameTile* const chosen = OrvUtil::pick(tiles);
    chosen->addPaper(false);
    sendSheet(chosen, washerSheetSeconds, [](GameTile& tile) { tile.setTileVisible(true); });
}

// The sheet is a child of the effects layer and not of this piece, so a soap can be removed while
// it flies. The RefPtr keeps the tile alive until `land` has run.
void GameCandyWasher::sendSheet(GameTile* tile, float seconds, void (*land)(GameTile&)) const {
    Sprite* const sheet = createSprite("tile_map_paper1.png");
    sheet->setPosition(getCellPosition());
    sheet->setScale(0.5f);
    game::_lyGame->getLyEfx()->addChild(sheet);
    ActionInterval* const move =
        MoveTo::create(seconds, CtlGridMap::getInstance()->getGridPosition(tile->getLogicPos()));
    sheet->runAction(Sequence::create(
        {Spawn::create({EaseInOut::create(move, isSoap() ? 1 : 1.5f), ScaleTo::create(seconds, 1)}),
         CallFunc::create([tile = RefPtr(tile), land] { land(*tile); }), RemoveSelf::create()}));
}
