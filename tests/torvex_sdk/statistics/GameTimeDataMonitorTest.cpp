#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"

#include <gmock/gmock.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

using namespace std::chrono_literals;
using testing::Pair;

namespace {

constexpr const char* launchDaysKey = "GameLoginAndPlayTimeVector";
constexpr const char* utcDaysKey = "GameLoginAndPlayTimeVector_UTC";
constexpr const char* sessionsKey = "GameLoginAndSessionNum";
constexpr const char* unsavedKey = "GameDataTimeMonitorTodayPlayTime";
constexpr const char* unsavedUtcKey = "GameDataTimeMonitorTodayPlayTime_UTC";
constexpr const char* lastPlayKey = "GDTM_LastGameTime";

/// A game that was launched first at noon in UTC. Each test starts the monitor once.
class GameTimeDataMonitorTest : public testing::Test {
protected:
    static constexpr int now = FakeClock::start.count();
    static constexpr int secondsPerDay = 86400;

    /// Starts the monitor on a later day than the first, with what the earlier days have stored.
    GameTimeDataMonitor* startOnDay(int day, const std::string& playTimes, const std::string& sessions = "") {
        TorvexFile::getInstance()->setFirstLaunchSec(now - day * secondsPerDay);
        TorvexFile::getInstance()->setFirstLaunchMin((now - day * secondsPerDay) / 60);
        settings.values[launchDaysKey] = playTimes;
        settings.values[utcDaysKey] = playTimes;
        settings.values[sessionsKey] = sessions;
        return GameTimeDataMonitor::getInstance();
    }

    void play(int seconds) {
        engine.clock().advance(std::chrono::seconds(seconds));
        engine.step(seconds / 5, 5);
    }

    std::string stored(const char* key) { return std::get<std::string>(settings.values[key]); }

    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
};

TEST_F(GameTimeDataMonitorTest, CountsFromTheFirstLaunch) {
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    EXPECT_EQ(monitor->getCurrentSessionId(), "0_1");
    EXPECT_EQ(monitor->getTotalLoginDays(false), 1);
    EXPECT_EQ(monitor->getTotalLoginDays(true), 1);
    play(15);
    EXPECT_EQ(monitor->getTodayPlayTimeSecUTC(), 15);
    EXPECT_EQ(settings.values[unsavedKey], MemorySettings::Value(15));

    monitor->onLeverStartOrEnd();
    EXPECT_EQ(stored(launchDaysKey), "[15]");
    EXPECT_EQ(stored(utcDaysKey), "[15]");
    EXPECT_EQ(stored(sessionsKey), "[1]");
    EXPECT_EQ(settings.values[unsavedKey], MemorySettings::Value(0));
}

TEST_F(GameTimeDataMonitorTest, AnswersAboutDays) {
    const GameTimeDataMonitor* const monitor = startOnDay(3, "[0,700,0,650]");
    EXPECT_EQ(monitor->getCurDay(), 3);
    EXPECT_EQ(monitor->getTotalLoginDays(false), 2);
    EXPECT_EQ(monitor->getActiveLoginDays(false), 2);
    EXPECT_EQ(monitor->getDaysOverMinutes(10, false), 2);
    EXPECT_EQ(monitor->getDaysOverMinutes(11, false), 1);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(1, false), 700);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(4, false), -1);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(-1, true), -1);
    EXPECT_TRUE(monitor->isLoginDay(1));
    EXPECT_FALSE(monitor->isLoginDayUTC(2));
    EXPECT_FALSE(monitor->isLoginDayUTC(4));
    EXPECT_THAT(monitor->getTheDayAndTimeBeforeToday(), Pair(1, 700));

    EXPECT_EQ(monitor->loginDaysBetween(0, 3, true), 2);
    EXPECT_EQ(monitor->loginDaysBetween(3, 1, true), 0);
    EXPECT_EQ(monitor->loginDaysBetween(0, 4, true), -1);
    EXPECT_EQ(monitor->continuousLoginDayBetween(0, 3), 1);
    EXPECT_EQ(monitor->continuousLoginDayBetween(3, 1), 0);
    EXPECT_EQ(monitor->continuousLoginDayBetween(-1, 1), -1);
}

