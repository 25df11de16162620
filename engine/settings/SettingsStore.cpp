/*
 * Passes keyed reads and writes to one backend, after turning null keys away. The backend comes
 * from the installed factory on first use; values in memory take its place if there is no factory,
 * if it returns null, or while it is still running. This state belongs to the process and not to a
 * SettingsStore object. setBackendFactory() should come before the first access, because it drops
 * the backend in use and clears the values in memory.
 */
#include "engine/settings/SettingsStore.h"

#include <atomic>
#include <map>
#include <mutex>
#include <variant>

#include "engine/base/Log.h"

namespace engine {
namespace {

// Keeps the values in memory. A value that was stored with another type is treated as absent.
class MemoryBackend : public SettingsBackend {
public:
    bool getBool(const char* key, bool fallback) override { return get(key, fallback); }
    int getInteger(const char* key, int fallback) override { return get(key, fallback); }
    float getFloat(const char* key, float fallback) override { return get(key, fallback); }
    double getDouble(const char* key, double fallback) override { return get(key, fallback); }
    std::string getString(const char* key, const std::string& fallback) override {
        return get(key, fallback);
    }
    std::vector<uint8_t> getData(const char* key, const std::vector<uint8_t>& fallback) override {
        return get(key, fallback);
    }
    void setBool(const char* key, bool value) override { set(key, value); }
    void setInteger(const char* key, int value) override { set(key, value); }
    void setFloat(const char* key, float value) override { set(key, value); }
    void setDouble(const char* key, double value) override { set(key, value); }
    void setString(const char* key, const std::string& value) override { set(key, value); }
    void setData(const char* key, const std::vector<uint8_t>& value) override { set(key, value); }
    void deleteValue(const char* key) override {
        const std::lock_guard lock(mutex_);
        if (const auto found = values_.find(key); found != values_.end())
            values_.erase(found);
    }
    void clear() {
        const std::lock_guard lock(mutex_);
        values_.clear();
    }

private:
    // `T` must be exactly the stored type: after setInteger("a", 1), getFloat("a", 2) finds an int
    // and returns 2. The result is copied under the lock, since another thread may replace the
    // value right after.
    template <typename T>
    T get(const char* key, const T& fallback) {
        const std::lock_guard lock(mutex_);
        const auto found = values_.find(key);
        const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : fallback;
    }
    // Replaces the type along with the value, so a key holds one type at a time.
    template <typename T>
    void set(const char* key, const T& value) {
        const std::lock_guard lock(mutex_);
        values_.insert_or_assign(key, value);
    }

    std::mutex mutex_;
    // std::less<> compares a `const char*` with the stored strings directly, so a lookup builds no
    // temporary string.
    std::map<std::string, std::variant<bool, int, float, double, std::string, std::vector<uint8_t>>,
             std::less<>>
        values_;
};

struct State {
    MemoryBackend memory;
    // Null until the first access, and again after setBackendFactory(). It is atomic because
    // backend() first reads it without the lock.
    std::atomic<SettingsBackend*> backend = nullptr;
    // Held while the backend is created. It is recursive because the factory may use the store.
    std::recursive_mutex making;
    SettingsStore::BackendFactory factory = nullptr;
    // Accessed only with `making` held, so no thread but the factory's own can see it as true.
    bool inFactory = false;
};

State& state() {
    static State* const state = new State();
    return *state;
}

// Logs a null key and lets the accessors stop before they reach a backend: reads then return their
// fallback, and writes do nothing.
bool isKey(const char* key) {
    if (!key)
        log("settings: a null key was given");
    return key != nullptr;
}

}  // namespace

SettingsStore* SettingsStore::getInstance() {
    static SettingsStore* const store = new SettingsStore();
    return store;
}

// Makes the next access call the new factory. Values in memory are erased, while those in a
// factory's backend are left alone.
void SettingsStore::setBackendFactory(BackendFactory factory) {
    const std::lock_guard lock(state().making);
    state().factory = factory;
    state().memory.clear();
    state().backend = nullptr;
}

SettingsBackend& SettingsStore::backend() {
    // The usual path takes no lock. Acquire pairs with the store below, so a thread that sees the
    // pointer also sees the finished backend.
    if (SettingsBackend* made = state().backend.load(std::memory_order_acquire))
        return *made;
    const std::lock_guard lock(state().making);
    // Reached when the factory itself uses the store. Without this it would be called again
    // without end. What it writes here stays in memory and is not handed to the backend that it
    // returns.
    if (state().inFactory)
        return state().memory;
    // Checked again, because another thread may have made the backend while this one waited for
    // the lock.
    if (!state().backend) {
        state().inFactory = true;
        SettingsBackend* made = state().factory ? state().factory() : nullptr;
        state().inFactory = false;
        // A null result is settled here too: memory becomes the backend, and the factory is not
        // asked again until setBackendFactory() is called.
        state().backend = made ? made : &state().memory;
    }
    return *state().backend;
}

bool SettingsStore::getBoolForKey(const char* key, bool fallback) {
    return isKey(key) ? backend().getBool(key, fallback) : fallback;
}
int SettingsStore::getIntegerForKey(const char* key, int fallback) {
    return isKey(key) ? backend().getInteger(key, fallback) : fallback;
}
float SettingsStore::getFloatForKey(const char* key, float fallback) {
    return isKey(key) ? backend().getFloat(key, fallback) : fallback;
}
double SettingsStore::getDoubleForKey(const char* key, double fallback) {
    return isKey(key) ? backend().getDouble(key, fallback) : fallback;
}
std::string SettingsStore::getStringForKey(const char* key, const std::string& fallback) {
    return isKey(key) ? backend().getString(key, fallback) : fallback;
}
std::vector<uint8_t> SettingsStore::getDataForKey(const char* key, const std::vector<uint8_t>& fallback) {
    return isKey(key) ? backend().getData(key, fallback) : fallback;
}

void SettingsStore::setBoolForKey(const char* key, bool value) {
    if (isKey(key))
        backend().setBool(key, value);
}
void SettingsStore::setIntegerForKey(const char* key, int value) {
    if (isKey(key))
        backend().setInteger(key, value);
}
void SettingsStore::setFloatForKey(const char* key, float value) {
    if (isKey(key))
        backend().setFloat(key, value);
}
void SettingsStore::setDoubleForKey(const char* key, double value) {
    if (isKey(key))
        backend().setDouble(key, value);
}
void SettingsStore::setStringForKey(const char* key, const std::string& value) {
    if (isKey(key))
        backend().setString(key, value);
}
void SettingsStore::setDataForKey(const char* key, const std::vector<uint8_t>& value) {
    if (isKey(key))
        backend().setData(key, value);
}

void SettingsStore::deleteValueForKey(const char* key) {
    if (isKey(key))
        backend().deleteValue(key);
}

// Empty because the store holds nothing back: each setter hands its value to the backend at once.
void SettingsStore::flush() {}

}  // namespace engine
