/*
 * Flips a shell between open and shut, and clears it when a hit finds it open. The shell registers
 * itself with CtlCandyPearlBox in initUI(), and switchStatus() does the flip. Animations, taps and
 * hits all read the same data_ through isOpen(), where every value but 1 counts as shut.
 */
#include "Classes/pieces/types/items/GameCandyPearlBox.h"

#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyPearlBox.h"

namespace {

constexpr char openSound[] = "sound_candy_pearlbox_open.mp3";
constexpr float turnSeconds = 0.2f;
constexpr float widthScale = 0.96f;

}  // namespace

GameCandyPearlBox::GameCandyPearlBox()
    : FigureCandy({.drops = true, .neighborRule = NeighborRule::Always, .goal = WIN_CANDY_PEARL}) {}

void GameCandyPearlBox::initUI() {
    CtlCandyPearlBox::getInstance()->registerCandy(this);
    showFigure("pearlbox", "pearlbox");
    getFigure()->setScaleX(widthScale);
}

std::string GameCandyPearlBox::getIdle() const {
    return isOpen() ? "normal_1" : "normal_2";
}

void GameCandyPearlBox::onTap(const Cell& /*cell*/) {
    play(isOpen() ? "tap_1" : "tap_2");
    QQplaySoundEffect(openSound);
}

void GameCandyPearlBox::beatSelf(bool /*delayed*/) {
    if (ignoresHits())
        return;
    playHitSound("sound_die_candy_pearlbox.mp3");
    dead();
    removeAndChangeGridState(getDeadDelay());
}

void GameCandyPearlBox::switchStatus() {
    if (isLock())
        return;
    if (isOpen()) {
        data_ = 2;
        play("normal_1to2");
        // The closing sound waits until the turn ends, while the opening sound starts with it.
        playHitSound("sound_candy_pearlbox_close.mp3", turnSeconds);
    } else {
        data_ = 1;
        play("normal_2to1");
        playHitSound(openSound);
    }
    // data_ has already changed here, but the cells stay held for the 0.2 seconds of the turn.
    holdCells();
    after(turnSeconds, "GameCandy_switch_status", [this] { releaseCells(); });
}
