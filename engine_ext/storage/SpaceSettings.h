#pragma once

#include <mutex>

#include "engine/settings/SettingsStore.h"

class DataSave;

/// Stores the engine's settings in the default sync space. Values that an earlier app version stored on the
/// Java side are migrated the first time they are read.
class SpaceSettings : public engine::SettingsBackend {
public:
    /// Does not take ownership of `data`, which must outlive this object.
    explicit SpaceSettings(DataSave* data) : data_(data) {}

    bool getBool(const char* key, bool fallback) override;
    int getInteger(const char* key, int fallback) override;
    float getFloat(const char* key, float fallback) override;
    double getDouble(const char* key, double fallback) override;
    std::string getString(const char* key, const std::string& fallback) override;
    std::vector<uint8_t> getData(const char* key, const std::vector<uint8_t>& fallback) override;
    void setBool(const char* key, bool value) override;
    void setInteger(const char* key, int value) override;
    void setFloat(const char* key, float value) override;
    void setDouble(const char* key, double value) override;
    void setString(const char* key, const std::string& value) override;
    void setData(const char* key, const std::vector<uint8_t>& value) override;
    void deleteValue(const char* key) override;

private:
    template <typename T>
    T get(const char* key, const T& fallback);
    template <typename T>
    void set(const char* key, const T& value);

    DataSave* const data_;
    /// Locked during migrations and writes, so that a migrated value never overwrites a newer one.
    std::mutex mutex_;
};
