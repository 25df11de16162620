/*
 * Puts a level record right in place and reports what was wrong with it. repairLevel() runs a
 * fixed table of small repairs over the record. Each returns whether it found its kind of problem,
 * and the texts of those that did make up the result. Circles of portals are found by walking
 * backwards, from a portal's exit to the cells that feed it. addMissingGoal() is a separate step
 * and belongs after repairLevel(), which can blank the only open goal.
 */
#include "Classes/board/level/LevelRepair.h"

#include <algorithm>

namespace {

/// Returns the cell whose piece falls into `cell`, or noCell.
Cell sourceOf(const s_level_cfg& record, const Cell& cell) {
    const Cell above = cell - board::cellAt(0, 1);
    // A cell that spawns its own pieces takes none from the cell above it.
    const bool fromAbove = record.hasCell(above) && (record.tileAt(cell) & TILE_SPAWN) == 0;
    Cell source = fromAbove ? above : board::noCell;
    for (const s_portal& portal : record.portals) {
        if (portal.entrance == above)
            return board::noCell;
        if (portal.exit == cell)
            source = portal.entrance;
    }
    return source;
}

/// In a circle with one empty cell the pieces would fall for ever.
bool closesCircle(const s_level_cfg& record, const s_portal& portal) {
    Cell cell = portal.exit;
    // The walk goes against the fall. With an exit at (2, 1), its entrance at (2, 4) and plain
    // cells between, it visits (2, 4), (2, 3), (2, 2) and then (2, 1) again, which closes the
    // circle. A circle has at most cellCount cells, so that many steps are enough. The limit also
    // ends a walk that runs into a circle without this exit in it, which would otherwise never
    // stop.
    for (int steps = 0; steps < board::cellCount && cell != board::noCell; steps++) {
        cell = sourceOf(record, cell);
        if (cell == portal.exit)
            return true;
    }
    return false;
}

/// Returns the first colour of which new candies come in, or CANDY_COLOR_NONE.
CANDY_COLOR findRefilledColor(const s_level_cfg& record) {
    for (const s_level_cfg::RuleGroup& group : record.rules) {
        // Only spawn cells matter here. A group from which nothing but pieces of the starting
        // board draw brings in no new candies.
        const auto draws = [&group](const s_spawn_tile& tile) { return tile.rule == group.index; };
        if (std::none_of(record.spawnTiles.begin(), record.spawnTiles.end(), draws))
            continue;
        for (const s_drop_candy_mes& entry : group.entries) {
            if (entry.type == CANDY_TYPE_NORMAL && isOrdinaryColor(entry.color) && entry.weight > 0)
                return entry.color;
        }
    }
    return CANDY_COLOR_NONE;
}

/// Returns the colour of which the board has the most candies at the start, or red if it has none.
CANDY_COLOR findCommonestColor(const s_level_cfg& record) {
    const auto count = [&record](int color) {
        return std::count_if(record.pieces.begin(), record.pieces.end(), [color](const LevelPiece& piece) {
            return piece.type == CANDY_TYPE_NORMAL && piece.color == color;
        });
    };
    int commonest = CANDY_COLOR_RED;
    for (int color = CANDY_COLOR_RED; color <= CANDY_COLOR_PINK; color++) {
        // The strict comparison keeps the earlier colour when two are equally frequent, and keeps
        // red when every count is zero.
        if (count(color) > count(commonest))
            commonest = color;
    }
    return static_cast<CANDY_COLOR>(commonest);
}

/// Returns whether soap, which lays paper, is on the board at the start or can come in.
bool hasSoap(const s_level_cfg& record) {
    const auto isSoap = [](const auto& piece) { return piece.type == CANDY_TYPE_WASHER && piece.data == 2; };
    const auto bringsSoap = [&](const s_level_cfg::RuleGroup& group) {
        const auto draws = [&group](const auto& cell) { return cell.rule == group.index; };
        // A group that contains soap is not enough: a piece on the board or a spawn cell must also
        // draw from it.
        return std::any_of(group.entries.begin(), group.entries.end(), isSoap) &&
               (std::any_of(record.pieces.begin(), record.pieces.end(), draws) ||
                std::any_of(record.spawnTiles.begin(), record.spawnTiles.end(), draws));
    };
    return std::any_of(record.pieces.begin(), record.pieces.end(), isSoap) ||
           std::any_of(record.rules.begin(), record.rules.end(), bringsSoap);
}

// The functions below return whether they found anything.

bool removeUnknownGoals(s_level_cfg& record) {
    bool changed = false;
    for (LevelGoal& goal : record.goals) {
        // A slot with a count of zero is unused, so its kind is not looked at and it is not
        // reported.
        if (goal.count != 0 && isFreeGoalNumber(goal.kind)) {
            goal = {};
            changed = true;
        }
    }
    return changed;
}

/// A gold box pays three coins at a time, and shuts when the goal needs fewer.
bool roundUpCoins(s_level_cfg& record) {
    constexpr int coinsAtOnce = 3;
    bool changed = false;
    for (LevelGoal& goal : record.goals) {
        if (goal.kind == WIN_CANDY_COIN && goal.count % coinsAtOnce != 0) {
            // A goal of 7 coins leaves a remainder of 1, so 2 are added and it becomes 9.
            // Multiples of three, zero included, never get here.
            goal.count += coinsAtOnce - goal.count % coinsAtOnce;
            changed = true;
        }
    }
    return changed;
}

bool replaceUnknownPieces(s_level_cfg& record) {
    bool changed = false;
    // Board pieces, hat pieces and rule entries share these three fields, so one generic lambda
    // serves them all. The copy taken first tells whether any field has changed.
    const auto repair = [&changed](auto& piece) {
        const auto stored = piece;
        if (piece.type > CANDY_TYPE_SUPER_BIG)
            piece.type = CANDY_TYPE_NORMAL;
        if (piece.color > CANDY_COLOR_SILVER)
            piece.color = CANDY_COLOR_NONE;
        // This keeps the low bits and is no clamp: a word that is too large can become any value
        // up to maxData.
        piece.data &= LevelPiece::maxData;
        changed = changed || piece != stored;
    };
    std::for_each(record.pieces.begin(), record.pieces.end(), repair);
    std::for_each(record.hat.begin(), record.hat.end(), repair);
    for (s_level_cfg::RuleGroup& group : record.rules)
        std::for_each(group.entries.begin(), group.entries.end(), repair);
    return changed;
}

bool removeUnknownRules(s_level_cfg& record) {
    // Cells that draw from an erased group keep their rule number. usesMissingRule() runs later
    // and can report them.
    return std::erase_if(record.rules, [](const auto& group) { return group.index >= spawnRuleCount; }) != 0;
}

bool removeStraySpawnTiles(s_level_cfg& record) {
    // Only the bounds of the board are tested, not whether the level has a cell at that position.
    return std::erase_if(record.spawnTiles, [](const auto& tile) { return !board::contains(tile.pos); }) != 0;
}

bool removeStrayPortals(s_level_cfg& record) {
    const auto isStray = [&record](const s_portal& portal) {
        return !record.hasCell(portal.entrance) || !record.hasCell(portal.exit);
    };
    return std::erase_if(record.portals, isStray) != 0;
}

bool removeCircles(s_level_cfg& record) {
    // The lambda reads the record afresh on each call, so it sees the portals that are left after
    // an erasure.
    const auto closes = [&record](const s_portal& portal) { return closesCircle(record, portal); };
    // Removing one portal can join the cells of another circle, so the search starts again each time.
    for (bool changed = false;; changed = true) {
        // Portals are tried in their stored order, so the first one that lies on a circle is the
        // one that goes. Each round erases one portal, which bounds the number of rounds.
        const auto portal = std::find_if(record.portals.begin(), record.portals.end(), closes);
        if (portal == record.portals.end())
            return changed;
        record.portals.erase(portal);
    }
}

/// This changes nothing, since a missing rule counts as an empty one.
bool usesMissingRule(s_level_cfg& record) {
    // The record is not const only because the function has to fit Repair::run.
    const auto isMissing = [&record](const auto& user) {
        return user.rule != LevelPiece::noRule && !record.definesRule(user.rule);
    };
    return std::any_of(record.pieces.begin(), record.pieces.end(), isMissing) ||
           std::any_of(record.spawnTiles.begin(), record.spawnTiles.end(), isMissing);
}

// One entry of the table: a function that mends the record and returns whether it found anything,
// and the text to report if it did.
struct Repair {
    bool (*run)(s_level_cfg&);
    const char* problem;
};

// The order matters. Unknown rules and stray spawn cells go before usesMissingRule() looks at what
// is left, and stray portals go before removeCircles(), whose walk then starts and continues on
// cells that exist.
constexpr Repair repairs[] = {
    {removeUnknownGoals, "a goal is of a kind for which nothing counts"},
    {roundUpCoins, "a goal of coins is no multiple of three"},
    {replaceUnknownPieces, "a piece has a type, a colour or a data word out of range"},
    {removeUnknownRules, "a rule has an index above 7"},
    {removeStraySpawnTiles, "a spawn cell lies outside the board"},
    {usesMissingRule, "a cell draws from a rule that the level does not define"},
    {removeStrayPortals, "a portal ends where there is no cell"},
    {removeCircles, "portals lead round in a circle"},
};

}  // namespace

