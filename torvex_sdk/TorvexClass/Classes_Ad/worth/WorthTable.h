#pragma once

#include <map>
#include <string>
#include <type_traits>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

/// A figure for each ad unit, by its key.
template <typename Number>
using WorthTable = std::map<std::string, Number>;

/// The most units that a server may price at once, and that are kept. A real app has some hundred.
inline constexpr size_t mostUnits = 2000;

/// Returns whether a name is short enough for a unit's key. Real ones have up to 60 bytes.
inline bool isAdKey(const std::string& name) {
    return name.size() <= 200;
}

/// Returns the members of a JSON object whose names can be keys. One that is no number counts as 0, and any
/// other value than an object gives an empty table.
template <typename Number>
WorthTable<Number> toWorthTable(const Json& object) {
    WorthTable<Number> table;
    for (const auto& [adKey, value] : jsonObject(object)) {
        if (!isAdKey(adKey))
            continue;
        if constexpr (std::is_integral_v<Number>)
            table[adKey] = jsonInt(value);
        else
            table[adKey] = static_cast<Number>(jsonDouble(value));
    }
    return table;
}

/// Read and write a table in the settings store, where it is the text of a JSON object. What is missing or
/// damaged reads as an empty table.
template <typename Number>
WorthTable<Number> readWorthTable(const char* settingsKey) {
    Json stored;
    parseJsonText(engine::SettingsStore::getInstance()->getStringForKey(settingsKey), &stored);
    return toWorthTable<Number>(stored);
}
template <typename Number>
void storeWorthTable(const char* settingsKey, const WorthTable<Number>& table) {
    engine::SettingsStore::getInstance()->setStringForKey(settingsKey, spacedJsonText(Json(table)));
}

}  // namespace ad
