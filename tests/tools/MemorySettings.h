#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <mutex>
#include <string>
#include <variant>
#include <vector>

#include "engine/settings/SettingsStore.h"

/// An in-memory backend for the settings store, installed for its lifetime. It starts empty, and only one can
/// exist at a time. Reading a value as a different type than it was stored with throws, which fails the test.
class MemorySettings : private engine::SettingsBackend {
public:
    using Value = std::variant<bool, int, float, double, std::string, std::vector<uint8_t>>;
    static constexpr int neverKilled = std::numeric_limits<int>::max();

    MemorySettings();
    ~MemorySettings() override;

    /// The stored values. A test may read and change them while no other thread uses the settings store.
    std::map<std::string, Value> values;
    /// After this many more changes all further ones are lost, as if the process had been killed there.
    int writesUntilKilled = neverKilled;
    /// A longer text does not replace the stored one, as on a disk that is nearly full.
    size_t longestText = std::string().max_size();

private:
    bool getBool(const char* key, bool fallback) override;
    int getInteger(const char* key, int fallback) override;
    float getFloat(const char* key, float fallback) override;
    double getDouble(const char* key, double fallback) override;
    std::string getString(const char* key, const std::string& fallback) override;
    std::vector<uint8_t> getData(const char* key, const std::vector<uint8_t>& fallback) override;
    void setBool(const char* key, bool value) override { set(key, value); }
    void setInteger(const char* key, int value) override { set(key, value); }
    void setFloat(const char* key, float value) override { set(key, value); }
    void setDouble(const char* key, double value) override { set(key, value); }
    void setString(const char* key, const std::string& value) override { set(key, value); }
    void setData(const char* key, const std::vector<uint8_t>& value) override { set(key, value); }
    void deleteValue(const char* key) override;

    template <typename T>
    T get(const char* key, const T& fallback);
    void set(const char* key, const Value& value);

    std::mutex mutex_;
};