TEST_F(GameTimeDataMonitorTest, TenMinutesMakeADayActive) {
    const GameTimeDataMonitor* const monitor = startOnDay(4, "[600,599,600,600,0]");
    EXPECT_EQ(monitor->getActiveLoginDays(false), 3);
    EXPECT_EQ(monitor->getDaysOverMinutes(10, false), 0);
    EXPECT_EQ(monitor->continuousLoginDayBetween(0, 4), 4);
    EXPECT_EQ(monitor->continuousLoginDayOverTimeBetween(0, 4, 10), 2);
}

struct Rank {
    int today;
    const char* playTimes;
    double percent;
};
class GameTimeRank : public GameTimeDataMonitorTest, public testing::WithParamInterface<Rank> {};
INSTANTIATE_TEST_SUITE_P(Days, GameTimeRank,
                         testing::Values(Rank{3, "[900,1200,650,0]", 100}, Rank{3, "[900,1200,3000,0]", 0},
                                         Rank{3, "[900,1200,1000,5000]", 50},
                                         Rank{3, "[900,1200,599,0]", 100}, Rank{2, "[0,600,0]", 0},
                                         Rank{0, "[900]", 100}));

TEST_P(GameTimeRank, ComparesYesterdayWithTheActiveDaysBeforeToday) {
    EXPECT_EQ(startOnDay(GetParam().today, GetParam().playTimes)->getRankPercentForLastDay(false),
              GetParam().percent);
}

struct KilledRun {
    int lastTickDay;  ///< -1 if that is not known
    int playedSeconds;
    const char* before;
    const char* after;
};
class GameTimeRecovery : public GameTimeDataMonitorTest, public testing::WithParamInterface<KilledRun> {};
INSTANTIATE_TEST_SUITE_P(Runs, GameTimeRecovery,
                         testing::Values(KilledRun{-1, 500, "[300,0,0]", "[500,0,0]"},
                                         KilledRun{-1, 200, "[300,0,0]", "[300,0,0]"},
                                         KilledRun{-1, 200, "", "[0,0,200]"},
                                         KilledRun{1, 500, "[300,0]", "[300,500,0]"},
                                         KilledRun{2, 500, "[300,0,0]", "[300,0,500]"},
                                         KilledRun{2, 0, "[300,0,20]", "[300,0,20]"},
                                         KilledRun{3, 500, "[300,0,0,100]", "[300,0,0,500]"},
                                         KilledRun{3, 5, "[300]", "[300,0,0,5]"},
                                         KilledRun{2, 5, "{]", "[0,0,5]"},
                                         KilledRun{2, 5, "[true,7]", "[0,7,5]"}));

TEST_P(GameTimeRecovery, CreditsWhatAKilledRunHasPlayed) {
    const KilledRun& run = GetParam();
    settings.values[unsavedKey] = run.playedSeconds;
    settings.values[unsavedUtcKey] = run.playedSeconds;
    settings.values[lastPlayKey] = run.lastTickDay < 0 ? 0 : now - (2 - run.lastTickDay) * secondsPerDay;
    startOnDay(2, run.before);
    EXPECT_EQ(stored(launchDaysKey), run.after);
    EXPECT_EQ(stored(utcDaysKey), run.after);
    EXPECT_EQ(settings.values[unsavedKey], MemorySettings::Value(0));
    EXPECT_EQ(settings.values[unsavedUtcKey], MemorySettings::Value(0));
}

TEST_F(GameTimeDataMonitorTest, TheTwoKindsOfDaysChangeOnTheirOwn) {
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    play(10);
    engine.clock().advance(12h);  // past midnight
    play(10);                     // the first tick still belongs to the old day
    EXPECT_EQ(monitor->getCurDay(), 0);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(0, false), 20);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(0, true), 15);
    EXPECT_EQ(monitor->getTodayPlayTimeSecUTC(), 5);
    EXPECT_EQ(monitor->getTotalSessionCount(), 1);

    engine.clock().advance(12h);
    play(10);
    EXPECT_EQ(monitor->getCurrentSessionId(), "1_1");
    EXPECT_EQ(monitor->getPlayTimeInDaySec(1, false), 5);
}

