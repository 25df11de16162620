/*
 * Turns a tap into a move, in two stages that share tapped_, group_ and status_. startCheckMerge()
 * judges the tap and records it; takeMove() later consumes the accepted status and finds the group
 * again, and startMergeDoWork() carries the move out. That clears a plain group, sets off a lone
 * special piece, or combines adjacent special pieces through specialMerge() and speDoWork(). The
 * score counters are zeroed before the first hit and read after the last.
 */
#include "Classes/board/CtlCandyMerge.h"

#include <algorithm>
#include <utility>

#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/MonsterFeeding.h"
#include "Classes/effects/clear/EfxCandyDieFactory.h"
#include "Classes/effects/clear/EfxCandyMerge.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/ColoredCandy.h"
#include "Classes/pieces/SpecialCandy.h"

namespace {

constexpr size_t largestPlainGroup = 4;
constexpr float combinationSoundDelay = 0.26f;

/// Returns 0 for a striped piece, 1 for a bomb and 2 for a colour bomb.
int strengthOf(const GameCandy* special) {
    return special->getType() == CANDY_TYPE_RAINBOW ? 2 : special->getType() == CANDY_TYPE_BOMB ? 1 : 0;
}

/// By the strengths of the strongest and the second strongest piece.
constexpr EFX_TYPE combinations[3][3] = {
    {EFX_TYPE_SMALL_CROSS},
    {EFX_TYPE_BIG_CROSS, EFX_TYPE_BIG_BOMB},
    {EFX_TYPE_RAINBOW_HV, EFX_TYPE_RAINBOW_BOMB, EFX_TYPE_RAINBOW_ALL},
};

}  // namespace

// From level 2 on, 5 pieces make a CANDY_TYPE_HOR, 6 a CANDY_TYPE_VER, 7 or 8 a CANDY_TYPE_BOMB,
// and 9 or more a CANDY_TYPE_RAINBOW.
CANDY_TYPE CtlCandyMerge::calcMergeResult(size_t size) {
    if (game::_lvId < 2 || size <= largestPlainGroup)
        return CANDY_TYPE_NONE;
    if (size <= 6)
        return size == 5 ? CANDY_TYPE_HOR : CANDY_TYPE_VER;
    return size <= 8 ? CANDY_TYPE_BOMB : CANDY_TYPE_RAINBOW;
}

// ---- The tap

MergeStatus CtlCandyMerge::startCheckMerge(const Cell& cell) {
    // The first of two taps in one frame holds.
    if (status_ == MergeStatus::Accepted)
        return MergeStatus::Refused;
    discardCombination();
    // Must be set before findMove(), which starts its search from this cell.
    tapped_ = cell;
    status_ = findMove();
    // May be null after a refused tap. The branches below use it only for Alone and Accepted,
    // which findMove() returns only if canJoinGroup() has found a piece in the cell.
    GameCandy* const tapped = CtlGridMap::getInstance()->getCandy(cell);
    if (status_ == MergeStatus::Alone)
        tapped->candyShake(cell);
    else if (status_ == MergeStatus::Accepted && !tapped->isSpeCandy() && group_.size() <= largestPlainGroup)
        QQplaySoundEffect("sound_die_candy_normal.mp3");
    return status_;
}

MergeStatus CtlCandyMerge::findMove() {
    // Emptied first, so that posInKillMap() matches nothing after a refused tap or a piece on its
    // own.
    group_.clear();
    const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(tapped_);
    if (!grid || !canJoinGroup(*grid))
        return MergeStatus::Refused;
    board::PerCell<bool> taken{};
    CandyGroup group = findGroup(*grid, &taken);
    if (group.size() == 1 && !grid->getCandy()->isSpeCandy())
        return MergeStatus::Alone;
    // findGroup() puts the seed first. Sorting replaces that with board order, so the tapped cell
    // has to be recognised by tapped_, not by its place in the list.
    std::sort(group.begin(), group.end(),
              [](const Cell& a, const Cell& b) { return board::indexOf(a) < board::indexOf(b); });
    group_ = std::move(group);
    return MergeStatus::Accepted;
}

bool CtlCandyMerge::posInKillMap(const Cell& cell) const {
    return std::find(group_.begin(), group_.end(), cell) != group_.end();
}

// ---- The move

bool CtlCandyMerge::takeMove() {
    // An effect may have hit some of the group's pieces since the tap, so the group is found again.
    return std::exchange(status_, MergeStatus::None) == MergeStatus::Accepted &&
           findMove() == MergeStatus::Accepted;
}

// Requires that takeMove() has just returned true: the tapped cell is dereferenced without a
// check, and group_ must match the board.
void CtlCandyMerge::startMergeDoWork() {
    plainCount_ = 0;
    extraScore_ = 0;
    CtlGridMap* const map = CtlGridMap::getInstance();
    const GameCandy& tapped = *map->getCandy(tapped_);
    const bool combined = tapped.isSpeCandy() && group_.size() > 1;
    if (combined)
        combine(tapped);
    else if (tapped.isSpeCandy())
        map->beat(tapped_, false, false);
    else
        clear(tapped);
    showTotalScore(combined);
}

