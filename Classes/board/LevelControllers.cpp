/*
 * Drives the singleton controllers of a level through typed lists, in which the position of a name
 * decides when it is called. `BeforeBoard` and `ItemCounters` start first, and `AfterBoard`
 * follows once the tile map exists, because the puzzle is built from it. A move is then closed in
 * up to three steps: it is counted, the countdowns run, and the remaining pieces act. endMove()
 * chains the three for callers that do not need them apart.
 */
#include "Classes/board/LevelControllers.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlLyCandy.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/board/tiles/CtlTileObjCurtain.h"
#include "Classes/board/tiles/CtlTileObjPuzzle.h"
#include "Classes/board/tiles/CtlTilePaper.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyChest.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"
#include "Classes/pieces/controllers/CtlCandyDiamond.h"
#include "Classes/pieces/controllers/CtlCandyDoughnut.h"
#include "Classes/pieces/controllers/CtlCandyDoughnutMaker.h"
#include "Classes/pieces/controllers/CtlCandyEgg.h"
#include "Classes/pieces/controllers/CtlCandyEggMaker.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"
#include "Classes/pieces/controllers/CtlCandyFilbertBig.h"
#include "Classes/pieces/controllers/CtlCandyIceEat.h"
#include "Classes/pieces/controllers/CtlCandyMonster.h"
#include "Classes/pieces/controllers/CtlCandyPacman.h"
#include "Classes/pieces/controllers/CtlCandyPearlBox.h"
#include "Classes/pieces/controllers/CtlCandyPiggy.h"
#include "Classes/pieces/controllers/CtlCandySnow.h"
#include "Classes/pieces/controllers/CtlCandySuperBig.h"
#include "Classes/pieces/controllers/CtlCandyToaster.h"
#include "Classes/pieces/controllers/CtlCandyUfo.h"
#include "Classes/pieces/controllers/CtlCandyWasher.h"

namespace controllers {

namespace {

/// Controllers, in the order in which they start.
template <typename... Controllers>
struct Order {
    // The fold over the comma operator calls the controllers from left to right, so each one may
    // rely on those listed before it having started. exit() uses the same order, not the reverse.
    static void init() { (Controllers::getInstance()->init(), ...); }
    static void exit() { (Controllers::getInstance()->exit(), ...); }
    // Needs a list whose controllers all have addCandyStep(). A member of a class template is
    // instantiated only when it is used, so the other lists compile without it.
    static void addCandyStep() { (Controllers::getInstance()->addCandyStep(), ...); }
};

using BeforeBoard =
    Order<CtlLyCandy, CtlGameLose, CtlGridMap, CtlSpawnRate, CtlCandyIdel, CtlGameInput, CtlCandyFilbert,
          CtlCandyClock, CtlCandyIceEat, CtlCandyPiggy, CtlCandyUfo, CtlCandyPearlBox, CtlCandyDiamond,
          CtlCandyFilbertBig, CtlCandySnow, CtlCandyDoughnut, CtlCandyEgg, CtlCandyEggMaker,
          CtlCandyDoughnutMaker, CtlCandyWasher, CtlCandyToaster, CtlCandyChest, CtlTilePaper,
          CtlCandySuperBig, CtlCandyMonster, CtlMoveLimit>;
using ItemCounters = Order<CtlCandyNumCandyjar, CtlCandyNumDoughnut, CtlCandyNumEgg, CtlCandyNumGift,
                           CtlCandyNumPiggy, CtlCandyNumSoap, CtlCandyNumUfo, CtlCandyNumCandyDiamond>;
using AfterBoard = Order<CtlTileObjCurtain, CtlTileObjPuzzle, CtlCandyPacman>;

}  // namespace

void initBeforeBoard() {
    BeforeBoard::init();
    // This sets the counts of items back to 0, so an item counted before this call would be
    // forgotten.
    ItemCounters::init();
}

void initAfterBoard() {
    AfterBoard::init();
    // The puzzle controller is started by the line above before it builds. The tile map must exist
    // by now, since it is dereferenced here.
    CtlTileObjPuzzle::getInstance()->build(game::_IG_TileMap->getLyCandyPuzzle());
}

// The item counters are not stopped here. Their init() overwrites all limits and counts when the
// next level starts.
void exit() {
    BeforeBoard::exit();
    AfterBoard::exit();
}

// Call it once per move. Each call adds a step to the item counters, so a second one would make
// items that come at intervals fall due a move early.
void countMove() {
    ItemCounters::addCandyStep();
    CtlCandySnow::getInstance()->startCandySnow();
    CtlCandyMonster::getInstance()->startCandyMonster();
    CtlCandyIceEat::getInstance()->endMove();
}

void countDown() {
    CtlCandyClock::getInstance()->candyClockRun();
    CtlCandyIceEat::getInstance()->candyIceEatRun();
}

void specialCandyRunForOneTime() {
    CtlCandyUfo::getInstance()->startCandyUfo();
    CtlCandyPearlBox::getInstance()->startCandyPearlBox();
    CtlCandyDiamond::getInstance()->startCandyDiamond();
    CtlCandyDoughnutMaker::getInstance()->doughnutMakerRun();
    CtlCandyEggMaker::getInstance()->eggMakerRun();
    CtlCandyChest::getInstance()->chestRun();
    CtlCandyWasher::getInstance()->washerRun();
    CtlCandyToaster::getInstance()->toastersClose();
    CtlCandyPiggy::getInstance()->startCandyPiggy();
    CtlCandySuperBig::getInstance()->overwhelmBelowCandy();
}

// If countMove() and countDown() have already run for a move, only specialCandyRunForOneTime() may
// follow. Calling this instead would count the move twice.
void endMove() {
    countMove();
    countDown();
    specialCandyRunForOneTime();
}

}  // namespace controllers
