#pragma once

#include <memory>

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/Condition.h"

class SettingsNode;

namespace ad {

/// Makes a condition that compares a figure about the player or the ads with a value, for example
/// {"type": "max_level_id", "operator": "GT", "value": 20}. The table in the .cpp file has all types. The
/// operators are EQ, NE, GT, GE, LT and LE; any other text counts as EQ. Returns null if there is no such
/// type.
std::shared_ptr<TorvexSDK::Condition> makeFigureCondition(const SettingsNode& config);

}  // namespace ad
