/*
 * The animal passes through two phases, which the shell count tells apart. While it has shells,
 * each accepted hit breaks one, and the last makes it able to fall. After that a hit makes it rear
 * up, and a delayed check looks for a column of single pieces below. The cells of that column are
 * queued from the top down and crushed one by one on a timer, and no new search starts until the
 * queue is empty.
 */
#include "Classes/pieces/types/animals/GameCandySuperBig.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LossHold.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandySuperBig.h"

namespace {

constexpr char voice[] = "sound_candy_filbert_tap_penguin.mp3";
constexpr char crushKey[] = "OverwhelmCandys";
constexpr float figureScale = 1.1f;

// In seconds.
constexpr float hatchVoiceDelay = 7.0f / 30;
constexpr float stompDelay = 19.0f / 15;
constexpr float crushAfterHit = 47.0f / 30;
constexpr float firstCrush = 0.1f;
constexpr float crushInterval = 1.0f / 3;

}  // namespace

GameCandySuperBig::GameCandySuperBig()
    : BlockAnimal({.side = 3, .score = 1000, .goal = WIN_CANDY_DROP_BIG_3}) {}

void GameCandySuperBig::initUI() {
    CtlCandySuperBig::getInstance()->registerCandy(this);
    showDebutFigure("penguin", "penguin", figureScale);
}

std::string GameCandySuperBig::getIdle() const {
    return shells_ > 0 ? getShellNumber() + "_normal" : BlockAnimal::getIdle();
}

std::string GameCandySuperBig::onAnimationEnded(const std::string& ended) {
    return ended == "hit_long" ? "hit_back" : BlockAnimal::onAnimationEnded(ended);
}

void GameCandySuperBig::onTap(const Cell& cell) {
    QQplaySoundEffect(shells_ > 0 ? refusal : voice);
    play((shells_ > 0 ? getShellNumber() + "_" : "") + getTapAnimation(cell));
}

void GameCandySuperBig::beatSelf(bool /*delayed*/) {
    // Hits are dropped while the anchor cell is busy with a breaking shell or the animal is still
    // rearing.
    if (getCtlGrid()->getState() == GRID_STATE_BUSY || isRearing())
        return;
    if (shells_ > 0) {
        breakShell();
    } else if (rearUp(getDeadDelay(), stompDelay)) {
        QQplaySoundEffect("sound_candy_filbert_beat_penguin.mp3");
        // The LossHold is stored in the callback, so it lives from the hit until the callback is
        // gone. The crushing steps below each carry one in the same way.
        after(crushAfterHit, "beatandoverwhelm", [this, hold = LossHold()] { checkOverwhelmData(); });
    }
}

// Only the anchor is held, so further hits on the other cells still score.
void GameCandySuperBig::breakShell() {
    getCtlGrid()->setState(GRID_STATE_BUSY);
    after(getDeadDelay(), "GameCandySuperBigBeatSelf ", [this] { releaseCellsAfterHit(); });
    QQplaySoundEffect("sound_die_candy_egg.mp3");
    // The name needs the count from before this hit: the first shell plays "6to5" and the last
    // "2to1".
    play(getShellNumber() + "to" + std::to_string(shells_));
    if (--shells_ == 0) {
        traits_.drops = true;
        playHitSound(voice, hatchVoiceDelay);
    }
}

// ---- Crushing

bool GameCandySuperBig::isOverwhelmed(const GameCandy& candy) {
    if (candy.isLock())
        return false;
    switch (candy.getType()) {
        case CANDY_TYPE_NORMAL:
        case CANDY_TYPE_DOUGHNUT:
        case CANDY_TYPE_CLOCK:
            return true;
        case CANDY_TYPE_COCO:
            return candy.getData() == 1;
        default:
            return candy.getGoalKind() == WIN_CANDY_SNOW || candy.getGoalKind() == WIN_CANDY_GRASS;
    }
}

void GameCandySuperBig::checkOverwhelmData() {
    if (shells_ > 0 || isRearing() || !canOverwhelmAgain())
        return;
    // The queue's length gives the next row to look at, so after two finds the search goes to row
    // 3. It ends at the first row that does not give exactly one crushable piece.
    for (Cell cell = findSupport(1); cell != board::noCell;
         cell = findSupport(static_cast<int>(toCrush_.size()) + 1))
        toCrush_.push_back(cell);
    if (toCrush_.empty())
        return;
    play("hit_long");
    after(firstCrush, crushKey, [this, hold = LossHold()] { overwhelmBelowCandy(); });
}

Cell GameCandySuperBig::findSupport(int rows) const {
    const CtlGrid* support = nullptr;
    for (int column = 0; column < getSide(); column++) {
        const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(getCellBelow(column, rows));
        // The exchange stores this cell and returns the one found before it. With pieces in
        // columns 0 and 2, column 2 gets back the cell of column 0, and the row is rejected.
        if (grid && grid->getState() != GRID_STATE_EMPTY && std::exchange(support, grid))
            return board::noCell;
    }
    return support && support->getCandy() && isOverwhelmed(*support->getCandy()) ? support->getLogicPos()
                                                                                 : board::noCell;
}

void GameCandySuperBig::overwhelmBelowCandy() {
    CtlGridMap* const map = CtlGridMap::getInstance();
    const Cell cell = toCrush_.front();
    toCrush_.erase(toCrush_.begin());
    // The board can change between two steps, so the cell is looked up again. It is skipped if it
    // is empty, cannot be hit, or now belongs to the animal itself.
    if (const GameCandy* const candy = map->getCandy(cell); candy && candy != this && map->canBeat(cell)) {
        QQplaySoundEffect("sound_die_candy_normal.mp3");
        map->beat(cell, false, true);
    }
    // The pose from "hit_long" is kept up until the queue is empty.
    if (toCrush_.empty())
        play("hit_back");
    else
        after(crushInterval, crushKey, [this, hold = LossHold()] { overwhelmBelowCandy(); });
}
