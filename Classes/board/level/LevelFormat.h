#pragma once

// The layout of the level blobs, as far as the decoder and the content's encoder share it.
//
// The index blob has three bytes for each level from 1 on: the offset of its record in the data blob. Numbers
// are little-endian and unaligned. level_decode() shows the order of a record's fields.

#include <cstdint>
#include <string>

#include "Classes/board/level/LevelRecord.h"

namespace level_format {

/// The level sets, by game::_levelType. Any other type plays the first.
struct LevelSet {
    int type;
    const char* suffix;

    std::string dataFile() const { return std::string("levels_1630_v5") + suffix + ".png"; }
    std::string indexFile() const { return std::string("levelsIndex_1630_v5") + suffix + ".png"; }
};
constexpr LevelSet levelSets[] = {{1, ""}, {2, "_B"}, {3, "_C"}, {5, "_E"}, {6, "_F"}};

/// Every set has a record for each of the levels from 1 to this.
constexpr int levelCount = 1630;
constexpr int indexEntryBytes = 3;

constexpr int maxItems = 20;
constexpr int maxStreamBytes = 90;
constexpr int maxPortals = 50;
constexpr int maxRuleGroups = 20;
constexpr int maxSpawnTiles = 50;
constexpr int maxHatBytes = 200;

/// Some adjacent bits of a word.
struct Field {
    int shift;
    int width;

    constexpr int max() const { return (1 << width) - 1; }
    constexpr int of(uint32_t word) const { return static_cast<int>(word >> shift) & max(); }
    constexpr uint32_t put(int value) const { return static_cast<uint32_t>(value & max()) << shift; }
};

constexpr Field headerLevel{0, 13}, headerDrop{13, 1}, headerTime{14, 1};
constexpr Field newDropA{0, 6}, newDropB{6, 6}, newDropFlags[] = {{12, 1}, {13, 1}, {14, 1}, {15, 1}};
constexpr Field itemMinimum{0, 5}, itemMaximum{5, 5}, itemInterval{10, 6};
constexpr Field entranceRow{0, 4}, entranceColumn{4, 4}, exitRow{8, 4}, exitColumn{12, 4};
constexpr Field groupRule{0, 4}, groupSize{4, 4};
constexpr Field spawnRule{0, 5}, spawnWeight{5, 11};
/// A word of the piece map. `pieceRule` is the index of a rule plus one, or 0 for a fixed piece.
constexpr Field pieceType{0, 6}, pieceColor{6, 3}, pieceData{9, 19}, pieceRule{28, 4};

constexpr uint32_t pieceCode(CANDY_TYPE type, CANDY_COLOR color, int data) {
    return pieceType.put(type) | pieceColor.put(color) | pieceData.put(data);
}

/// A map is stored as a palette of its different values and, for each cell, an index into the palette.
/// Returns the bits that an index takes.
constexpr int indexBits(int paletteBytes) {
    constexpr int limits[] = {12, 20, 36, 68, 132};
    int bits = 1;
    for (const int limit : limits)
        bits += paletteBytes >= limit ? 1 : 0;
    return bits;
}

}  // namespace level_format