void CtlCandyMerge::clear(const GameCandy& tapped) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Copied, because the tapped piece is itself hit in the loop, and the colour is needed after
    // it.
    const CANDY_TYPE type = tapped.getType();
    const CANDY_COLOR color = tapped.getColor();
    // Pieces of an unknown type look plain and form groups, but make no special piece and feed no monster.
    const bool isKnown = type == CANDY_TYPE_NORMAL || type == CANDY_TYPE_CLOCK;
    const CANDY_TYPE special = isKnown ? calcMergeResult(group_.size()) : CANDY_TYPE_NONE;
    // Called while the whole group is still on the board, before the loop hits any of it.
    const bool fed = isKnown && doBeatMonster(group_);

    for (const Cell& cell : group_) {
        auto* const candy = static_cast<ColoredCandy*>(map->getCandy(cell));
        // Checked right before each hit, so that a cell whose piece is gone or can't be hit now is
        // passed over.
        if (!candy || !map->canBeat(cell))
            continue;
        // The cell of the new special piece stays held, or a piece would fall in on top of it.
        const bool becomesSpecial = special != CANDY_TYPE_NONE && cell == tapped_;
        candy->setBeatNaber(true);
        if (special != CANDY_TYPE_NONE) {
            // If doBeatMonster() returned true, the pieces don't run towards the tapped cell.
            // Instead, all but the tapped one are flagged through setMergeToSpe().
            if (!fed)
                candy->mergeAnim(tapped_);
            candy->setMergeToSpe(fed && !becomesSpecial);
        }
        map->beat(cell, becomesSpecial, false);
    }
    if (special != CANDY_TYPE_NONE)
        engine::create<EfxCandyMerge>()->start(tapped_, special, color);
}

// ---- Combinations

void CtlCandyMerge::specialMerge(const GameCandy& tapped) {
    std::vector<SpecialCandy*> pieces;
    for (const Cell& cell : group_) {
        GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
        if (candy && candy->isSpeCandy())
            pieces.push_back(static_cast<SpecialCandy*>(candy));
    }
    // Returns before anything is discarded, so a combination that was prepared earlier survives a
    // call that finds no partner.
    if (pieces.size() < 2)
        return;
    discardCombination();
    combination_.cell = tapped.getLogicPos();
    for (SpecialCandy* const piece : pieces) {
        piece->setSpe();
        // Collected before the sort below, so these cells keep the order of the group.
        combination_.cells.push_back(piece->getLogicPos());
    }
    std::stable_sort(pieces.begin(), pieces.end(),
                     [](const GameCandy* a, const GameCandy* b) { return strengthOf(a) > strengthOf(b); });
    // The sort puts the stronger piece first, so the unfilled entries of the table are never
    // reached. A colour bomb with a striped piece has strengths 2 and 0, which gives
    // EFX_TYPE_RAINBOW_HV.
    combination_.kind = combinations[strengthOf(pieces[0])][strengthOf(pieces[1])];
    // Of the special pieces, only colour bombs have a colour.
    combination_.color = tapped.getColor() != CANDY_COLOR_NONE ? tapped.getColor() : pieces[0]->getColor();

    // Created here but not started: combine() first hands it to the pieces' animations, and
    // speDoWork() starts it.
    combinationEffect_ = EfxCandyDieFactory::create(combination_.kind);
    combinationEffect_->initPosition(combination_.cell);
}

void CtlCandyMerge::discardCombination() {
    combination_ = {};
    if (const engine::WeakPtr<EfxCandyDie> effect = std::exchange(combinationEffect_, nullptr))
        effect->removeFromParent();
}

bool CtlCandyMerge::speDoWork() {
    // The fields are emptied before the effect starts, so one combination runs at most once and a
    // second call returns false.
    const engine::WeakPtr<EfxCandyDie> effect = std::exchange(combinationEffect_, nullptr);
    const s_spe_merge combination = std::exchange(combination_, {});
    if (!effect)
        return false;
    effect->scheduleOnce([](float) { QQplaySoundEffect("sound_candy_merge_efx.mp3"); }, combinationSoundDelay,
                         "SCHEDULE_SPE_MERGE_AUDIO_EFX");
    effect->start(combination.cell, combination.color, combination.cells);
    return true;
}

void CtlCandyMerge::combine(const GameCandy& tapped) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Has to come first, because it creates the effect that each mergeAnim() below receives.
    specialMerge(tapped);
    for (const Cell& cell : group_) {
        // The cast holds because a group never mixes special and other pieces, and the tapped
        // piece is special.
        static_cast<SpecialCandy*>(map->getCandy(cell))->mergeAnim(tapped_, combinationEffect_.get());
        map->beat(cell, true, false);
    }
    speDoWork();
}

bool CtlCandyMerge::processSpeMerge(const Cell& cell) {
    const GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
    if (candy && candy->isSpeCandy())
        specialMerge(*candy);
    // Tells whether the cell has a piece at all, not whether a combination was prepared.
    return candy != nullptr;
}

bool CtlCandyMerge::isHV(const GameCandy* candy) {
    return candy->getType() == CANDY_TYPE_HOR || candy->getType() == CANDY_TYPE_VER;
}

void CtlCandyMerge::showTotalScore(bool combined) const {
    const int score = CtlGameScore::scoreOfGroup(plainCount_) + extraScore_;
    // The doubling covers the extra score as well: 60 for the group and 20 extra give 160 in a
    // combination, and 80 otherwise.
    CtlGameScore::getInstance()->addScore(combined ? 2 * score : score);
}
