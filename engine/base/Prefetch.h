#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

/// Asks the CPU to load `size` bytes into its cache ahead of their use. This speeds up loops over thousands
/// of objects that are scattered in memory. The address need not be valid.
inline void prefetch(const void* object, size_t size) {
    constexpr size_t cacheLine = 64;
    for (size_t offset = 0; offset < size; offset += cacheLine)
        __builtin_prefetch(reinterpret_cast<const void*>(reinterpret_cast<uintptr_t>(object) + offset));
}

}  // namespace engine
