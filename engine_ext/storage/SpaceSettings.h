#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <variant>

#include "engine/settings/SettingsStore.h"

class DataSave;
class DataSaveSpace;

/// Stores the engine's settings in the default sync space. Values that an earlier app version stored on the
/// Java side are migrated the first time they are read. While the disk is full, changes count only for this
/// run of the game; they are stored together with the next one that the disk has room for.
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
    /// A changed value. A deleted one has none.
    using Change = std::variant<std::monostate, bool, int32_t, float, double, std::string>;
    void change(const char* key, Change change);

    DataSave* const data_;
    /// Locked during migrations and writes, so that a migrated value never overwrites a newer one.
    std::mutex mutex_;
    /// The latest changes that could not be stored, and the space that they belong to.
    std::map<std::string, Change, std::less<>> unstored_;
    std::weak_ptr<DataSaveSpace> unstoredSpace_;
    /// Spares the getters the lock as long as everything has been stored.
    std::atomic<bool> hasUnstored_ = false;
};
