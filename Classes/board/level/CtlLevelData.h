#pragma once

#include <map>

#include "Classes/board/level/LevelRecord.h"
#include "Classes/game/Singleton.h"

/// The level being played. References that it returns show the next level once that is loaded, and pointers
/// to their elements are valid until then.
///
/// Whatever the blobs hold, the level is one that the board can be built from, and that can be won: see
/// repairLevel(). Data words are the exception. They are never negative, but a piece must check its own
/// before it uses it as an index.
class CtlLevelData : public Singleton<CtlLevelData> {
public:
    /// Loads a level, counted from 1, of the player's level set, and returns 0. If that fails it logs why and
    /// returns -1, and the level is then an empty one: no cells, no goals and no moves. Either way it has the
    /// number that was asked for.
    int initLvMesById(int level);
    /// Makes the record the current level, and sets game::_isMonsterMode from its goals. The record must not
    /// need repair.
    void setLevelData(const s_level_cfg& record);
    /// Forgets the level, as if none had been loaded.
    void freeMemory() { setLevelData(emptyLevel(-1)); }

    /// Returns the level's number, or -1 before the first level is loaded.
    int getLvId() const { return record_.level; }
    /// Returns the record as it was loaded, after any repair.
    const s_level_cfg& getRecord() const { return record_; }
    bool isTimeLevel() const { return record_.timeLevel; }
    /// Returns whether the level starts without its random pieces.
    bool isDropLevel() const { return record_.dropLevel; }
    /// Returns whether a large animal has been created since the level was loaded.
    bool isDropBigLevel() const { return dropBigLevel_; }
    void setDropBigLevel(bool dropBig) { dropBigLevel_ = dropBig; }

    int getMoveLimit() const { return record_.moveLimit; }
    /// Returns the scores for one, two and three stars.
    const std::array<float, 3>& getScoreTargets() const { return scoreTargets_; }
    /// Returns the goals, at most four, in the order of the record. Only that of paper can have a count of 0.
    const std::vector<LevelGoal>& getWinCondition() const { return goals_; }

    // ---- The board. A place outside it is a hole without a piece.

    /// These return combinations of the TILE_ bits.
    const board::PerCell<uint32_t>& getTileMap() const { return record_.tiles; }
    uint32_t getTileAt(const Cell& cell) const { return record_.tileAt(cell); }
    /// Returns what the cell starts with.
    LevelPiece getCandyAt(const Cell& cell) const;
    /// Returns whether the cell's tile is drawn in front of the pieces, as it is below a visible entrance.
    bool getTileInCandyFront(const Cell& cell) const;

    /// Returns the portals. The board has a cell at both ends of each.
    const std::vector<s_portal>& getPortals() const { return record_.portals; }
    /// Returns whether any portal is visible.
    bool hasPortals() const;

    // ---- New pieces

    const std::vector<s_spawn_tile>& getSpawnTiles() const { return record_.spawnTiles; }
    /// Returns the rules that the level defines, by index.
    const std::map<int, SpawnRule>& getAllRules() const { return rules_; }
    /// Returns the rule with that index, or an empty one if the level has none.
    const SpawnRule& getRule(int index) const;
    /// Returns the rule with the lowest index, or an empty one if the level has no rules.
    const SpawnRule& getFirstRule() const;

    /// These return limits of 0 where the level sets none.
    s_candy_mes getCandyMes(ITEM_KIND kind) const;
    s_candy_mes getFilbertMes() const { return getCandyMes(ITEM_KIND_FILBERT); }
    /// Returns what a hat can open into. The list may be empty and may hold any type.
    const std::vector<LevelPiece>& getHat() const { return record_.hat; }
    const NewDrop& getNewDrop() const { return record_.newDrop; }

private:
    s_level_cfg record_ = emptyLevel(-1);
    std::array<float, 3> scoreTargets_{};
    std::vector<LevelGoal> goals_;
    std::map<int, SpawnRule> rules_;
    bool dropBigLevel_ = false;

    static s_level_cfg emptyLevel(int level);
};
