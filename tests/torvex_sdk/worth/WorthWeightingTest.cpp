/*
 * Checks the factors by which WorthWeighting raises or lowers the worth of an ad. A table maps
 * thresholds to weights, a mode names the figure that is compared with them, such as the day, the
 * play time or the share of interstitials shown, and a key collects pairs of both. The tests set
 * these figures through the first launch, the settings, the clock or the event data, and
 * weightOf() then weighs a worth of 1, so that its result is the weight itself. The last two tests
 * combine several weights and limit the worth to a range.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/WorthWeighting.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad::event;

namespace {

/// A player who has launched the game first at noon in UTC.
class WorthWeightingTest : public testing::Test {
protected:
    WorthWeightingTest() {
        assets.write("app.txt", "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n");
        setDay(0);
    }

    static void setDay(int day) {
        // The first launch moves back and the clock stays, so day 2 is a launch 172800 seconds
        // ago. Seconds and minutes are stored apart and have to agree.
        const auto firstLaunch = static_cast<int>(FakeClock::start.count()) - day * 86400;
        TorvexFile::getInstance()->setFirstLaunchSec(firstLaunch);
        TorvexFile::getInstance()->setFirstLaunchMin(firstLaunch / 60);
    }

    /// Sets the seconds that were played on each day, the last of which is today.
    void setPlayTimes(const std::vector<int>& seconds) {
        // The first entry is day 0, so three entries make today day 2.
        setDay(static_cast<int>(seconds.size()) - 1);
        settings.values["GameLoginAndPlayTimeVector"] = compactJsonText(Json(seconds));
        settings.values["GameLoginAndPlayTimeVector_UTC"] = compactJsonText(Json(seconds));
        // The monitor is called only after the settings are filled, so that it can start from
        // them.
        GameTimeDataMonitor::getInstance();
    }

    // A result of 1 also means that no weight applies.
    static float weightOf(const std::string& mode, const Json& table, TimeType type = TimeType::UTC) {
        WorthWeighting weighting;
        weighting.createWorthRightType("weights", table);
        weighting.addWeightKey(3, "weights", mode);
        weighting.setTimeType(3, type);
        return weighting._weightTheWorth(3, 1);
    }

    MemorySettings settings;
    FakeJavaSide java;
    TestAssets assets;
    SteppedEngine engine;
};

TEST_F(WorthWeightingTest, TheDayChoosesTheWeight) {
    const Json table = {{"1", 1.5}, {"3", 1.2}};
    // An entry holds from its day until the next one, and the last holds for its own day only.
    // There is one element more than days, because the local count is one ahead.
    const float until3[] = {1, 1.5f, 1.5f, 1.2f, 1, 1, 1};
    const float forever[] = {1, 1.5f, 1.5f, 1.2f, 1.2f, 1.2f};
    for (int day = 0; day < 6; day++) {
        setDay(day);
        EXPECT_EQ(weightOf("loginDay", table), until3[day]) << day;
        EXPECT_EQ(weightOf("loginDayMax", table), forever[day]) << day;
        EXPECT_EQ(weightOf("loginDay", table, TimeType::LOCAL), until3[day + 1]) << "counted from 1: " << day;
    }
    EXPECT_EQ(weightOf("loginDay", Json::object()), 1);
}

TEST_F(WorthWeightingTest, TodaysPlayTimeChoosesTheWeight) {
    const Json table = {{"10", 0.7}, {"30", 2}};
    // One second is missing to 30 minutes, so the entry for 10 still holds; the step further down
    // passes the limit.
    setPlayTimes({1799});
    EXPECT_EQ(weightOf("dayTime", table), 0.7f);
    EXPECT_EQ(weightOf("dayTime", table, TimeType::LOCAL), 1) << "That day has a record of its own.";
    EXPECT_EQ(weightOf("dayTimeMax", table), 0.7f);
    // The table has no 0.5, so this is the mode's own figure for a first day that is still too
    // short.
    EXPECT_EQ(weightOf("dayTimeExcDay0", table), 0.5f);
    EXPECT_EQ(weightOf("dayTimeExcDay0", table, TimeType::LOCAL), 1) << "That is day 1.";
    engine.step(1, 5);
    EXPECT_EQ(weightOf("dayTimeExcDay0", table), 2);
}

TEST_F(WorthWeightingTest, YesterdaysRankChoosesTheWeight) {
    // Two of the five other days were longer than yesterday.
    setPlayTimes({900, 800, 600, 600, 600, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 700, 0});
    // Two of five are 40 percent, which just reaches the entry "40". From day 14 on,
    // dayTimeRank1_60 looks 101 higher, at 141, and finds 0.9. Its 0.2 on day 6 is not from the
    // table.
    const Json table = {{"0", 0.5}, {"40", 0.6}, {"50", 1.5}, {"101", 0.8}, {"141", 0.9}, {"151", 1.7}};
    const struct {
        int day;
        float rank8_14, rank8_30, rank1_60;
    } cases[] = {{6, 1, 1, 0.2f},     {7, 0.6f, 0.6f, 0.6f}, {13, 0.6f, 0.6f, 0.6f},
                 {14, 1, 0.6f, 0.9f}, {29, 1, 0.6f, 0.9f},   {30, 1, 1, 0.9f}};
    for (const auto& test : cases) {
        // Only the day changes here, not the record. The names count days from 1, so 8 to 14 are
        // the days 7 to 13 of this list.
        setDay(test.day);
        EXPECT_EQ(weightOf("dayTimeRank8_14", table), test.rank8_14) << test.day;
        EXPECT_EQ(weightOf("dayTimeRank8_30", table), test.rank8_30) << test.day;
        EXPECT_EQ(weightOf("dayTimeRank1_60", table), test.rank1_60) << test.day;
    }
}

TEST_F(WorthWeightingTest, RanksNeedFourActiveDays) {
    // Only three days have any play time, so no rank is formed, and each mode falls back on its
    // own figure.
    setPlayTimes({900, 800, 0, 0, 0, 0, 0, 0, 0, 700, 0});
    EXPECT_EQ(weightOf("dayTimeRank8_14", {{"0", 0.5}}), 1);
    EXPECT_EQ(weightOf("dayTimeRank1_60", {{"0", 0.5}}), 0.2f);
}

TEST_F(WorthWeightingTest, TheDaysOfPlayChooseTheWeight) {
    // Each time is a second above 30, 40, 50 or 60 minutes. Despite its name, days50Min counts
    // only the longest of these days, while days50Min_right50 counts the one of 3001 seconds as
    // well.
    setPlayTimes({1801, 2401, 3001, 3601, 0, 0});
    const Json table = {{"1", 0.1}, {"2", 0.2}, {"3", 0.3}, {"4", 0.4}};
    EXPECT_EQ(weightOf("days50Min", table), 0.1f);
    EXPECT_EQ(weightOf("days50Min_right50", table), 0.2f);
    EXPECT_EQ(weightOf("days40Min", table), 0.3f);
    EXPECT_EQ(weightOf("days30Min", table), 0.4f);

    EXPECT_EQ(weightOf("totalLoginDay", {{"4", 3}}), 1) << "Today counts, too.";
    EXPECT_EQ(weightOf("totalLoginDay", {{"5", 3}}), 3);

    // Day 1 has 2401 seconds, so day 2 reaches 1.25 times as much and day 3 about 1.5. One entry
    // that is met is enough: 3601 / 2401 passes 1.4 but not 1.6.
    EXPECT_EQ(weightOf("playTimeRatioOfDay1", {{"2", 1.3}, {"3", 1.4}}), 1);
    EXPECT_EQ(weightOf("playTimeRatioOfDay1", {{"2", 1.3}, {"3", 1.6}}), 0);
    EXPECT_EQ(weightOf("playTimeRatioOfDay1", Json::object()), 0);
}

// Both once counted as -1 second, so every new player had played as long on the one as on the other.
TEST_F(WorthWeightingTest, ADayToComeIsNotComparedWithAnother) {
    setPlayTimes({600});
    const auto goTo = [this](int day) {
        engine.clock().setWallTime(FakeClock::start + std::chrono::hours(24 * day));
        engine.step(1, 5);
    };
    const auto isLonger = [](int day) {
        const std::map<int, float> table = {{day, 1.0f}};
        // Both values of the flag have to agree, as the two records start out equal.
        EXPECT_EQ(hasPlayTimeRatioOfDay1(table, false), hasPlayTimeRatioOfDay1(table, true));
        return hasPlayTimeRatioOfDay1(table, true);
    };
    EXPECT_FALSE(isLonger(0));
    EXPECT_FALSE(isLonger(2));
    // Going ahead and back leaves later days in the record, so its length alone cannot tell which
    // days have come.
    goTo(3);
    goTo(0);
    EXPECT_FALSE(isLonger(0)) << "The record has a day 1, but the clock was ahead.";
    goTo(1);
    // Day 1 now has a few seconds, and the 600 of day 0 are more than that.
    EXPECT_TRUE(isLonger(0));
    EXPECT_FALSE(isLonger(2));
    goTo(2);
    engine.step(2, 5);
    EXPECT_TRUE(isLonger(2));
}

TEST_F(WorthWeightingTest, ShownInterstitialsChooseTheWeight) {
    const Json table = {{"50", 0.8}, {"75", 1.2}};
    EXPECT_EQ(weightOf("interShowRate", table), 1) << "None was to be shown.";
    // The square is that of the share plus 0.1: here 0.1 * 0.1, for three of four 0.85 * 0.85, and
    // for four of four it stops at 1.
    EXPECT_FLOAT_EQ(weightOf("interShowRateSquare", table), 0.01f);

    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    for (int i = 0; i < 4; i++)
        data->interShouldShow();
    // Four were due and none was shown, which gives 0, unlike the 1 when none was due.
    EXPECT_EQ(weightOf("interShowRate", table), 0);
    for (int i = 0; i < 3; i++)
        data->interShow();
    EXPECT_EQ(weightOf("interShowRate", table), 0.8f) << "75 percent are not above 75.";
    EXPECT_FLOAT_EQ(weightOf("interShowRateSquare", table), 0.85f * 0.85f);
    data->interShow();
    EXPECT_EQ(weightOf("interShowRate", table), 1.2f);
    EXPECT_EQ(weightOf("interShowRateSquare", table), 1);

    EXPECT_EQ(weightOf("todayLoginCount", {{"1", 0.4}, {"2", 5}}), 0.4f);
}

TEST_F(WorthWeightingTest, TheSourceOfTheInstallChoosesTheWeight) {
    // "(" is no valid pattern and is skipped although it sorts first. Both others match "RIG_7",
    // and the dot sorts before the "R".
    const Json table = {{"RIG.*", 0.3}, {".*7", 2}, {"(", 9}};
    EXPECT_EQ(weightOf("subChannelWeight", table), 1);
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "test", {.fromType = adsource::FROM_ADJUST, .channel = "Google Ads", .subChannelFrom = "RIG_7"});
    EXPECT_EQ(weightOf("subChannelWeight", table), 2) << "The first in the order of bytes holds.";
}

TEST_F(WorthWeightingTest, AllWeightsOfAKeyApply) {
    setDay(2);
    WorthWeighting weighting;
    weighting.createWorthRightType("half", {{"0", 0.5}});
    // A table that exists is not replaced: with 0.5 * 3 the worth of 10 becomes 15, while a weight
    // of 100 would make it 3000.
    weighting.createWorthRightType("half", {{"0", 100}});
    weighting.createWorthRightType("triple", {{"0", 3}});
    weighting.addWeightKey(1, "half", "loginDayMax");
    weighting.addWeightKey(1, "triple", "loginDayMax");
    // An unknown mode or table counts as a weight of 1, so the worth is neither lost nor changed.
    weighting.addWeightKey(1, "triple", "no such mode");
    weighting.addWeightKey(2, "no such table", "loginDayMax");
    EXPECT_EQ(weighting._weightTheWorth(1, 10), 15);
    EXPECT_EQ(weighting._weightTheWorth(2, 10), 10);
    EXPECT_EQ(weighting._weightTheWorth(3, 10), 10);
    weighting.clear();
    EXPECT_EQ(weighting._weightTheWorth(1, 10), 10);
}

TEST_F(WorthWeightingTest, OnlyTheWorthInsideTheRangeCounts) {
    WorthWeighting weighting;
    // The range is given in units of 1000, so it runs from 500 to 2000.
    weighting.addTotalSentRange(1, 0.5f, 2);
    const float totals[] = {0, 400, 600, 1500, 2500, 2700};
    // The step from 400 to 600 counts 600 and not 200, as the 400 held back before are made up
    // for. From 1500 to 2500 only the 500 up to the end count, and all steps together give 2000,
    // the same as the single one below.
    const float counted[] = {0, 600, 900, 500, 0};
    for (size_t i = 0; i < std::size(counted); i++) {
        EXPECT_EQ(weighting._rangeByTotalSentWorth(1, totals[i + 1] - totals[i], totals[i], totals[i + 1]),
                  counted[i]);
    }
    EXPECT_EQ(weighting._rangeByTotalSentWorth(1, 5000, 0, 5000), 2000);
    EXPECT_EQ(weighting._rangeByTotalSentWorth(2, 100, 2500, 2600), 100) << "This key has no range.";
}

}  // namespace
