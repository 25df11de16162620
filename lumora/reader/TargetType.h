#pragma once

#include <cstdint>

namespace lumora {

// The object that a scene's members, selectors and callbacks are bound to. Any other number binds nothing.
enum class TargetType : int32_t {
    None = 0,
    DocumentRoot = 1,  // The root node of the scene being read.
    Owner = 2,         // The object that the scene is read for.
};

// The receiver of a timeline's callback. Any other number calls nobody.
enum class CallbackTarget : int32_t {
    DocumentRoot = 1,
    Owner = 2,
    Event = 3,  // No receiver: the name is sent as an event.
};

}  // namespace lumora
