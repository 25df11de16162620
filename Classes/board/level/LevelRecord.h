#pragma once

// A level as its record in the data blob holds it, with every field unpacked. The content's tools use these
// types too, so they depend on nothing of the running game.

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/board/WinCandy.h"
#include "Classes/pieces/CandyType.h"

// ---- The bits of a value of the tile map. A value of 0 is a hole in the board.

constexpr uint32_t TILE_CELL = 0x1;
/// See paperDataOf().
constexpr uint32_t TILE_PAPER = 0x2;
constexpr uint32_t TILE_LOCK = 0x4;
/// New pieces enter here.
constexpr uint32_t TILE_SPAWN = 0x8;
/// Animals may enter here, if it is a spawn cell too.
constexpr uint32_t TILE_ANIMAL_ENTRY = 0x10;
/// Animals that stand here are collected.
constexpr uint32_t TILE_EXIT = 0x20;
constexpr uint32_t TILE_CURTAIN_TOP = 0x40;
constexpr uint32_t TILE_CURTAIN = 0x80;
constexpr uint32_t TILE_PUZZLE = 0x100;
/// The lowest bit of the paper's data word.
constexpr uint32_t TILE_PAPER_LAYER = 0x10000;

/// Returns the data word of a tile's paper. Its lowest bit is the paper's one layer.
constexpr int paperDataOf(uint32_t tile) {
    return static_cast<int>(tile / TILE_PAPER_LAYER & 7);
}

/// A level can define the spawn rules 0 to 7. Cells may refer to others, which count as empty.
constexpr int spawnRuleCount = 8;

/// What a level puts into one cell: nothing, a fixed piece, or a piece that is drawn from a spawn rule.
struct LevelPiece {
    static constexpr int noRule = -1;
    static constexpr int maxData = 0x7ffff;

    /// The code for GameCandyFactory, or CANDY_TYPE_NONE if the cell has no fixed piece.
    CANDY_TYPE type = CANDY_TYPE_NONE;
    CANDY_COLOR color = CANDY_COLOR_NONE;
    int data = 0;
    int rule = noRule;

    bool isRandom() const { return rule != noRule; }
    bool operator==(const LevelPiece&) const = default;
};

/// One goal of a level: its kind and the count to reach.
struct LevelGoal {
    WIN_CANDY kind = WIN_CANDY_RED;
    int count = 0;

    bool operator==(const LevelGoal&) const = default;
};

/// Pieces that fall out of the entrance cell go on in the exit cell.
struct s_portal {
    Cell entrance;
    Cell exit;
    bool visible = true;

    bool operator==(const s_portal&) const = default;
};

/// One entry of a spawn rule.
struct s_drop_candy_mes {
    CANDY_TYPE type = CANDY_TYPE_NONE;
    CANDY_COLOR color = CANDY_COLOR_NONE;
    int data = 0;
    int weight = 0;

    bool operator==(const s_drop_candy_mes&) const = default;
};

/// The pieces that a draw can give, each as likely as its weight.
using SpawnRule = std::vector<s_drop_candy_mes>;

/// One of the rules that a spawn cell draws from. A cell may have several.
struct s_spawn_tile {
    Cell pos;
    int rule = 0;
    int weight = 0;

    bool operator==(const s_spawn_tile&) const = default;
};

/// The kinds of falling piece whose number a level can limit.
enum ITEM_KIND : int {
    ITEM_KIND_FILBERT = 1,
    ITEM_KIND_GIFT = 2,
    ITEM_KIND_PIGGY = 3,
    ITEM_KIND_DOUGHNUT = 4,
    ITEM_KIND_EGG = 5,
    ITEM_KIND_CANDYJAR = 6,
    ITEM_KIND_UFO = 7,
    ITEM_KIND_SOAP = 8,
    ITEM_KIND_DIAMOND = 9,
};

/// The limits for one kind of item.
struct s_candy_mes {
    /// How many should be on the board at least, and how many may be at most.
    int minimum = 0;
    int maximum = 0;
    /// The moves between two new ones.
    int interval = 0;

    bool hasLimits() const { return minimum != 0 || maximum != 0 || interval != 0; }
    bool operator==(const s_candy_mes&) const = default;
};

/// Values that records carry, but that no rule of the game depends on.
struct NewDrop {
    std::array<bool, 4> flags{};
    int valueA = 0;
    int valueB = 0;

    bool operator==(const NewDrop&) const = default;
};

/// One level's record. The game reads it through CtlLevelData, which also applies the defaults.
struct s_level_cfg {
    struct Item {
        ITEM_KIND kind = ITEM_KIND_FILBERT;
        s_candy_mes limits;

        bool operator==(const Item&) const = default;
    };
    struct RuleGroup {
        int index = 0;
        SpawnRule entries;

        bool operator==(const RuleGroup&) const = default;
    };

    int level = 0;
    /// A drop level starts without its random pieces.
    bool dropLevel = false;
    bool timeLevel = false;
    /// The scores for one, two and three stars.
    std::array<int, 3> scoreTargets{};
    NewDrop newDrop;
    std::vector<Item> items;
    board::PerCell<uint32_t> tiles{};
    board::PerCell<LevelPiece> pieces{};
    std::vector<s_portal> portals;
    std::vector<RuleGroup> rules;
    std::vector<s_spawn_tile> spawnTiles;
    int moveLimit = 0;
    /// Places that are not used have a count of 0.
    std::array<LevelGoal, 4> goals{};
    /// What a hat can open into. Only the type and the colour are stored.
    std::vector<LevelPiece> hat;

    /// A place outside the board is a hole.
    uint32_t tileAt(const Cell& cell) const {
        return board::contains(cell) ? tiles[board::indexOf(cell)] : 0;
    }
    bool hasCell(const Cell& cell) const { return (tileAt(cell) & TILE_CELL) != 0; }
    bool definesRule(int index) const {
        return std::any_of(rules.begin(), rules.end(),
                           [index](const RuleGroup& rule) { return rule.index == index; });
    }
    bool operator==(const s_level_cfg&) const = default;
};