TEST_F(GameTimeDataMonitorTest, ADayAfterAnyJumpOfTheClockHasItsOwnTime) {
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    play(20);
    engine.clock().advance(72h);
    play(5);
    // A run that is killed now must not take the first day's time for that of the new one.
    EXPECT_EQ(stored(launchDaysKey), "[25]");
    EXPECT_EQ(settings.values[unsavedKey], MemorySettings::Value(0));
    play(5);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(3, false), 5);
    EXPECT_EQ(monitor->getTodaySessionCount(), 1);
    EXPECT_EQ(monitor->getIntervalDayForLastSession(), 3);

    engine.clock().advance(-72h);
    play(10);
    EXPECT_EQ(monitor->getCurDay(), 0);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(0, false), 30);
    EXPECT_EQ(monitor->getPlayTimeInDaySec(3, false), 10);
}

TEST_F(GameTimeDataMonitorTest, AnHourAwayEndsASession) {
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    EXPECT_EQ(monitor->getCurrentSessionStartTime(), now);
    monitor->onApplicationPause();
    EXPECT_EQ(settings.values["GDTM_LastLoginSec"], MemorySettings::Value(now));
    engine.clock().advance(1h);
    monitor->onApplicationResume();
    EXPECT_EQ(monitor->getTodaySessionCount(), 1);
    EXPECT_EQ(monitor->getCurrentSessionStartTime(), now);

    monitor->onApplicationPause();
    engine.clock().advance(3601s);
    monitor->onApplicationResume();
    EXPECT_EQ(monitor->getTodaySessionCount(), 2);
    EXPECT_EQ(monitor->getCurrentSessionStartTime(), now + 7201);
    EXPECT_EQ(monitor->getIntervalDayForLastSession(), 0);

    engine.clock().advance(-2h);
    monitor->onApplicationResume();
    EXPECT_EQ(monitor->getTodaySessionCount(), 2);
    EXPECT_EQ(monitor->getCurrentSessionStartTime(), now + 1)
        << "The next levels belong to the session, too.";
}

TEST_F(GameTimeDataMonitorTest, AReturnOnANewDayBeginsItWithOneSession) {
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    play(600);
    monitor->onApplicationPause();
    engine.clock().advance(24h);
    monitor->onApplicationResume();
    EXPECT_EQ(monitor->getCurrentSessionId(), "1_1");
    EXPECT_EQ(stored(sessionsKey), "[1,1]") << "The process may end before the next level.";
    EXPECT_EQ(monitor->getTodayPlayTimeSecUTC(), 0);
    EXPECT_EQ(monitor->getTotalLoginDays(true), 2);
    play(10);
    EXPECT_EQ(monitor->getCurrentSessionId(), "1_1");
    EXPECT_EQ(monitor->getPlayTimeInDaySec(1, true), 10);

    // Someone else may notice the next day before the monitor hears of the return.
    monitor->onApplicationPause();
    engine.clock().advance(24h);
    monitor->_updateSystemDay();
    monitor->onApplicationResume();
    EXPECT_EQ(monitor->getCurrentSessionId(), "2_1");
}

TEST_F(GameTimeDataMonitorTest, ASessionGoesOnAfterAQuickRestart) {
    settings.values["GDTM_CurrentSessionStartTime"] = now - 5000;
    settings.values[lastPlayKey] = now - 3600;
    settings.values["GDTM_LastLoginSec"] = now - secondsPerDay;
    const GameTimeDataMonitor* const monitor = startOnDay(3, "", "[1,0,0,2]");
    EXPECT_EQ(monitor->getCurrentSessionId(), "3_2");
    EXPECT_EQ(monitor->getCurrentSessionStartTime(), now - 5000);
    EXPECT_EQ(monitor->getTotalSessionCount(), 3);
    EXPECT_EQ(monitor->getLastLoginDay(false), 2);
    EXPECT_EQ(monitor->getLastLoginDay(true), 2);
}

}  // namespace
