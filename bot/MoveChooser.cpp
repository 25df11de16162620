/*
 * Chooses the next tap by rating each group on the board as it stands, without playing any move
 * out. An Appraisal first gives every cell a worth from the goals that are still open, and the
 * ratings then add up the cells that a tap would hit. Ordinary groups gain by the special piece
 * they would make, while groups of special pieces are charged for being used up. chooseMove() adds
 * a little chance and keeps the highest value. The appraisal describes one state of the board, so
 * it is made anew for each choice.
 */
#include "bot/MoveChooser.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Classes/board/CandyGroup.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/MonsterCandy.h"
#include "Classes/pieces/controllers/CtlCandyWasher.h"

namespace bot {

namespace {

// What things are worth to the player, in candies of a colour that a goal needs.
namespace worth {
// Ten of these weigh as much as one candy that a goal needs.
constexpr float candy = 0.1f;
constexpr float goalCandy = 1;
constexpr float obstacle = 1;
// This is also the limit from which Appraisal lists a cell as a goal. A clock, at 6, passes it as
// well. goalCandy must stay below it, or every wanted candy would count as a goal to get near to.
constexpr float goalHit = 4;
constexpr float clock = 6;
/// For each cell that an animal gets nearer to its exit.
constexpr float animalStep = 3;
/// For each candy that a monster is fed.
constexpr float food = 1.5f;
/// For stirring the board right beside a goal. It falls with the distance.
constexpr float nearGoal = 1.5f;
// The worth of a special piece is tripled if a goal needs it, and otherwise shrinks with the
// number of them on the board.
constexpr float striped = 5;
constexpr float bomb = 6;
constexpr float rainbow = 10;
/// For leaving a new special piece beside another one.
constexpr float pair = 4;
/// The most that wavering adds.
constexpr float whim = 0.4f;
}  // namespace worth

/// With so few moves left, no special piece is saved for later.
constexpr int lastMoves = 3;

CtlGridMap& map() {
    return *CtlGridMap::getInstance();
}

bool isNeeded(WIN_CANDY kind) {
    return CtlWinCondition::getInstance()->getRemaining(kind) > 0;
}

// Sides without a grid are left out, so there may be fewer than four entries, but none is null.
std::vector<const CtlGrid*> findNeighbors(const Cell& cell) {
    std::vector<const CtlGrid*> neighbors;
    for (const auto neighborOf : {OrvUtil::left, OrvUtil::up, OrvUtil::right, OrvUtil::down}) {
        if (const CtlGrid* const grid = map().getCtlGrid(neighborOf(cell)))
            neighbors.push_back(grid);
    }
    return neighbors;
}

// ---- Pieces

bool isAnimal(const GameCandy& candy) {
    // These pieces have to reach an exit, so a hit on them is worth nothing and their way down is
    // rated instead.
    return candy.getType() == CANDY_TYPE_FILBERT || candy.isFallingBlock();
}

bool isSoap(const GameCandy& candy) {
    return candy.getGoalKind() == WIN_CANDY_SOAP;
}

// A null candy is allowed, since the cast then gives null, too.
bool isLiveMonster(const GameCandy* candy) {
    const auto* const monster = dynamic_cast<const MonsterCandy*>(candy);
    return monster && !monster->isDead();
}

/// Returns whether a hit on the piece serves a goal, be it by what the piece gives.
bool servesGoal(const GameCandy& candy) {
    switch (candy.getType()) {
        case CANDY_TYPE_DOUGHNUT_MAKER:
            return isNeeded(WIN_CANDY_DOUGHNUT);
        case CANDY_TYPE_EGG_MAKER:
            return isNeeded(WIN_CANDY_EGG);
        case CANDY_TYPE_MELON_BIG:
            return isNeeded(WIN_CANDY_MELON);
        case CANDY_TYPE_PUZZLE:
            return isNeeded(WIN_CANDY_PUZZLE);
        case CANDY_TYPE_WASHER:
            // A washer that gives soap always counts. Any other one counts while there is not
            // enough paper.
            return isSoap(candy) || !CtlCandyWasher::isPaperEnough();
        case CANDY_TYPE_CAGE:
        case CANDY_TYPE_SUPER_BIG:
            return true;
        case CANDY_TYPE_MONSTER:
        case CANDY_TYPE_MONSTER_BIG:
            return isLiveMonster(&candy);
        default:
            // Animals are left out even if a goal needs them, because markWayOut() rates what
            // brings them nearer to it.
            return !isAnimal(candy) && isNeeded(candy.getGoalKind());
    }
}

/// Returns whether a group of this colour hits the piece beside it.
bool yieldsTo(const GameCandy& candy, CANDY_COLOR color) {
    switch (candy.getType()) {
        case CANDY_TYPE_PIGGY:
        case CANDY_TYPE_PIGGY_BIG:
        case CANDY_TYPE_MONSTER:
        case CANDY_TYPE_MONSTER_BIG:
            // Monsters are not hit but fed, which rateNeighbors() adds up separately.
            return false;
        case CANDY_TYPE_PEARL_BOX:
            return candy.getData() == 1;
        default:
            // A piece without a colour yields to any group, and a coloured one to its own colour.
            // Candies that can merge and soap do not yield.
            return !candy.canMergeBase() && !isSoap(candy) &&
                   (candy.getColor() == CANDY_COLOR_NONE || candy.getColor() == color);
    }
}

float worthOfSpecial(CANDY_TYPE type) {
    if (type == CANDY_TYPE_RAINBOW)
        return worth::rainbow;
    return type == CANDY_TYPE_BOMB ? worth::bomb : worth::striped;
}

// Whatever is neither rainbow nor bomb counts as striped, just as in worthOfSpecial(), so a
// further type would need its case in both.
WIN_CANDY goalOfSpecial(CANDY_TYPE type) {
    if (type == CANDY_TYPE_RAINBOW)
        return WIN_CANDY_RAINBOW;
    return type == CANDY_TYPE_BOMB ? WIN_CANDY_BOMB : WIN_CANDY_HV;
}

// ---- The board

/// What a hit is worth in each cell.
class Appraisal {
public:
    Appraisal() {
        for (const CtlGrid& grid : map().getGrids()) {
            const float value = appraise(grid);
            // The value is added, not assigned, because an animal visited earlier may already have
            // marked this cell as part of its way.
            values_[board::indexOf(grid.getLogicPos())] += value;
            // The cell's own value is tested, not the sum, because markWayOut() lists its cells
            // itself and they could get in twice.
            if (value >= worth::goalHit)
                goals_.push_back(grid.getLogicPos());
            if (grid.getCandy() && isAnimal(*grid.getCandy()))
                markWayOut(grid);
            // The count serves getScarcity(): with one special piece or none the share is 1, with
            // four it is 0.25.
            specials_ += grid.getCandy() && grid.getCandy()->isSpeCandy() ? 1 : 0;
        }
    }

