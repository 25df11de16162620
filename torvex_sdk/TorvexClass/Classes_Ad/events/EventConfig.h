#pragma once

#include <span>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/RelationalOperator.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

/// How the configuration of the conversion events is read. A misspelt word is logged, and then counts as
/// missing.
namespace ad::event {

/// The last argument of the next three, for a member without which a condition would hold for everybody or
/// nobody.
inline constexpr bool mustExist = true;

/// Read a member of the object `config`. One that is missing reads as `fallback`. One of another type, or a
/// missing one that must exist, makes the object unusable. In a flag that must exist, both are tolerated, and
/// any other flag of another type is just logged.
int _initInt(std::string_view key, int fallback, const SettingsNode& config, bool isNeeded = false);
float _initFloat(std::string_view key, float fallback, const SettingsNode& config, bool isNeeded = false);
bool _initBool(std::string_view key, bool fallback, const SettingsNode& config, bool isNeeded = false);

/// Returns whether `config` is [], which is how PHP writes an empty object.
bool isEmptyList(const SettingsNode& config);

/// Returns the position of the word in `config` in the list of those that are possible there, or `missing`.
/// Where an enum has the words' meanings, the list has its order.
int findWord(std::span<const std::string_view> words, const SettingsNode& config, int missing);

/// Returns the operator "relp", or EQ if it is missing.
RelationalOperator _initOperator(const SettingsNode& config);

/// Returns how a condition counts days. It names that in "timeType"; if that is missing or empty, "isUTC"
/// counts.
TimeType _initTimeType(const SettingsNode& config);

}  // namespace ad::event
