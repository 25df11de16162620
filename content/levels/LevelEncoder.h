#pragma once

#include <cstdint>
#include <vector>

#include "Classes/board/level/LevelRecord.h"

namespace content {

/// Returns the bytes of a record. Throws an Error if a map has more than 63 different values. Other values
/// and counts are not checked, so tests can write records that the game must refuse; see parseLevels().
std::vector<uint8_t> level_encode(const s_level_cfg& record);

/// The two files of a level set.
struct LevelBlobs {
    std::vector<uint8_t> data;
    std::vector<uint8_t> index;

    /// Adds the record of the next level, from level 1 on. Throws an Error if it cannot be stored.
    void append(const s_level_cfg& record);
};

}  // namespace content
