#pragma once

#include <cstdint>
#include <vector>

namespace engine {

/// Returns false if the header of an Ogg Vorbis file describes tables of an unreasonable size. The decoder
/// unpacks them when it opens the file, and three kilobytes can fill gigabytes. Returns true for other files.
bool hasReasonableTables(const std::vector<uint8_t>& soundFile);

}  // namespace engine
