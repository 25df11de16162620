/*
 * Plays a layered melon whose data_ picks both the animation and the outcome of a hit. A hit above
 * 1 lowers data_ and holds the cells briefly; a hit at 1 reports the goal and removes the melon.
 */
#include "Classes/pieces/types/items/GameCandyMelon.h"

#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"

namespace {

constexpr float splashDelay = 1.0f / 6;
constexpr float hitSeconds = 0.2f;

}  // namespace

GameCandyMelon::GameCandyMelon()
    : FigureCandy({.drops = true,
                   .releasesCell = true,
                   .neighborRule = NeighborRule::Always,
                   .goal = WIN_CANDY_MELON}) {}

void GameCandyMelon::initUI() {
    showFigure("melon_goal", "melon");
}

std::string GameCandyMelon::getIdle() const {
    return "normal_" + std::to_string(data_);
}

std::string GameCandyMelon::onAnimationEnded(const std::string& ended) {
    // beat_1 is played by the hit that removes the melon, so no idle animation may follow it.
    return ended == "beat_1" ? "" : getIdle();
}

void GameCandyMelon::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    play("tap_" + std::to_string(data_));
}

void GameCandyMelon::beatSelf(bool /*delayed*/) {
    if (data_ < 1)
        return;
    play("beat_" + std::to_string(data_));
    // The splash reads data_ when it runs, after the code below has lowered it: a hit at 3 plays
    // beat_3 and then impact_2.
    after(splashDelay, "GameCandy_showDeadEfx", [this] { showDeadEfx(); });
    if (data_ > 1) {
        playHitSound("sound_die_candy_melon1.mp3");
        data_--;
        holdCellsFor(hitSeconds);
    } else {
        CtlWinCondition::getInstance()->checkCandyCondition(this, false);
        playHitSound("sound_die_candy_melon2.mp3");
        removeAndChangeGridState(hitSeconds);
    }
}
