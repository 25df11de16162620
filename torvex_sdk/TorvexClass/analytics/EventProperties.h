#pragma once

#include <map>
#include <string>

#include <nlohmann/json_fwd.hpp>

/// The properties of an analytics event, by name. Include <nlohmann/json.hpp> to fill or read one.
using EventProperties = std::map<std::string, nlohmann::json>;
