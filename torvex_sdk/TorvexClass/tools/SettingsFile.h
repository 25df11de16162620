#pragma once

#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

/// How the SDK reads its settings in JSON, which the app packages and a hot update can replace. Every file
/// must have an object. One that is missing or damaged is logged once, with its path and the reason.

/// Reads a file at the start of the game. The packaged one counts in place of a damaged one from a hot
/// update. Returns false, and leaves `*settings` as it is, if neither can be used. `text`, if given, receives
/// the text of the file that was used. Any thread may call it.
bool readSettingsFile(const std::string& name, nlohmann::json* settings, std::string* text = nullptr);

/// Reads the first of these files that can be used, and otherwise does the same. After a hot update has
/// replaced a file, pass it alone: then the settings in use stay if the new ones are damaged.
bool readFirstSettingsFile(const std::vector<std::string>& names, nlohmann::json* settings,
                           std::string* text = nullptr);
