#pragma once

// Levels as text, for the sample levels and for tests. FORMAT.md describes the form.

#include <functional>
#include <string>
#include <vector>

#include "Classes/board/level/LevelRecord.h"

namespace content {

/// Where a level stands on the map.
struct LevelSlot {
    /// The letter of one level set, or "" for all that have no level of their own there.
    std::string set;
    int number;

    std::string getName() const { return set + std::to_string(number); }
    auto operator<=>(const LevelSlot&) const = default;
};

/// Parses a name such as "12" or "C5". Throws an Error if there is no such set or number.
LevelSlot parseSlot(const std::string& name);

/// One level of a file.
struct LevelSource {
    /// It has the number of the first slot.
    s_level_cfg record;
    std::vector<LevelSlot> slots;
    /// "FILE:LINE" of its first line, for error messages.
    std::string place;
};

/// Parses any number of levels. Throws an Error that begins with "FILE:LINE: " at the first mistake.
std::vector<LevelSource> parseLevels(const std::string& text, const std::string& file);
/// Parses a text that holds exactly one level, such as "moves: 3; r r b / g . y". The record needs no repair,
/// so it can be given to CtlLevelData::setLevelData().
s_level_cfg parseLevel(const std::string& text);

/// Returns whether what falls from the cell comes to an exit for animals.
bool leadsToExit(Cell cell, const s_level_cfg& record);

/// Returns a grid on one line, as in "r r b / g . y". `tokenAt` answers for every place on the board. Holes
/// at the end of a row are left out, and so are rows of holes at the bottom.
std::string formatGrid(const std::function<std::string(const Cell&)>& tokenAt);
/// These return the record's grids like formatGrid(). A test can put the grid that it expects through
/// parseLevel() and one of them, and compare the result with the board in play whatever the spacing was.
std::string formatPieces(const s_level_cfg& record);
std::string formatTiles(const s_level_cfg& record);

}  // namespace content
