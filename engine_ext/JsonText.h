#pragma once

#include <string>

#include <nlohmann/json_fwd.hpp>

/// Serializes `value` on one line with a space after each comma and colon, which is the format of the game's
/// stored JSON: {"a": 1, "b": [true, null]}. Object members are sorted by name.
std::string spacedJsonText(const nlohmann::json& value);
