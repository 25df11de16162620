/*
 * Each hit holds the machine's cells and is counted after the delay. When the count reaches the
 * number from the data word, it starts again and a doughnut is thrown onto a random plain piece. A
 * closed machine, or a goal that needs no more doughnuts, stops both the hits and the throws.
 */
#include "Classes/pieces/types/blockers/GameCandyDoughnutMaker.h"

#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Throwing.h"
#include "Classes/pieces/controllers/CtlCandyDoughnut.h"
#include "Classes/pieces/controllers/CtlCandyDoughnutMaker.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr int intervalMask = 0xf;
constexpr float flightSeconds = 0.65f;

}  // namespace

GameCandyDoughnutMaker::GameCandyDoughnutMaker()
    : SceneCandy({.fixed = true, .score = 0, .neighborRule = NeighborRule::Always}) {}

void GameCandyDoughnutMaker::initUI() {
    CtlCandyDoughnutMaker::getInstance()->registerCandy(this);
    showScene("Candy_Init_34_0_" + std::to_string(data_));
}

bool GameCandyDoughnutMaker::ignoresHits() const {
    return closed_ || CtlCandyDoughnut::getInstance()->isDoughnutEnough();
}

void GameCandyDoughnutMaker::beatSelf(bool /*delayed*/) {
    const float delay = getDeadDelay();
    holdCellsFor(delay);
    afterEachHit(delay, [this] { countHit(); });
}

void GameCandyDoughnutMaker::countHit() {
    // The machine may have closed during the delay, so this is tested again. With 4 in the low
    // bits, the third hit makes a doughnut.
    if (closed_ || ++hits_ != (data_ & intervalMask) - 1)
        return;
    // The hits are used up even if no doughnut can be thrown.
    hits_ = 0;
    makeDoughnut();
}

void GameCandyDoughnutMaker::makeDoughnut() {
    if (CtlCandyDoughnut::getInstance()->isDoughnutEnough())
        return;
    play("efx");
    GameCandy* const target = game::_IG_TileMap->randomFindCandy({CANDY_TYPE_NORMAL});
    if (!target)
        return;
    Sprite* const doughnut = createSprite("candy_7_0.png");
    doughnut->setPosition(getCellPosition());
    throwOnto(
        target,
        {.picture = doughnut, .flight = createHop(flightSeconds, *target), .type = CANDY_TYPE_DOUGHNUT});
}

void GameCandyDoughnutMaker::makerClose() {
    // A second call finds the machine closed and does not play the animation again.
    if (!std::exchange(closed_, true))
        play("finish");
}
