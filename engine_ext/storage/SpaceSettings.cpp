#include "engine_ext/storage/SpaceSettings.h"

#include "engine/base/Base64.h"
#include "engine/base/Log.h"
#include "engine/java/JavaCall.h"
#include "engine_ext/storage/DataSave.h"

namespace {

using engine::java::engineHelperClass;

// Overloads that give every value type the same interface, both to a storage space and to the old store on
// the Java side. The old store returns the fallback for an absent key.

bool read(const DataSaveSpace& space, const char* key, bool fallback, bool* found) {
    return space.getBoolForKey(key, fallback, found);
}
int32_t read(const DataSaveSpace& space, const char* key, int32_t fallback, bool* found) {
    return space.getIntegerForKey(key, fallback, found);
}
float read(const DataSaveSpace& space, const char* key, float fallback, bool* found) {
    return space.getFloatForKey(key, fallback, found);
}
double read(const DataSaveSpace& space, const char* key, double fallback, bool* found) {
    return space.getDoubleForKey(key, fallback, found);
}
std::string read(const DataSaveSpace& space, const char* key, const std::string& fallback, bool* found) {
    return space.getStringForKey(key, fallback, found);
}

bool write(DataSaveSpace& space, const char* key, bool value) {
    return space.setBoolForKey(key, value);
}
bool write(DataSaveSpace& space, const char* key, int32_t value) {
    return space.setIntegerForKey(key, value);
}
bool write(DataSaveSpace& space, const char* key, float value) {
    return space.setFloatForKey(key, value);
}
bool write(DataSaveSpace& space, const char* key, double value) {
    return space.setDoubleForKey(key, value);
}
bool write(DataSaveSpace& space, const char* key, const std::string& value) {
    return space.setStringForKey(key, value);
}
bool write(DataSaveSpace& space, const char* key, std::monostate) {
    return space.removeKey(key);
}

bool readOld(const std::string& key, bool fallback) {
    return engine::java::callBool(engineHelperClass, "getBoolForKey", {key, fallback}, fallback);
}
int32_t readOld(const std::string& key, int32_t fallback) {
    return engine::java::callInt(engineHelperClass, "getIntegerForKey", {key, fallback}, fallback);
}
float readOld(const std::string& key, float fallback) {
    return engine::java::callFloat(engineHelperClass, "getFloatForKey", {key, fallback}, fallback);
}
double readOld(const std::string& key, double fallback) {
    return engine::java::callDouble(engineHelperClass, "getDoubleForKey", {key, fallback}, fallback);
}
std::string readOld(const std::string& key, const std::string& fallback) {
    return engine::java::callString(engineHelperClass, "getStringForKey", {key, fallback}, fallback);
}

void deleteOld(const std::string& key) {
    engine::java::callVoid(engineHelperClass, "deleteValueForKey", {key});
}

/// Stores a change, which makes the old store's value obsolete. Returns whether the space has taken it.
bool store(DataSaveSpace& space, const char* key, const auto& change) {
    const bool stored = std::visit([&](const auto& value) { return write(space, key, value); }, change);
    if (stored)
        deleteOld(key);
    return stored;
}

bool otherThan(bool value) {
    return !value;
}
template <typename Number>
Number otherThan(Number value) {
    return value == 0 ? Number(-999999) : Number(0);
}
std::string otherThan(const std::string& value) {
    return value + "__SPECIAL_CHECK__";
}

/// Reads a value from the old store and returns whether the key exists there. It reads with two different
/// fallbacks, because only an absent key returns different results for them. Nothing is compared with the
/// caller's fallback, which may be NaN.
template <typename T>
bool findOld(const char* key, const T& fallback, T* value) {
    *value = readOld(key, fallback);
    const T other = otherThan(fallback);
    return *value == other || readOld(key, other) != other;
}

}  // namespace

template <typename T>
T SpaceSettings::get(const char* key, const T& fallback) {
    const std::shared_ptr<DataSaveSpace> space = data_->SyncSpace();
    if (hasUnstored_) {
        const std::lock_guard lock(mutex_);
        const auto change = unstored_.find(key);
        if (change != unstored_.end() && unstoredSpace_.lock() == space) {
            const T* const value = std::get_if<T>(&change->second);
            return value ? *value : fallback;
        }
    }
    bool found = false;
    T value = read(*space, key, fallback, &found);
    if (found || !engine::java::bridge())
        return value;

    const std::lock_guard lock(mutex_);
    value = read(*space, key, fallback, &found);
    if (found || !findOld(key, fallback, &value))
        return value;
    if (write(*space, key, value))
        deleteOld(key);
    return value;
}

void SpaceSettings::change(const char* key, Change change) {
    const std::lock_guard lock(mutex_);
    const std::shared_ptr<DataSaveSpace> space = data_->SyncSpace();
    if (unstoredSpace_.lock() != space)
        unstored_.clear();
    unstoredSpace_ = space;
    if (store(*space, key, change)) {
        unstored_.erase(key);
        std::erase_if(unstored_, [&](const auto& earlier) {
            return store(*space, earlier.first.c_str(), earlier.second);
        });
    } else {
        if (unstored_.empty())
            engine::log("settings: \"%s\" could not be stored, and perhaps others", key);
        unstored_.insert_or_assign(key, std::move(change));
    }
    hasUnstored_ = !unstored_.empty();
}

bool SpaceSettings::getBool(const char* key, bool fallback) {
    return get(key, fallback);
}
int SpaceSettings::getInteger(const char* key, int fallback) {
    return get(key, fallback);
}
float SpaceSettings::getFloat(const char* key, float fallback) {
    return get(key, fallback);
}
double SpaceSettings::getDouble(const char* key, double fallback) {
    return get(key, fallback);
}
std::string SpaceSettings::getString(const char* key, const std::string& fallback) {
    return get(key, fallback);
}
std::vector<uint8_t> SpaceSettings::getData(const char* key, const std::vector<uint8_t>& fallback) {
    return engine::decodeBase64(get(key, engine::encodeBase64(fallback.data(), fallback.size())));
}

void SpaceSettings::setBool(const char* key, bool value) {
    change(key, value);
}
void SpaceSettings::setInteger(const char* key, int value) {
    change(key, value);
}
void SpaceSettings::setFloat(const char* key, float value) {
    change(key, value);
}
void SpaceSettings::setDouble(const char* key, double value) {
    change(key, value);
}
void SpaceSettings::setString(const char* key, const std::string& value) {
    change(key, value);
}
void SpaceSettings::setData(const char* key, const std::vector<uint8_t>& value) {
    change(key, engine::encodeBase64(value.data(), value.size()));
}

void SpaceSettings::deleteValue(const char* key) {
    change(key, {});
}
