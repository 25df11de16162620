/*
 * Lights a candle by hits and lets it burn for a limited number of moves. Each hit on an unlit
 * candle lowers data_ until it is 1, and the next hit collects it. While it is lit, addstep()
 * counts moves in steps_ and calls poweroff() at the second one.
 */
#include "Classes/pieces/types/items/GameCandyUfo.h"

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyUfo.h"

namespace {

constexpr int unlit = 2;
/// The move in which it is lit, and the next one.
constexpr int movesOfLight = 2;
constexpr float lightSeconds = 1.0f / 60;

}  // namespace

GameCandyUfo::GameCandyUfo()
    : FigureCandy({.drops = true, .neighborRule = NeighborRule::Always, .goal = WIN_CANDY_UFO}) {}

void GameCandyUfo::initUI() {
    CtlCandyUfo::getInstance()->registerCandy(this);
    if (data_ == unlit)
        countAsItem(CtlCandyNumUfo::getInstance());
    showFigure("Candy_Init_36", "Candy_Init_36");
}

std::string GameCandyUfo::getIdle() const {
    return isLit() ? variantOf("init_1_", {4, 4, 1, 1}) : "init_2";
}

void GameCandyUfo::onTap(const Cell& /*cell*/) {
    if (data_ > 0)
        play(isLit() ? "init_1_tap" : "init_2_tap");
}

void GameCandyUfo::beatSelf(bool /*delayed*/) {
    if (isLit()) {
        dead();
        collectItem();
        removeAndChangeGridState(getDeadDelay());
    } else if (data_ >= unlit) {
        holdCellsFor(getDeadDelay(lightSeconds));
        data_--;
        play("init_2_efx");
        QQplaySoundEffect("sound_candy_candle.mp3");
    }
}

void GameCandyUfo::addstep() {
    // A candle that is out counts nothing. Once it is lit, the first call gives 1 and the second
    // gives 2, which puts it out.
    if (isLit() && ++steps_ == movesOfLight)
        poweroff();
}

void GameCandyUfo::poweroff() {
    if (!isLit())
        return;
    data_ = unlit;
    // Without this reset, a relit candle would count on from 2 to 3, miss the equality test in
    // addstep() and never burn out.
    steps_ = 0;
    play("init_1_efx");
}