std::vector<std::string> repairLevel(s_level_cfg& record) {
    std::vector<std::string> problems;
    for (const Repair& repair : repairs) {
        // Every repair runs, whatever the earlier ones found. Each adds at most one line, however
        // many goals, pieces or portals it had to change.
        if (repair.run(record))
            problems.emplace_back(repair.problem);
    }
    return problems;
}

bool addMissingGoal(s_level_cfg& record) {
    const auto isOpen = [](const LevelGoal& goal) { return goal.count > 0; };
    const auto isPaper = [](const LevelGoal& goal) { return goal.kind == WIN_CANDY_PAPER; };
    // Paper counts as a goal even at a count of zero, provided that soap can lay some during play.
    if (std::any_of(record.goals.begin(), record.goals.end(), isOpen) ||
        (std::any_of(record.goals.begin(), record.goals.end(), isPaper) && hasSoap(record)))
        return false;
    constexpr int smallestGroup = 2;
    CANDY_COLOR color = findRefilledColor(record);
    // With 20 moves the goal is 20 candies. The lower bound of 1 keeps a level without moves from
    // getting a goal that is already met.
    int count = std::max(record.moveLimit, 1);
    if (color == CANDY_COLOR_NONE) {
        // Nothing refills the board with an ordinary colour, so the goal has to be met from the
        // candies that lie there at the start.
        color = findCommonestColor(record);
        count = smallestGroup;
    }
    // No goal is open at this point, so overwriting the last slot loses none that is still to be
    // met. The sum relies on the colour goals standing in the same order as the colours: the
    // colour two after red gives the goal two after WIN_CANDY_RED.
    record.goals.back() = {static_cast<WIN_CANDY>(WIN_CANDY_RED + (color - CANDY_COLOR_RED)), count};
    return true;
}
