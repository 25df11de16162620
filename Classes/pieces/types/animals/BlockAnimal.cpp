/*
 * Makes a large animal answer a hit by rearing up and, after a delay, beating the cells under it.
 * rearUp either schedules beatDownCandy or, when nothing below can be hit, stores the hit in
 * pendingHit_. doDelayBeat later replays the stored hit.
 */
#include "Classes/pieces/types/animals/BlockAnimal.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Variants.h"

namespace {

constexpr float exitSeconds = 0.3f;

}  // namespace

std::string BlockAnimal::getIdle() const {
    return variantOf("normal_", 4);
}

std::string BlockAnimal::onAnimationEnded(const std::string& ended) {
    return ended.starts_with("beat_") ? "hit" : getIdle();
}

std::string BlockAnimal::getTapAnimation(const Cell& cell) const {
    // The logic position is the bottom left cell and rows above it are negative, so offset (1, -1)
    // gives "tap_up_right".
    const Cell offset = cell - getLogicPos();
    // The third row and column of the giant have no animations of their own.
    if (offset.x > 1 || offset.y < -1)
        return "tap_down_left";
    return std::string(offset.y == 0 ? "tap_down" : "tap_up") + (offset.x == 0 ? "_left" : "_right");
}

// ---- Stomping

bool BlockAnimal::rearUp(float holdSeconds, float stompDelay) {
    if (isOnlyAboveUnhittableCells()) {
        pendingHit_ = terms_;
        return false;
    }
    pendingHit_.reset();
    play(terms_.side == Side::Left ? "beat_left" : "beat_right");
    holdCellsFor(holdSeconds);
    rearing_ = true;
    after(stompDelay, "GameCandy_stomp", [this, hold = LossHold()] { beatDownCandy(); });
    return true;
}

bool BlockAnimal::isOnlyAboveUnhittableCells() const {
    for (int column = 0; column < getSide(); column++) {
        const CtlGrid* const below = CtlGridMap::getInstance()->getCtlGrid(getCellBelow(column));
        // A place without a grid cell does not count as unhittable, so the animal rears up there
        // instead of putting the hit off.
        if (!below || below->canBeat())
            return false;
    }
    return true;
}

void BlockAnimal::doDelayBeat() {
    if (!pendingHit_)
        return;
    // The store is emptied before beatSelf runs, because rearUp may put the same hit off again.
    // terms_ comes first too, since rearUp reads the side from it.
    terms_ = *std::exchange(pendingHit_, std::nullopt);
    beatSelf(true);
    dropHitTerms();
}

void BlockAnimal::beatDownCandy() {
    rearing_ = false;
    QQplaySoundEffect("sound_candy_filbert_hit.mp3");
    game::_lyGame->tilemapShake();
    // A locked animal still shakes the board but hits nothing.
    if (isLock())
        return;
    CtlGridMap* const map = CtlGridMap::getInstance();
    for (int column = 0; column < getSide(); column++) {
        if (map->canBeat(getCellBelow(column)))
            map->beat(getCellBelow(column), false, true);
    }
}

// ---- Leaving

void BlockAnimal::collect() {
    if (!canDropBase())
        return;
    unscheduleAllCallbacks();
    dead();
    removeAndChangeGridState(exitSeconds);
}
