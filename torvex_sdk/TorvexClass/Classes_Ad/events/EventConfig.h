#pragma once

#include <span>
#include <string>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/RelationalOperator.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

/// How the configuration of the conversion events is read. A misspelt word is logged, and then counts as
/// missing.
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

/// Returns the position of `word` in the list of those that are possible there, or `missing`. A misspelt word
/// is logged behind the complaint. Where an enum has the words' meanings, the list has its order.
int findWord(std::span<const std::string_view> words, const std::string& word, int missing,
             std::string_view complaint);

/// Returns the operator "relp", or EQ if it is missing.
RelationalOperator _initOperator(const Json& config);

/// Returns the time type that the configuration calls by this name, or UTC if there is none.
TimeType _initTimeType(const std::string& name);
/// Returns how a condition counts days. It names that in "timeType"; older ones only have "isUTC".
TimeType _initTimeType(const Json& config);

}  // namespace ad::event
