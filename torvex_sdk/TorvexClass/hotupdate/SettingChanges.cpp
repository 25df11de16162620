/*
 * Brings changes of settings from the stored state into the settings store, turning each text into
 * the type that the pair names. Writing and marking are separate steps: applyKVInfos() reads the
 * applied flag but leaves it unset, so it has to run before markAsApplied(). In the reverse order
 * nothing would be written.
 */
#include "torvex_sdk/TorvexClass/hotupdate/SettingChanges.h"

#include <optional>
#include <sstream>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"

namespace TXHotUpdate {
namespace {

/// Returns the number at the start of the text, or nullopt if there is none in the type's range.
template <typename Number>
std::optional<Number> convertTo(const std::string& text) {
    // For int, "12abc" gives 12 and "3.7" gives 3, while "abc" and "99999999999" give nullopt.
    std::istringstream stream(text);
    Number number = 0;
    if (stream >> number)
        return number;
    return std::nullopt;
}

void apply(const LocalKeyValuePairs& pair) {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const char* const key = pair.key().c_str();
    if (pair.type() == "int") {
        if (const auto number = convertTo<int>(pair.value()))
            settings->setIntegerForKey(key, *number);
    } else if (pair.type() == "float") {
        if (const auto number = convertTo<float>(pair.value()))
            settings->setFloatForKey(key, *number);
    } else if (pair.type() == "bool") {
        // Only these exact spellings count. "1" or "True" leaves the setting as it was.
        if (pair.value() == "true" || pair.value() == "false")
            settings->setBoolForKey(key, pair.value() == "true");
    } else if (pair.type() == "string") {
        settings->setStringForKey(key, pair.value());
    }
}

}  // namespace

void applyKVInfos(const LocalState& state) {
    for (const KVInfo& update : state.kvinfos()) {
        if (update.applied())
            continue;
        for (const LocalKeyValuePairs& pair : update.kvpairs())
            apply(pair);
    }
}

std::set<std::string> markAsApplied(LocalState* state) {
    std::set<std::string> ids;
    for (KVInfo& update : *state->mutable_kvinfos()) {
        // Must be checked before the flag is set below, or the result would be empty.
        if (!update.applied())
            ids.insert(update.id());
        update.set_applied(true);
    }
    return ids;
}

}  // namespace TXHotUpdate
