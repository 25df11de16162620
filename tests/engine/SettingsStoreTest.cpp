/*
 * Checks how SettingsStore keeps values by key, first in memory without a backend and then through
 * a backend made by a factory. The store is a singleton, so the fixture resets the factory around
 * each test, which also discards the values held in memory. CountingBackend makes visible whether
 * a read reached it.
 */
#include "engine/settings/SettingsStore.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

/// A backend that counts its integer reads and returns that count for every key.
class CountingBackend : public SettingsBackend {
public:
    bool getBool(const char*, bool fallback) override { return fallback; }
    // Ignores the fallback, so a result of 1, 2 and so on can only come from here.
    int getInteger(const char*, int) override { return ++reads; }
    float getFloat(const char*, float fallback) override { return fallback; }
    double getDouble(const char*, double fallback) override { return fallback; }
    std::string getString(const char*, const std::string& fallback) override { return fallback; }
    std::vector<uint8_t> getData(const char*, const std::vector<uint8_t>& fallback) override {
        return fallback;
    }
    void setBool(const char*, bool) override {}
    void setInteger(const char*, int) override {}
    void setFloat(const char*, float) override {}
    void setDouble(const char*, double) override {}
    void setString(const char*, const std::string&) override {}
    void setData(const char*, const std::vector<uint8_t>&) override {}
    void deleteValue(const char*) override {}

    int reads = 0;
};

class SettingsStoreTest : public testing::Test {
protected:
    void SetUp() override { SettingsStore::setBackendFactory(nullptr); }
    void TearDown() override { SettingsStore::setBackendFactory(nullptr); }

    SettingsStore& store = *SettingsStore::getInstance();
};

TEST_F(SettingsStoreTest, WithoutBackendValuesLiveInMemory) {
    store.setBoolForKey("bool", true);
    store.setIntegerForKey("integer", -5);
    store.setFloatForKey("float", 0.5f);
    store.setDoubleForKey("double", 1e300);
    store.setStringForKey("text", "");
    store.setDataForKey("data", {0, 255});
    EXPECT_TRUE(store.getBoolForKey("bool"));
    EXPECT_EQ(store.getIntegerForKey("integer"), -5);
    EXPECT_EQ(store.getFloatForKey("float"), 0.5f);
    EXPECT_EQ(store.getDoubleForKey("double"), 1e300);
    // An empty string is a stored value and does not bring up the fallback.
    EXPECT_EQ(store.getStringForKey("text", "fallback"), "");
    EXPECT_EQ(store.getDataForKey("data"), (std::vector<uint8_t>{0, 255}));

    store.deleteValueForKey("integer");
    EXPECT_EQ(store.getIntegerForKey("integer", 7), 7);
    // After the deletion, the key yields the fallback for other types too.
    EXPECT_TRUE(store.getBoolForKey("integer", true));
    EXPECT_EQ(store.getIntegerForKey("text", 7), 7) << "stored as another type";
    // Setting the factory drops what was stored in memory, so the 0.5 from above is gone.
    SettingsStore::setBackendFactory(nullptr);
    EXPECT_EQ(store.getFloatForKey("float", 7), 7);
}

TEST_F(SettingsStoreTest, NullKeyIsHarmless) {
    store.setIntegerForKey(nullptr, 1);
    store.deleteValueForKey(nullptr);
    EXPECT_EQ(store.getIntegerForKey(nullptr, 7), 7);
}

TEST_F(SettingsStoreTest, BackendIsMadeOnceAndItsFactoryMayUseTheStore) {
    // Static, so that the factory can reach them without capturing anything.
    static CountingBackend backend;
    static int made;
    // Statics outlive the test, so a repeated run in the same process needs them cleared.
    backend.reads = made = 0;
    SettingsStore::setBackendFactory([]() -> SettingsBackend* {
        ++made;
        // While the factory runs there is no backend yet. The read must give its fallback without
        // calling the factory again or raising `reads`; the first read below therefore returns 1.
        EXPECT_EQ(SettingsStore::getInstance()->getIntegerForKey("key", 42), 42);
        return &backend;
    });
    // Setting the factory does not call it; the first read does.
    EXPECT_EQ(made, 0);
    EXPECT_EQ(store.getIntegerForKey("key"), 1);
    EXPECT_EQ(store.getIntegerForKey("key"), 2);
    EXPECT_EQ(made, 1);
}

}  // namespace
}  // namespace engine
