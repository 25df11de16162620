#include "engine/files/DiskSpace.h"

#include <algorithm>
#include <atomic>
#include <filesystem>

namespace engine {
namespace {

constexpr uint64_t reserved = 50 << 20;

std::atomic<uint64_t> pretended = UINT64_MAX;

}  // namespace

uint64_t getFreeSpace(const std::string& folder) {
    // This is the largest number if the system does not tell.
    std::error_code error;
    const uint64_t available = std::filesystem::space(folder, error).available;
    return std::min<uint64_t>(available, pretended);
}

uint64_t getSpareSpace(const std::string& folder) {
    const uint64_t free = getFreeSpace(folder);
    return free - std::min(free, reserved);
}

void pretendFreeSpace(uint64_t bytes) {
    pretended = bytes;
}

}  // namespace engine
