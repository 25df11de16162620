/*
 * Moves a fake clock by hand, sends the ad time counter pauses, resumes, level marks and banner
 * marks, and compares the seconds it arrives at. The foreground total is read back from the
 * settings store, the other times from the counter itself. These times are differences between
 * clock readings, so two cases also set the clock back.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdTimeCountUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"

using namespace std::chrono_literals;

namespace {

class AdTimeCountUtilsTest : public testing::Test {
protected:
    static constexpr const char* totalKey = "AdTimeCountUtils_InGameTimeTotal_savekey";

    static int storedTotal() { return engine::SettingsStore::getInstance()->getIntegerForKey(totalKey); }

    MemorySettings settings;
    FakeClock clock;
};

TEST_F(AdTimeCountUtilsTest, OnlyTheTimeInTheForegroundCounts) {
    settings.values[totalKey] = 500;
    ad::AdTimeCountUtils& counter = *ad::AdTimeCountUtils::getInstance();
    clock.advance(60s);
    counter.onAppResume();
    clock.advance(40s);
    counter.onAppPause();
    // The 60 s before the first resume count too, because a resume with no pause before it does
    // not start the count anew: 500 + 60 + 40 = 600.
    EXPECT_EQ(storedTotal(), 600);
    clock.advance(1h);
    // The hour lies between two pauses and adds nothing. Only the 30 s after the next resume do:
    // 600 + 30 = 630.
    counter.onAppPause();
    counter.onAppResume();
    clock.advance(30s);
    counter.onAppPause();
    EXPECT_EQ(storedTotal(), 630);
    counter.onAppResume();
    clock.setWallTime(FakeClock::start - 24h);
    counter.onAppPause();
    EXPECT_EQ(storedTotal(), 630) << "The player has set the clock back.";
}

TEST_F(AdTimeCountUtilsTest, ShortLevelsDoNotCount) {
    ad::AdTimeCountUtils& counter = *ad::AdTimeCountUtils::getInstance();
    // Pairs a level's length with the time expected after it. 5 s is too short, so the initial 30
    // stays; 6 s counts; 3 s leaves the 6 in place.
    for (const auto& [time, last] : {std::pair(5s, 30), {6s, 6}, {3s, 6}}) {
        counter.setLevelStartTime();
        clock.advance(time);
        counter.countLevelStartTime();
        EXPECT_EQ(counter.getLastLevelTime(), last);
    }
}

TEST_F(AdTimeCountUtilsTest, TheTimeOfABannerStandsStillInTheBackground) {
    ad::AdTimeCountUtils& counter = *ad::AdTimeCountUtils::getInstance();
    EXPECT_EQ(counter.getFacebookShowTime(), 9999999);
    clock.advance(10s);
    counter.setFacebookShowTime(true);
    clock.advance(20s);
    counter.onAppPause();
    clock.advance(1h);
    counter.onAppResume();
    clock.advance(5s);
    // 20 s before the pause and 5 s after the resume make 25.
    EXPECT_EQ(counter.getFacebookShowTime(), 25);
    counter.setFacebookShowTime(false);
    EXPECT_EQ(counter.getFacebookShowTime(), 9999999);
}

TEST_F(AdTimeCountUtilsTest, ALevelThatEndsBeforeItsStartIsReported) {
    TestAssets assets;
    assets.write("sdk_event.json",
                 R"({"activated": {"ANA_kOnFacebookBannerBid": true}, "base_properties": ["none"]})");
    FakeJavaSide java;
    orvAnalytics::OrvGoogleAnalytics::getInstance();
    ad::AdTimeCountUtils& counter = *ad::AdTimeCountUtils::getInstance();
    clock.advance(10s);
    counter.setLevelStartTime();
    clock.advance(20s);
    java.forgetCalls();
    counter.countLevelStartTime();
    EXPECT_THAT(java.callsOf("SendGoogleAnalyticsEventLog"), testing::IsEmpty());

    // The first count has left the level's start at 10 s, so an end at 3 s gives 3 - 10 = -7.
    clock.setWallTime(FakeClock::start + 3s);
    counter.countLevelStartTime();
    const auto events = java.callsOf("SendGoogleAnalyticsEventLog");
    ASSERT_EQ(events.size(), 1);
    EXPECT_EQ(std::get<std::string>(events[0].arguments[1]), R"({"last_lvl_time":-7,"old_time":10})");
}

}  // namespace
