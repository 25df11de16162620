#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

/// Has the processor fetch `size` bytes that are needed soon, while it works on others. For loops over
/// thousands of objects that lie scattered in memory. Any address will do.
inline void prefetch(const void* object, size_t size) {
    constexpr size_t cacheLine = 64;
    for (size_t offset = 0; offset < size; offset += cacheLine)
        __builtin_prefetch(reinterpret_cast<const void*>(reinterpret_cast<uintptr_t>(object) + offset));
}

}  // namespace engine
