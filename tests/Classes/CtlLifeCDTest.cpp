/*
 * Drives the life countdown through simulated time and checks the lives given, the text shown, the
 * scheduler entry and the stored values. Two kinds of time are involved: the wall clock decides
 * how many lives are due, while engine steps make the scheduled update run, so a test advances the
 * clock first and steps afterwards. Player data and countdown are singletons that the cases share,
 * so each case sets up the state it depends on.
 */
#include "Classes/game/CtlLifeCD.h"

#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/events/EventListener.h"
#include "engine/schedule/Scheduler.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FreshProgress.h"

namespace {

using namespace std::chrono_literals;

class CtlLifeCDTest : public engine::EngineTest {
protected:
    /// Stores `life` lives and a countdown that started `secondsAgo` seconds ago.
    void givePlayer(int life, int64_t secondsAgo) {
        player.setLife(life);
        *player.getLifeCD() = {.start = clock.wallMilliseconds() - secondsAgo * 1000, .stop = 0};
        // Stores the start time that was just written through the pointer.
        player.setLifeCD();
    }

    bool isTicking() const {
        // The scheduler entry is identified by key and target together, so this asks about this
        // very countdown.
        return director->getScheduler()->isScheduled("SCHEDULE_KEY_LIFECD_UPDATE", &countdown);
    }

    FreshProgress progress;
    PlayerData& player = *PlayerData::getInstance();
    CtlLifeCD& countdown = *CtlLifeCD::getInstance();
};

// One second passes in each case, so 1999 s becomes 2000 s: one life is due after 1800 s, and the
// remaining 200 s leave 1600 s, shown as 26:40. With 7800 s four lives are due, but 2 + 4 is
// capped at 5. A start that lies in the future begins a full 30:00.
TEST_F(CtlLifeCDTest, GivesTheLivesThatAreDueWithinASecond) {
    struct Case {
        int life;
        int64_t secondsAgo;
        int lifeAfter;
        /// The string of the latest event, or empty if the countdown has ended.
        std::string timeLeft;
    };
    const Case cases[] = {
        {4, 3598, 5, ""},      {2, 7800, 5, ""},      {1, 1999, 2, "26:40"},  {3, 99, 3, "28:20"},
        {0, 1799, 1, "30:00"}, {0, 1798, 0, "00:01"}, {0, -3600, 0, "30:00"},  // the clock was set back
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::to_string(c.life) + " lives, " + std::to_string(c.secondsAgo) + " s");
        givePlayer(c.life, c.secondsAgo);
        std::string timeLeft;
        // Declared after the string, so it is destroyed first, while the string that the listener
        // writes to still exists.
        engine::Trackable owner;
        director->getEventDispatcher()->addCustomEventListener(
            EVENT_LIFE_CD_UPDATE, &owner,
            [&](engine::EventCustom* event) { timeLeft = *event->getUserData<std::string>(); });
        countdown.start();
        clock.advance(1s);
        step(1, 1.0f);
        step(1, 0.01f);

        EXPECT_EQ(player.getLife(), c.lifeAfter);
        EXPECT_EQ(timeLeft, c.timeLeft);
        EXPECT_EQ(isTicking(), c.lifeAfter < 5);
        // The stored stop flag is an int, 1 once the lives are full and 0 while the countdown goes
        // on.
        EXPECT_EQ(std::get<int>(progress.settings.values["STORAGE_KEY_LIFE_CD_STOP"]), c.lifeAfter == 5);
        // The same countdown object serves the next case, which has to begin with its own start
        // call.
        countdown.stop();
    }
}

TEST_F(CtlLifeCDTest, GivesLivesAlsoAfterTheClockWasSetBack) {
    // The start lies 100,000 s, almost 28 hours, in the future. Unless the first update moves it
    // to the present, the 30 minutes below give no life.
    givePlayer(0, -100'000);
    countdown.start();
    step(1, 1.0f);
    clock.advance(30min);
    step(1, 1.0f);
    EXPECT_EQ(player.getLife(), 1);
}

TEST_F(CtlLifeCDTest, BeginsWithTheFirstLostLifeAndOnlyThen) {
    player.setLife(5);
    *player.getLifeCD() = {};
    countdown.start();
    EXPECT_FALSE(isTicking());

    // Losing a life from the full five starts the countdown without a call to start, and its start
    // time is the present moment.
    player.reduceLife(1);
    EXPECT_TRUE(isTicking());
    EXPECT_EQ(player.getLifeCD()->start, clock.wallMilliseconds());
    EXPECT_EQ(countdown.getCDStr(), "30:00");

    clock.advance(1min);
    // A second loss must keep the running start time, or the minute already waited would be lost
    // and the text would be back at 30:00.
    player.reduceLife(1);
    EXPECT_EQ(countdown.getCDStr(), "29:00") << "goes on";
}

TEST_F(CtlLifeCDTest, BeginsAnewWhenALevelIsStartedWithFullLives) {
    player.reduceLife(1);
    player.addLife(1);
    clock.advance(40min);
    // Were the start of the first loss kept, its 40 minutes would exceed the 30 for a life, and
    // the lost life would come straight back.
    player.reduceLife(1);
    step(2, 1.0f);
    EXPECT_EQ(player.getLife(), 4);
    EXPECT_EQ(countdown.getCDStr(), "30:00");
}

TEST_F(CtlLifeCDTest, AKillNeverCostsALife) {
    // Converts lives and waiting time into one sum, so that both can be compared across a restart.
    // With 1800 s for a life, 1 life and 2000 s make 3800 s, and so do the 2 lives and 200 s after
    // the update.
    const auto secondsOwned = [&](PlayerData& data) {
        return data.getLife() * game::_game_cd_life +
               (clock.wallMilliseconds() - data.getLifeCD()->start) / 1000;
    };
    for (int writes = 0; writes < 5; writes++) {
        givePlayer(1, 2000);
        const int64_t before = secondsOwned(player);
        // Set after the player's own values are stored, so that the limit counts the writes of the
        // update alone. If the update stored the new start before the new life, a kill in between
        // would leave 1 life and 200 s, 2000 s instead of 3800 s.
        progress.settings.writesUntilKilled = writes;
        countdown.update();
        progress.settings.writesUntilKilled = MemorySettings::neverKilled;
        // Stands for the next launch, which knows what was stored before the kill.
        PlayerData restarted;
        EXPECT_GE(secondsOwned(restarted), before) << "killed after " << writes << " writes";
    }
}

// The text has minutes and seconds only: 3700 s are 1 h 1 min 40 s, and the hour is dropped. The
// separate parts keep the hour and have no leading zeros.
TEST(CtlLifeCDTextTest, Durations) {
    const std::pair<int64_t, const char*> cases[] = {
        {0, "00:00"}, {59, "00:59"}, {65, "01:05"}, {1800, "30:00"}, {3700, "01:40"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(CtlLifeCD::formatTimeWithSecond(seconds), text);
    const deltaTime time = CtlLifeCD::getDeltaTime(3723);
    EXPECT_EQ(time.hours + " " + time.minutes + " " + time.seconds, "1 2 3");
}

}  // namespace