    float at(const Cell& cell) const { return values_[board::indexOf(cell)]; }

    /// Returns the share of its worth that a special piece has. It falls with the number that lie around.
    float getScarcity() const { return 1 / std::max(static_cast<float>(specials_), 1.0f); }

    /// Returns the distance from the group to the nearest cell that serves a goal.
    float getDistanceToGoal(const CandyGroup& group) const {
        // This stays the result if the board has no goal, and then leaves very little of the bonus
        // for nearness.
        float nearest = board::cellCount;
        for (const Cell& goal : goals_) {
            for (const Cell& cell : group)
                nearest = std::min(nearest, std::abs(goal.x - cell.x) + std::abs(goal.y - cell.y));
        }
        return nearest;
    }

private:
    static float appraise(const CtlGrid& grid) {
        const GameTile& tile = *grid.getTile();
        if (grid.isTilePuzzle())
            return 0;
        // The lock comes before the contents, so a locked cell is worth what its lock is, whatever
        // lies below.
        if (tile.isLock()) {
            const bool needed = isNeeded(tile.getObjCurtain() ? WIN_CANDY_CURTAIN : WIN_CANDY_LOCK);
            return needed ? worth::goalHit : worth::obstacle;
        }
        const GameCandy* const candy = grid.getCandy();
        const float paper = tile.getPaperNum() > 0 && isNeeded(WIN_CANDY_PAPER) ? worth::goalHit : 0;
        if (!candy)
            return paper;
        if (candy->getType() == CANDY_TYPE_CLOCK)
            return paper + worth::clock;
        // Paper and candy add up: a wanted candy on needed paper is worth 4 + 1 = 5, any other
        // candy there 4.1.
        if (candy->canMergeBase())
            return paper + (servesGoal(*candy) ? worth::goalCandy : worth::candy);
        if (servesGoal(*candy))
            return worth::goalHit;
        // Fixed pieces and animals are worth nothing here, even on needed paper. Any other piece
        // counts as an obstacle with 1, or as 4 on needed paper.
        return candy->isFixed() || isAnimal(*candy) ? 0 : std::max(paper, worth::obstacle);
    }

