#pragma once

#include <cstdint>

#include "engine/files/DiskSpace.h"

/// For its lifetime, the engine believes that only this much of the disk is free. Writing still works.
class NearlyFullDisk {
public:
    explicit NearlyFullDisk(uint64_t freeBytes) { engine::pretendFreeSpace(freeBytes); }
    ~NearlyFullDisk() { engine::pretendFreeSpace(UINT64_MAX); }
    NearlyFullDisk(const NearlyFullDisk&) = delete;
    NearlyFullDisk& operator=(const NearlyFullDisk&) = delete;
};
