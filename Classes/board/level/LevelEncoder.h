#pragma once

#include <cstdint>
#include <vector>

#include "Classes/board/level/LevelRecord.h"

// The counterpart of LevelDecoder.h, for tools. Like the records, it depends on nothing of the running game.

/// Returns the bytes of a record, or none if a map has more than 63 different values. Other values and counts
/// are not checked, so tests can write records that the game must refuse.
std::vector<uint8_t> level_encode(const s_level_cfg& record);

/// The two files of a level set.
struct LevelBlobs {
    std::vector<uint8_t> data;
    std::vector<uint8_t> index;

    /// Adds the record of the next level, from level 1 on. Returns false and changes nothing if
    /// level_encode() fails, or if the set has grown too large for its index.
    bool append(const s_level_cfg& record);
};
