/*
 * Drives a login counter through pauses, restarts and a change of day, on a clock that the tests
 * move by hand. An absence of 1200 seconds counts as another login, and a new day starts again
 * from 1. What the counter must remember is in the fixture's settings, which outlive it.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEDB_TodayLogin.h"

#include <gtest/gtest.h>

#include <optional>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"

using ad::event::AWEDB_TodayLogin;
using namespace std::chrono_literals;

namespace {

class AWEDB_TodayLoginTest : public testing::Test {
protected:
    // A second call destroys the old counter and builds a new one over the same settings, which
    // stands for a restart of the process.
    void start() { counter.emplace(); }
    /// Returns the count after an absence.
    int returnAfter(std::chrono::seconds absence) {
        counter->onPause();
        engine.clock().advance(absence);
        counter->onResume();
        return counter->getTodayLoginCount();
    }

    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
    std::optional<AWEDB_TodayLogin> counter;
};

TEST_F(AWEDB_TodayLoginTest, AReturnCountsAfterTwentyMinutes) {
    start();
    EXPECT_EQ(counter->getTodayLoginCount(), 1);
    EXPECT_EQ(returnAfter(1199s), 1);
    EXPECT_EQ(returnAfter(1200s), 2);
    EXPECT_EQ(returnAfter(24h), 1) << "A new day begins with 1.";
}

TEST_F(AWEDB_TodayLoginTest, TheCountOutlastsTheProcess) {
    start();
    start();
    EXPECT_EQ(counter->getTodayLoginCount(), 1) << "The game was never left.";
    returnAfter(1200s);
    counter->onPause();
    engine.clock().advance(1199s);
    start();
    EXPECT_EQ(counter->getTodayLoginCount(), 2);
    // The restart after 1199 seconds did not begin a new absence: 1199 + 1 = 1200.
    engine.clock().advance(1s);
    start();
    EXPECT_EQ(counter->getTodayLoginCount(), 3);
}

TEST_F(AWEDB_TodayLoginTest, ADayMayEndDuringTheGame) {
    start();
    ASSERT_EQ(returnAfter(1200s), 2);
    engine.clock().advance(24h);
    // The day has already changed, but the counter notices it only with the 60th one-second step.
    engine.step(1, 59);
    EXPECT_EQ(counter->getTodayLoginCount(), 2);
    engine.step(1, 1);
    EXPECT_EQ(counter->getTodayLoginCount(), 1);
    EXPECT_EQ(settings.values["awedb_tl_2313_lastDayIndex"], MemorySettings::Value(1));
}

}  // namespace
