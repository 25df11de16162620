#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

/// The storage behind SettingsStore, installed by the storage layer. Every operation may be called
/// from any thread.
class SettingsBackend {
public:
    virtual ~SettingsBackend() = default;

    virtual bool getBool(const char* key, bool fallback) = 0;
    virtual int getInteger(const char* key, int fallback) = 0;
    virtual float getFloat(const char* key, float fallback) = 0;
    virtual double getDouble(const char* key, double fallback) = 0;
    virtual std::string getString(const char* key, const std::string& fallback) = 0;
    virtual std::vector<uint8_t> getData(const char* key, const std::vector<uint8_t>& fallback) = 0;
    virtual void setBool(const char* key, bool value) = 0;
    virtual void setInteger(const char* key, int value) = 0;
    virtual void setFloat(const char* key, float value) = 0;
    virtual void setDouble(const char* key, double value) = 0;
    virtual void setString(const char* key, const std::string& value) = 0;
    virtual void setData(const char* key, const std::vector<uint8_t>& value) = 0;
    virtual void deleteValue(const char* key) = 0;
};

/// The program's persistent settings: typed values with string keys. Any thread may use it. A value that is
/// set is visible to the next get and, unless the disk is full, survives the process being killed. Without a
/// backend, values are kept only in memory.
class SettingsStore {
public:
    static SettingsStore* getInstance();

    bool getBoolForKey(const char* key, bool fallback = false);
    int getIntegerForKey(const char* key, int fallback = 0);
    float getFloatForKey(const char* key, float fallback = 0);
    double getDoubleForKey(const char* key, double fallback = 0);
    std::string getStringForKey(const char* key, const std::string& fallback = {});
    std::vector<uint8_t> getDataForKey(const char* key, const std::vector<uint8_t>& fallback = {});

    void setBoolForKey(const char* key, bool value);
    void setIntegerForKey(const char* key, int value);
    void setFloatForKey(const char* key, float value);
    void setDoubleForKey(const char* key, double value);
    void setStringForKey(const char* key, const std::string& value);
    void setDataForKey(const char* key, const std::vector<uint8_t>& value);

    void deleteValueForKey(const char* key);
    /// Does nothing, because every setter already persists its value. It exists for callers that
    /// flush anyway.
    void flush();

    /// A function that returns the backend and keeps ownership of it. It is called the first time a backend
    /// is needed. Values are kept in memory if there is no factory or it returns null, and so are any that
    /// the factory itself reads or sets.
    using BackendFactory = SettingsBackend* (*)();
    /// Installs `factory`, and forgets the current backend and the values kept in memory.
    static void setBackendFactory(BackendFactory factory);

private:
    SettingsStore() = default;
    SettingsBackend& backend();
};

}  // namespace engine
