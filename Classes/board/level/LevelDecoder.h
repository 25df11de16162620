#pragma once

#include <cstdint>
#include <cstdio>
#include <span>
#include <string>

#include "Classes/board/level/LevelRecord.h"

/// Reads the record of a level, counted from 1, from the two blobs of a level set, and returns 0.
///
/// Returns -1, says why in `problem` and leaves `record` as it was if the index has no such level, if the
/// record reaches beyond the data blob, or if a count exceeds the format's limits. The values are returned as
/// they are stored; see repairLevel().
int level_decode(int level, std::span<const uint8_t> data, std::span<const uint8_t> index,
                 s_level_cfg* record, std::string* problem);

/// Works like the above, with two open files, which stay the caller's. They are read from their start.
int level_decode(int level, std::FILE* data, std::FILE* index, s_level_cfg* record, std::string* problem);
