/*
 * A box gives up its pearl and breaks in two separate steps. The first hit counts the pearl for
 * the goal, marks the box as empty and has its group checked, and later hits are ignored.
 * beatSingle() then does the breaking, and removes the piece just after the effect starts.
 */
#include "Classes/pieces/types/blockers/GameCandyBox.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyBox.h"

using namespace engine;

namespace {

/// How far the pearl lies towards the rest of its group.
constexpr float pearlShift = 3;
constexpr float breakDelay = 1.0f / 3;
constexpr float removalDelay = 11.0f / 30;

}  // namespace

GameCandyBox::GameCandyBox()
    : FigureCandy({.releasesCell = true, .neighborRule = NeighborRule::Always, .goal = WIN_CANDY_BALL}) {}

void GameCandyBox::initUI() {
    showFigure("pearl", "pearl");
    // A box on the right only gives (1, 0), which moves the pearl 3 units to the right, while
    // boxes on opposite sides cancel out. Rows count downwards, so the box above adds to y.
    const Vec2 towardsGroup{countBox({1, 0}) - countBox({-1, 0}), countBox({0, -1}) - countBox({0, 1})};
    getFigure()->setPosition(towardsGroup * pearlShift);
}

float GameCandyBox::countBox(const Cell& direction) const {
    // This reads the level's data and not the board, so the neighbours need not have been created
    // yet.
    return CtlLevelData::getInstance()->getCandyAt(getLogicPos() + direction).type == CANDY_TYPE_BOX ? 1 : 0;
}

std::string GameCandyBox::getIdle() const {
    return "normal_box";
}

void GameCandyBox::onTap(const Cell& /*cell*/) {
    if (!full_)
        return;
    QQplaySoundEffect(refusal);
    play("pearlbox_tap");
}

void GameCandyBox::beatSelf(bool /*delayed*/) {
    if (ignoresHits())
        return;
    // The pearl must be counted while the box is still full, because getRealNum() gives 0
    // afterwards. The group check must come after the change, to see this box as empty.
    CtlWinCondition::getInstance()->checkCandyCondition(this, true);
    full_ = false;
    CtlCandyBox::getInstance()->checkGroupAt(getLogicPos());
}

void GameCandyBox::beatSingle() {
    removeAndChangeGridState(removalDelay);
    after(breakDelay, "GameCandy_showDeadEfx", [this] {
        game::_IG_TileMap->meltBox(getLogicPos());
        showPooledImpact("efx_die_Candy_Box");
        playHitSound("sound_die_candy_box.mp3");
    });
}
