/*
 * Keeps settings in a map and hands itself to the settings store through a factory. The typed
 * getters share get(), and all changes go through set() or deleteValue(), which use up the same
 * write budget.
 */
#include "tests/tools/MemorySettings.h"

namespace {

engine::SettingsBackend* installed = nullptr;

}  // namespace

MemorySettings::MemorySettings() {
    // Set before the factory is, so that the factory can't return null.
    installed = this;
    engine::SettingsStore::setBackendFactory([] { return installed; });
}

MemorySettings::~MemorySettings() {
    engine::SettingsStore::setBackendFactory(nullptr);
    installed = nullptr;
}

template <typename T>
T MemorySettings::get(const char* key, const T& fallback) {
    const std::lock_guard lock(mutex_);
    const auto found = values.find(key);
    // std::get throws if the stored type is not `T`, which the fallback's type decides.
    return found == values.end() ? fallback : std::get<T>(found->second);
}

void MemorySettings::set(const char* key, const Value& value) {
    const std::lock_guard lock(mutex_);
    const auto* const text = std::get_if<std::string>(&value);
    // A text that is too long uses up a write as well. With a budget of 2, two changes count and
    // the third finds 0.
    if (writesUntilKilled-- > 0 && (!text || text->size() <= longestText))
        values[key] = value;
}

void MemorySettings::deleteValue(const char* key) {
    const std::lock_guard lock(mutex_);
    if (writesUntilKilled-- > 0)
        values.erase(key);
}

bool MemorySettings::getBool(const char* key, bool fallback) {
    return get(key, fallback);
}

int MemorySettings::getInteger(const char* key, int fallback) {
    return get(key, fallback);
}

float MemorySettings::getFloat(const char* key, float fallback) {
    return get(key, fallback);
}

double MemorySettings::getDouble(const char* key, double fallback) {
    return get(key, fallback);
}

std::string MemorySettings::getString(const char* key, const std::string& fallback) {
    return get(key, fallback);
}

std::vector<uint8_t> MemorySettings::getData(const char* key, const std::vector<uint8_t>& fallback) {
    return get(key, fallback);
}
