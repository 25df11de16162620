/*
 * Gives tests a player with empty settings and a clock that stands still until the test moves it.
 * The fixture installs itself as the engine's clock and hands the settings store a backend kept in
 * memory, so a test can set the time, look at stored values directly or limit how many writes
 * survive. Both are global hooks, so TearDown takes them back before the fixture is gone.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

#include "Classes/game/CtlLifeCD.h"
#include "Classes/game/PlayerData.h"
#include "engine/events/EventListener.h"
#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "tests/engine/EngineTest.h"

/// Settings of which a test can lose everything after a number of writes, as when the process is killed
/// there.
class MortalSettings : public engine::SettingsBackend {
public:
    bool getBool(const char* key, bool fallback) override { return get(key, fallback); }
    int getInteger(const char* key, int fallback) override { return get(key, fallback); }
    float getFloat(const char* key, float fallback) override { return get(key, fallback); }
    double getDouble(const char*, double fallback) override { return fallback; }
    std::string getString(const char* key, const std::string& fallback) override {
        return get(key, fallback);
    }
    std::vector<uint8_t> getData(const char*, const std::vector<uint8_t>& fallback) override {
        return fallback;
    }
    void setBool(const char* key, bool value) override { set(key, value); }
    void setInteger(const char* key, int value) override { set(key, value); }
    void setFloat(const char* key, float value) override { set(key, value); }
    void setDouble(const char*, double) override { FAIL() << "unused"; }
    void setString(const char* key, const std::string& value) override { set(key, value); }
    void setData(const char*, const std::vector<uint8_t>&) override { FAIL() << "unused"; }
    void deleteValue(const char* key) override { values.erase(key); }

    std::map<std::string, std::variant<bool, int, float, std::string>> values;
    int writesUntilKilled = INT32_MAX;

private:
    template <typename T>
    T get(const char* key, const T& fallback) {
        const auto found = values.find(key);
        // The stored type must be the one asked for: std::get throws if a key written with
        // setInteger is read with getBool.
        return found == values.end() ? fallback : std::get<T>(found->second);
    }
    template <typename T>
    void set(const char* key, const T& value) {
        // With writesUntilKilled at 2 the first two writes are kept and later ones vanish
        // silently, while reads go on returning what was stored before.
        if (writesUntilKilled-- > 0)
            values[key] = value;
    }
};

/// A player on a fresh installation, at a time that the test sets.
class ProgressTest : public engine::EngineTest, private engine::Clock {
protected:
    ProgressTest() {
        engine::Clock::install(this);
        // The backend is static and outlives the test, so stored values and the write limit are
        // reset here.
        settings() = MortalSettings();
        engine::SettingsStore::setBackendFactory([]() -> engine::SettingsBackend* { return &settings(); });
    }

    void TearDown() override {
        // CtlLifeCD is a singleton that outlives the test, so it is stopped while the clock and
        // the settings are still in place.
        CtlLifeCD::getInstance()->stop();
        engine::SettingsStore::setBackendFactory(nullptr);
        engine::Clock::install(nullptr);
        EngineTest::TearDown();
    }

    static MortalSettings& settings() {
        static MortalSettings instance;
        return instance;
    }

    /// Milliseconds since 1970: noon of some day.
    int64_t now = 1700049600000;

private:
    int64_t wallMilliseconds() override { return now; }
    // Both clocks derive from `now`, so one assignment moves them together.
    int64_t steadyMicroseconds() override { return now * 1000; }
    int utcOffsetSeconds(int64_t) override { return 0; }
};
