#pragma once

#include <string>

#include <nlohmann/json_fwd.hpp>

/// JSON on one line with a space behind each comma and colon, as the program's stored texts have it:
/// {"a": 1, "b": [true, null]}. Members come in the order of their names.
std::string spacedJsonText(const nlohmann::json& value);