    // Follows the fall of the animal down the column and through portals, and makes each cell on
    // the way worth clearing. Those cells become goals, too.
    void markWayOut(const CtlGrid& animal) {
        const CtlGrid* grid = &animal;
        // The limit ends the walk if portals lead in a circle.
        for (int step = 0; step < board::cellCount; step++) {
            // Tested before the first step, so an animal that is already at an exit marks nothing.
            if (CtlLevelData::getInstance()->getTileAt(grid->getLogicPos()) & TILE_EXIT)
                return;
            const s_portal* const portal = grid->getTile()->isPortalBegin();
            grid = map().getCtlGrid(portal ? portal->exit : OrvUtil::down(grid->getLogicPos()));
            // The way ends at the next animal, which marks the rest itself, so the cells below do
            // not count twice.
            if (!grid || (grid->getCandy() && isAnimal(*grid->getCandy())))
                return;
            values_[board::indexOf(grid->getLogicPos())] += worth::animalStep;
            goals_.push_back(grid->getLogicPos());
        }
    }

    board::PerCell<float> values_{};
    std::vector<Cell> goals_;
    int specials_ = 0;
};

// ---- Moves

struct Move {
    Cell cell = board::noCell;
    float value = 0;
};

/// Returns what the hits on the group's neighbours are worth.
float rateNeighbors(const CandyGroup& group, const Appraisal& appraisal) {
    const CANDY_COLOR color = map().getCandy(group[0])->getColor();
    // A set, because a neighbour that touches several cells of the group is hit only once.
    std::set<const CtlGrid*> neighbors;
    for (const Cell& cell : group) {
        for (const CtlGrid* const grid : findNeighbors(cell))
            neighbors.insert(grid);
    }
    float value = 0;
    bool feeds = false;
    for (const CtlGrid* const grid : neighbors) {
        const GameCandy* const candy = grid->getCandy();
        if (grid->isTileLock() || (candy && yieldsTo(*candy, color)))
            value += appraisal.at(grid->getLogicPos());
        feeds = feeds || isLiveMonster(candy);
    }
    // Feeding counts once, however many monsters are near: five candies beside two of them add 1.5
    // * 5 = 7.5.
    return value + (feeds ? worth::food * static_cast<float>(group.size()) : 0);
}

bool isBesideSpecial(const Cell& cell) {
    const std::vector<const CtlGrid*> neighbors = findNeighbors(cell);
    return std::any_of(neighbors.begin(), neighbors.end(), [](const CtlGrid* grid) {
        return grid->getCandy() && grid->getCandy()->isSpeCandy();
    });
}

Move rateGroup(const CandyGroup& group, const Appraisal& appraisal) {
    // A goal within the group adds the full 1.5, one at a distance of 1 adds 0.75, and one at 4
    // adds 0.3.
    float value =
        rateNeighbors(group, appraisal) + worth::nearGoal / (1 + appraisal.getDistanceToGoal(group));
    for (const Cell& cell : group)
        value += appraisal.at(cell);
    const CANDY_TYPE special = CtlCandyMerge::calcMergeResult(group.size());
    // Without a new special piece it does not matter which cell is tapped, so the first will do.
    // Below, the tapped cell is chosen for where the new piece will lie.
    if (special == CANDY_TYPE_NONE)
        return {group[0], value};

    // A bomb that a goal needs adds 6 * 3 = 18. One that is not needed adds 6 / 3 = 2 if three
    // special pieces are on the board.
    value += worthOfSpecial(special) * (isNeeded(goalOfSpecial(special)) ? 3 : appraisal.getScarcity());
    // A place beside another special piece takes precedence over one near a goal.
    const auto paired = std::find_if(group.begin(), group.end(), isBesideSpecial);
    if (paired != group.end())
        return {*paired, value + worth::pair * appraisal.getScarcity()};
    const auto isNearer = [&appraisal](const Cell& a, const Cell& b) {
        return appraisal.getDistanceToGoal({a}) < appraisal.getDistanceToGoal({b});
    };
    return {*std::min_element(group.begin(), group.end(), isNearer), value};
}

/// Returns roughly whether the special pieces, tapped at `tapped`, hit the cell.
bool reaches(const CandyGroup& specials, const Cell& tapped, const CtlGrid& grid) {
    const auto count = [&specials](CANDY_TYPE type) {
        return std::count_if(specials.begin(), specials.end(),
                             [type](const Cell& cell) { return map().getCandy(cell)->getType() == type; });
    };
    const float across = std::abs(grid.getLogicPos().x - tapped.x);
    const float along = std::abs(grid.getLogicPos().y - tapped.y);
    const auto bombs = static_cast<float>(count(CANDY_TYPE_BOMB));
    // A rainbow together with other special pieces reaches every cell. Alone, it reaches the
    // candies that have the colour of the tapped one.
    if (count(CANDY_TYPE_RAINBOW) > 0) {
        const GameCandy* const candy = grid.getCandy();
        return specials.size() > 1 ||
               (candy && candy->canMergeBase() && candy->getColor() == map().getCandy(tapped)->getColor());
    }
    // Bombs alone, or two and more with others, hit a square: one bomb reaches 1 cell each way,
    // which makes 3 by 3, and two make 5 by 5.
    if (bombs >= 2 || bombs == static_cast<float>(specials.size()))
        return std::max(across, along) <= bombs;
    // Any other combination hits a cross through the tapped cell. Without a bomb it is one row and
    // one column wide, and with one bomb three of each.
    if (specials.size() > 1)
        return std::min(across, along) <= bombs;
    // A single striped piece is left here, which clears its row or its column.
    return (count(CANDY_TYPE_HOR) > 0 ? along : across) == 0;
}

Move rateSpecials(const CandyGroup& specials, const Appraisal& appraisal) {
    // A special piece is kept until its blast is worth as much as making another.
    float cost = 0;
    for (const Cell& cell : specials) {
        const CANDY_TYPE type = map().getCandy(cell)->getType();
        // A piece that a goal needs lowers the cost, so using it is rewarded. Otherwise the
        // scarcity counts twice: the only bomb costs 6, but one of two costs 6 * 0.5 * 0.5 = 1.5.
        if (isNeeded(goalOfSpecial(type)))
            cost -= worthOfSpecial(type);
        else if (CtlMoveLimit::getInstance()->getMoveLimit() > lastMoves)
            cost += worthOfSpecial(type) * appraisal.getScarcity() * appraisal.getScarcity();
    }
    Move best;
    // Each cell of the group is tried, because the blast is centred on the one that is tapped.
    for (const Cell& tapped : specials) {
        float value = -cost;
        for (const CtlGrid& grid : map().getGrids())
            value += reaches(specials, tapped, grid) ? appraisal.at(grid.getLogicPos()) : 0;
        // The first cell is taken whatever its value, which may be below zero when the cost
        // exceeds the blast.
        if (best.cell == board::noCell || value > best.value)
            best = {tapped, value};
    }
    return best;
}

}  // namespace

Cell chooseMove(std::mt19937& random) {
    const Appraisal appraisal;
    // findGroup() gets this to mark the cells of a group, so that the other cells of the same
    // group are skipped.
    board::PerCell<bool> taken{};
    Move best;
    for (const CtlGrid& grid : map().getGrids()) {
        if (taken[board::indexOf(grid.getLogicPos())] || !canJoinGroup(grid))
            continue;
        const CandyGroup group = findGroup(grid, &taken);
        const bool isSpecial = grid.getCandy()->isSpeCandy();
        // A special piece can be tapped alone, but ordinary candies need at least two.
        if (!isSpecial && group.size() < 2)
            continue;
        Move move = isSpecial ? rateSpecials(group, appraisal) : rateGroup(group, appraisal);
        // This adds at most 0.4 * 99 / 100 = 0.396, less than half a wanted candy, so it decides
        // between moves that are almost equal. One number is drawn for each group that is rated.
        move.value += worth::whim * static_cast<float>(random() % 100) / 100;
        if (best.cell == board::noCell || move.value > best.value)
            best = move;
    }
    // This is noCell only if no group could be tapped, since even a move with a negative value is
    // taken when there is no better one.
    return best.cell;
}

}  // namespace bot
