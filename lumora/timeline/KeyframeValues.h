#pragma once

#include "engine/base/Value.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

/// Accessors for keyframe values and base values. A missing entry reads as a null Value, or as zero.
namespace lumora {

inline const engine::Value& entryOf(const engine::Value& list, size_t index) {
    static const engine::Value nothing;
    const engine::ValueVector& entries = list.asValueVector();
    return index < entries.size() ? entries[index] : nothing;
}

inline engine::Vec2 pointOf(const engine::Value& list) {
    return {entryOf(list, 0).asFloat(), entryOf(list, 1).asFloat()};
}

inline const engine::Value& entryOf(const engine::Value& map, std::string_view key) {
    static const engine::Value nothing;
    const engine::ValueMap& entries = map.asValueMap();
    const auto found = entries.find(key);
    return found == entries.end() ? nothing : found->second;
}

inline engine::Color3B colorOf(const engine::Value& map) {
    return {entryOf(map, "r").asByte(), entryOf(map, "g").asByte(), entryOf(map, "b").asByte()};
}

}  // namespace lumora
