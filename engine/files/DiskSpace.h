#pragma once

#include <cstdint>
#include <string>

namespace engine {

// Any thread may call these.

/// Returns how many bytes are free on the disk of an existing folder.
uint64_t getFreeSpace(const std::string& folder);

/// Returns how many of them are there for what the game can do without, such as downloads. Those leave 50 MB,
/// because a full disk would keep the player's progress from being stored.
uint64_t getSpareSpace(const std::string& folder);

/// Makes both believe, for a test, that this much of the disk is free. UINT64_MAX ends that.
void pretendFreeSpace(uint64_t bytes);

}  // namespace engine
