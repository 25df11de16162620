#pragma once

#include <cstdint>

namespace lumora {

// The object that a scene's members, selectors and callbacks are bound to. Unknown values bind nothing.
enum class TargetType : int32_t {
    None = 0,
    DocumentRoot = 1,  // The root node of the scene being read.
    Owner = 2,         // The `owner` passed to the reader.
};

// The receiver of a timeline callback. Callbacks with an unknown value are skipped.
enum class CallbackTarget : int32_t {
    DocumentRoot = 1,
    Owner = 2,
    Event = 3,  // No receiver: the name is sent as an event.
};

}  // namespace lumora
