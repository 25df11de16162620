#pragma once

#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/RelationalOperator.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad::event {

/// Read a member of the object `config`. A member that is missing reads as `fallback`, whereas one of another
/// type reads as 0 or false.
inline int _initInt(std::string_view key, int fallback, const Json& config) {
    return config.contains(key) ? jsonInt(config, key) : fallback;
}
inline float _initFloat(std::string_view key, float fallback, const Json& config) {
    return config.contains(key) ? static_cast<float>(jsonDouble(config, key)) : fallback;
}
inline bool _initBool(std::string_view key, bool fallback, const Json& config) {
    return config.contains(key) ? jsonBool(config, key) : fallback;
}

/// Returns the operator "relp", or EQ if it is missing or misspelt.
inline RelationalOperator _initOperator(const Json& config) {
    const RelationalOperator found = findRelationalOperator(jsonString(config, "relp"));
    return found ? found : findRelationalOperator("EQ");
}

/// Returns how a condition counts days. It names that in "timeType"; older ones only have "isUTC".
inline TimeType _initTimeType(const Json& config) {
    const std::string name = jsonString(config, "timeType");
    if (!name.empty())
        return _initTimeType(name);
    return _initBool("isUTC", true, config) ? TimeType::UTC : TimeType::LOCAL;
}

}  // namespace ad::event
