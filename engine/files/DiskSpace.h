#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// Returns how many bytes the disk of an existing folder has for what the game can do without, such as
/// downloads. They leave 50 MB there, because a full disk would keep the player's progress from being stored.
/// Any thread may call it.
uint64_t getSpareSpace(const std::string& folder);

/// Makes getSpareSpace() believe, for a test, that this much of the disk is free. UINT64_MAX ends that.
void pretendFreeSpace(uint64_t bytes);

}  // namespace engine
