/*
 * Moves a green ghost around the board and takes lives from one that has been stopped. initUI()
 * splits the data word into green_ and lives_, which decide the rest. moveToNext() gathers the
 * neighbours that pass canTakeGhost() and swapWith() trades cells with one of them. The first hit
 * on a green ghost only ends its wandering; later hits must be delayed ones to cost a life.
 */
#include "Classes/pieces/types/monsters/GameCandyPiggy.h"

#include <algorithm>
#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyPiggy.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr int livesMask = 0xf;
constexpr int greenBit = 0x10;
constexpr float swapDelay = 1.0f / 3;
constexpr float swapSeconds = 2.0f / 3;

// The null test comes first, so that a neighbour without a grid is passed over. Another ghost is
// refused too.
bool canTakeGhost(const CtlGrid* grid) {
    return grid && grid->getState() == GRID_STATE_NORMAL && grid->canDrop() && !grid->isBigCandy() &&
           grid->getCandy()->getType() != CANDY_TYPE_PIGGY && !grid->getCandy()->isFixed();
}

}  // namespace

GameCandyPiggy::GameCandyPiggy()
    : FigureCandy({.drops = true, .releasesCell = true, .goal = WIN_CANDY_PIGGY}) {}

void GameCandyPiggy::initUI() {
    green_ = (data_ & greenBit) != 0;
    // A data word of 0x12 means green with 2 lives. With 0x10 the low bits are 0, and the ghost
    // still gets 1 life.
    lives_ = std::max(data_ & livesMask, 1);
    countAsItem(CtlCandyNumPiggy::getInstance());
    CtlCandyPiggy::getInstance()->registerCandy(this);
    showFigure("ghost", "ghost");
}

std::string GameCandyPiggy::getIdle() const {
    return variantOf(getColorName() + "_normal_", {4, 4, 1});
}

void GameCandyPiggy::playVoice() const {
    if (startled_ || data_ == 1)
        playHitSound("sound_candy_ghost_1.mp3");
    else if (data_ == 2 || data_ == (greenBit | 1))
        playHitSound("sound_candy_ghost_2.mp3");
}

void GameCandyPiggy::onTap(const Cell& /*cell*/) {
    playVoice();
    play(getColorName() + "_tap");
}

void GameCandyPiggy::beatSelf(bool delayed) {
    if (green_) {
        playHitSound("sound_candy_ghost_2.mp3");
        play("green_dying");
        green_ = false;
        // playVoice() reads this at the next hit that counts, which clears it only after the voice
        // has played.
        startled_ = true;
        // The swap booster makes its copy from the data word.
        data_ = lives_;
        return;
    }
    if (!delayed)
        return;
    playVoice();
    startled_ = false;
    if (lives_ > 1) {
        data_ = --lives_;
        play("purple_dying");
    } else {
        dead();
        collectItem();
        removeAndChangeGridState(getDeadDelay());
    }
}

// ---- Wandering

void GameCandyPiggy::moveToNext() {
    // A ghost that is locked or still in motion misses its turn; nothing is saved up for later.
    if (!green_ || isLock() || !isAtRest())
        return;
    std::vector<GameCandy*> partners;
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right}) {
        const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(neighborOf(getLogicPos()));
        if (canTakeGhost(grid))
            partners.push_back(grid->getCandy());
    }
    if (!partners.empty())
        swapWith(OrvUtil::pick(partners));
}

void GameCandyPiggy::swapWith(GameCandy* partner) {
    playHitSound("sound_candy_ghost_moving.mp3");
    play("green_move");
    // Both grids are looked up before the loop puts new pieces into them, so each piece gets the
    // other's old cell.
    const std::pair<GameCandy*, CtlGrid*> moves[] = {{this, partner->getCtlGrid()}, {partner, getCtlGrid()}};
    for (const auto& [piece, grid] : moves) {
        grid->setCandy(piece);
        // canTakeGhost() accepts only GRID_STATE_NORMAL, so no other ghost can choose either cell
        // during the swap.
        grid->setState(GRID_STATE_BUSY);
        piece->runInCell(Sequence::create(
            {DelayTime::create(swapDelay), MoveTo::create(swapSeconds, piece->getCellPosition())}));
    }
    // The delay equals the wait plus the slide, 1 second in all. The partner's cell is stored by
    // value, so the callback needs no pointer to the partner.
    after(swapDelay + swapSeconds, "GameCandy_swap", [this, other = partner->getLogicPos()] {
        releaseCells();
        CtlGridMap::getInstance()->release(other);
    });
}
