/*
 * Shows a stage with four ghosts and lets each hit take one of them. ghosts_ holds one entry for
 * each hit still needed, and its weak pointers refer to the figures that initUI() adds. When the
 * list runs empty, a delayed collapse() removes the stage.
 */
#include "Classes/pieces/types/monsters/GameCandyPiggyBig.h"

#include "Classes/board/CtlWinCondition.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/Variants.h"

using namespace engine;

namespace {

constexpr char creak[] = "sound_candy_stage.mp3";
/// From the front row, which leaves last, to the back.
constexpr Vec2 seats[] = {{81, 9}, {9, 9}, {73, 60}, {17, 60}};
constexpr float heightScale = 1.05f;
constexpr float hitSeconds = 1.0f / 3;
constexpr float collapseSeconds = 0.6f;

}  // namespace

GameCandyPiggyBig::GameCandyPiggyBig() : FigureCandy({.side = 2, .goal = WIN_CANDY_PIGGY}) {}

void GameCandyPiggyBig::initUI() {
    showFigure("stage", "stage");
    getFigure()->setScaleY(heightScale);
    const auto idle = [](const std::string&) { return variantOf("normal_", 4); };
    // The first seat gets 4 and the last gets 1, so the front row is drawn over the back row.
    int zOrder = std::ssize(seats);
    for (const Vec2& seat : seats) {
        Figure* const ghost = addFigure("stage_ghost", "stage_ghost");
        ghost->setPosition(seat);
        ghost->setLocalZOrder(zOrder--);
        ghost->followWith(this, idle);
        // idle ignores the name it is given, so an empty one is enough to start the first
        // animation.
        ghost->play(idle({}));
        ghosts_.emplace_back(ghost);
    }
}

std::string GameCandyPiggyBig::getIdle() const {
    return "normal";
}

std::string GameCandyPiggyBig::onAnimationEnded(const std::string& ended) {
    return ended == "goal" ? "" : getIdle();
}

void GameCandyPiggyBig::onTap(const Cell& /*cell*/) {
    play("tap");
    QQplaySoundEffect(creak);
    QQplaySoundEffect("sound_candy_ghost_1.mp3");
    for (const WeakPtr<Figure>& ghost : ghosts_)
        ghost->play(variantOf("tap_", 4));
}

void GameCandyPiggyBig::beatSelf(bool /*delayed*/) {
    // Once the last ghost is gone, further hits do nothing, so the collapse is scheduled only
    // once.
    if (ghosts_.empty())
        return;
    QQplaySoundEffect(creak);
    play("beat");
    CtlWinCondition::getInstance()->checkCandyCondition(this, true);
    ghosts_.pop_back();
    if (ghosts_.empty()) {
        // This hold has no time limit and lasts into collapse(), whereas the earlier hits hold the
        // cells for a third of a second.
        holdCells();
        after(hitSeconds, "GameCandy_collapse", [this] { collapse(); });
    } else {
        holdCellsFor(hitSeconds);
    }
}

void GameCandyPiggyBig::collapse() {
    QQplaySoundEffect("sound_die_candy_stage.mp3");
    play("goal");
    removeAndChangeGridState(collapseSeconds);
}
