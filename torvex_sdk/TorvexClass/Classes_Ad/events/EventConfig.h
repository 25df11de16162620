#pragma once

#include <string_view>

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad::event {

/// Read a member of the object `config`. A member that is missing reads as `fallback`, whereas one of another
/// type reads as 0, false or "".
inline int _initInt(std::string_view key, int fallback, const Json& config) {
    return config.contains(key) ? jsonInt(config, key) : fallback;
}
inline float _initFloat(std::string_view key, float fallback, const Json& config) {
    return config.contains(key) ? static_cast<float>(jsonDouble(config, key)) : fallback;
}
inline bool _initBool(std::string_view key, bool fallback, const Json& config) {
    return config.contains(key) ? jsonBool(config, key) : fallback;
}

}  // namespace ad::event
