/*
 * Checks with a fake clock that the stored total of in-game seconds grows by foreground time
 * alone.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"

#include <gtest/gtest.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeClock.h"
#include "tests/tools/MemorySettings.h"

using namespace std::chrono_literals;

namespace {

TEST(AdTimeCountUtilsTest, OnlyTheTimeInTheForegroundCounts) {
    MemorySettings settings;
    FakeClock clock;
    constexpr const char* key = "AdTimeCountUtils_InGameTimeTotal_savekey";
    engine::SettingsStore& store = *engine::SettingsStore::getInstance();
    const auto total = [&] { return store.getIntegerForKey(key); };
    store.setIntegerForKey(key, 500);

    ad::AdTimeCountUtils& counter = *ad::AdTimeCountUtils::getInstance();
    clock.advance(60s);
    // A resume without a pause before it must not drop the 60 s already running: 500 + 60 + 40 =
    // 600.
    counter.onAppResume();
    clock.advance(40s);
    counter.onAppPause();
    EXPECT_EQ(total(), 600);
    clock.advance(1h);
    // A second pause in a row adds nothing for the hour since the first.
    counter.onAppPause();
    counter.onAppResume();
    clock.advance(30s);
    counter.onAppPause();
    EXPECT_EQ(total(), 630);
}

}  // namespace
