/*
 * Checks the configured events from reading to sending. A test writes ad_worth_event.json, the
 * first call of events() reads it, and then time passes or a sending time is reported, after which
 * the names that reached the Java side are compared. The timer looks at the events every three
 * seconds, so the number of names also tells how often an event was due. Much of the rest concerns
 * damaged configurations, clocks that were moved, changes of day, and limits on the work done in
 * one frame. The worth and the moments that conditions ask for come from AdWorthEventDataUtils.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"

#include <gmock/gmock.h>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using namespace ad::event;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A new player at noon. An event that is sent to "firebase" reaches the Java side at once.
class AdWorthEventTest : public testing::Test {
protected:
    // The files have to exist before the singletons that read them. Google Analytics is created
    // here so that the calls of its start are forgotten and do not turn up among the sent events.
    AdWorthEventTest() {
        device.write("package/app.txt", "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n");
        device.write("package/sdk_event.json", "{}");
        orvAnalytics::OrvGoogleAnalytics::getInstance();
        java.forgetCalls();
    }

    // Both arguments are pasted into the file as they are, so they must be JSON objects. Writing
    // again replaces the file, but events that were already read stay until something makes them
    // be read anew.
    void write(const std::string& events, const std::string& conditionConfig = "{}") {
        device.write("package/ad_worth_event.json", R"({"extras": {"condition_config": )" + conditionConfig +
                                                        R"(}, "events": )" + events + "}");
    }
    /// Returns an event that is sent as `name`. `rest` are more members.
    static std::string event(const std::string& name, const std::string& rest = R"("conditions": {})") {
        return R"({"sendPlatform": {"firebase": {"name": ")" + name + R"("}}, )" + rest + "}";
    }

    static AdWorthEventUtils* events() { return AdWorthEventUtils::getInstance(); }

    // The clock jumps by the whole time first, and then one step follows for each full three
    // seconds: 6s make two steps, 12h make 14400. A remainder below three seconds moves the clock
    // without a step.
    void pass(std::chrono::seconds time) {
        engine.clock().advance(time);
        engine.step(static_cast<int>(time / 3s), 3);
    }

    /// Returns the names of the events that were sent since the last time.
    std::vector<std::string> takeSent() {
        std::vector<std::string> names;
        for (const auto& call : java.callsOf("SendGoogleAnalyticsEventLog"))
            names.push_back(std::get<std::string>(call.arguments[0]));
        java.forgetCalls();
        return names;
    }

    FakeDevice device;
    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
};

TEST_F(AdWorthEventTest, AreSentAtTheirTimes) {
    // An unknown sending time in a list is ignored, while the known one beside it still works. The
    // fifth event gives a text instead of a list and is not sent, and the sixth has no conditions
    // and is not sent either.
    write(R"({"1": )" + event("always") + R"(, "2": )" +
          event("start", R"("conditions": {}, "sendingTime": ["gameStart"])") + R"(, "3": )" +
          event("day", R"("conditions": {}, "sendingTime": ["dayFirstLogin", "no such time"])") +
          R"(, "4": )" + event("ad", R"("eventName": "an ad", "conditions": {}, "sendingTime": ["adShow"],
                         "minContinuousSendingInterval": 600)") +
          R"(, "5": )" + event("never", R"("conditions": {}, "sendingTime": "update")") + R"(, "6": )" +
          event("without conditions", R"("eventName": "x")") + "}");
    // An earlier run has sent the fourth event.
    TorvexPlatform::setIntForKey("tx_awe_lastsendtime_4", getTime() - 594);
    events()->sendTotalWorthForEventByGame();
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    EXPECT_THAT(takeSent(), ElementsAre("start", "day"));
    // Two ticks send the first event twice. They also complete the interval of the fourth, 594 + 6
    // = 600 seconds, so the next ad may send it. 599 seconds after that it is still too early, and
    // one second later it is due.
    pass(6s);
    EXPECT_THAT(takeSent(), ElementsAre("always", "always"));

    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    engine.clock().advance(599s);
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    EXPECT_THAT(takeSent(), ElementsAre("ad"));
    EXPECT_TRUE(events()->getEventResult(4)) << "The interval does not matter.";
    engine.clock().advance(1s);
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    EXPECT_THAT(takeSent(), ElementsAre("ad"));
    // The name of the event is the key of its counter, which has been raised by both sends.
    EXPECT_EQ(settings.values["an ad"], MemorySettings::Value(2));
    EXPECT_EQ(TorvexPlatform::getIntForKey("tx_awe_lastsendtime_4", 0), getTime());

    // Without a network nothing leaves, neither at a sending time nor by the timer, although the
    // interval is over.
    java.answer("isNetworkAvailable", false);
    engine.clock().advance(600s);
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    events()->sendTotalWorthForEventByGame();
    pass(3s);
    EXPECT_THAT(takeSent(), IsEmpty());
}

// The time of the last send is stored, so they once stayed away until the clock had caught up.
TEST_F(AdWorthEventTest, AreSentAgainAfterTheClockWasSetBack) {
    write(R"({"1": )" + event("a") + R"(, "2": )" + event("b", R"("conditions": {"onlyOnceADay": {}})") +
          "}");
    // A last send that lies a week in the future cannot be right and is disregarded. The first
    // event has no interval and goes out with both ticks, the second only once, because its own
    // send then stores today's time.
    TorvexPlatform::setIntForKey("tx_awe_lastsendtime_1", getTime() + 7 * 86400);
    TorvexPlatform::setIntForKey("tx_awe_lastsendtime_2", getTime() + 7 * 86400);
    events();
    pass(6s);
    EXPECT_THAT(takeSent(), testing::UnorderedElementsAre("a", "b", "a"));
}

TEST_F(AdWorthEventTest, ASmallCorrectionOfTheClockDoesNotSendThemAgain) {
    write(R"({"1": )" + event("a", R"("conditions": {}, "minContinuousSendingInterval": 600)") +
          R"(, "2": )" + event("b", R"("conditions": {"onlyOnceADay": {}})") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), testing::UnorderedElementsAre("a", "b"));
    // The last sends now lie about half a minute in the future. That is little enough to be
    // believed, so the interval of 600 seconds and the limit of once a day still apply.
    engine.clock().setWallTime(std::chrono::seconds(getTime() - 30));
    pass(3s);
    EXPECT_THAT(takeSent(), IsEmpty());
}

// Players turn the clock forward for new lives, and back.
TEST_F(AdWorthEventTest, OnlyALaterDayIsANewOne) {
    write(R"({"1": )" + event("login", R"("conditions": {}, "sendingTime": ["dayFirstLogin"])") +
          R"(, "2": )" + event("daily", R"("conditions": {"onlyOnceADay": {}})") + "}");
    // Sets the wall clock to noon of a day, counted from the start and not from the day before,
    // and lets the timer tick once.
    const auto passOnDay = [this](int day) {
        engine.clock().setWallTime(FakeClock::start + day * 24h);
        pass(3s);
        return takeSent();
    };
    events();
    EXPECT_THAT(passOnDay(0), ElementsAre("daily"));
    EXPECT_THAT(passOnDay(1), ElementsAre("login", "daily"));
    EXPECT_THAT(passOnDay(0), IsEmpty());
    EXPECT_THAT(passOnDay(1), IsEmpty());
    EXPECT_THAT(passOnDay(2), ElementsAre("login", "daily"));
    // From day 900 back to day 1 or 3 is too far to wait until the clock has caught up, so day 3
    // counts as new although it is earlier. The single day back above did not.
    EXPECT_THAT(passOnDay(900), ElementsAre("login", "daily"));
    EXPECT_THAT(passOnDay(3), ElementsAre("login", "daily")) << "Nobody waits for years.";
}

TEST_F(AdWorthEventTest, TheFirstLoginOfADayCountsOnlyOnce) {
    write(R"({"1": )" + event("login", R"("conditions": {}, "sendingTime": ["dayFirstLogin"])") + "}");
    settings.values["GDTM_LastLoginSec"] = static_cast<int>(FakeClock::start.count());
    // Only the start of the game is reported here and the engine never steps, so the stored login
    // stays at day 0. That a day's login has already counted must therefore be remembered apart
    // from it.
    const auto startOnDay = [this](int day) {
        engine.clock().setWallTime(FakeClock::start + day * 24h);
        events()->sendTotalWorthForEventByGame();
        return takeSent().size();
    };
    EXPECT_EQ(startOnDay(0), 0);
    EXPECT_EQ(startOnDay(1), 1);
    EXPECT_EQ(startOnDay(1), 0) << "The run before has crashed, so its login was not stored.";
    EXPECT_EQ(startOnDay(0), 0);
    EXPECT_EQ(startOnDay(1), 0) << "The clock was turned forward once more.";
    EXPECT_EQ(startOnDay(-1), 0) << "The clock was ahead by a day.";
    EXPECT_EQ(startOnDay(-900), 1) << "The clock was ahead by years.";
}

TEST_F(AdWorthEventTest, AreReadAgainOnANewDay) {
    write(R"({"1": )" + event("old") + R"(, "3": )" +
              event("gone", R"("conditions": {}, "sendingTime": ["dayFirstLogin"])") + "}",
          R"({"worthLevels": [1, 2], "weightWorth": {"weights": {"0": 0.5}}})");
    events();
    pass(3s);
    write(R"({"1": )" + event("new") + R"(, "2": )" +
              event("day", R"("conditions": {}, "sendingTime": ["dayFirstLogin"])") + "}",
          R"({"worthLevels": [3], "weightWorth": {"weights": {"0": 2}},
              "specificDayMinPlayMinutes": {"a": {"1": 30}}, "playTimeRatioOfDay1": {"b": {"2": 0.5}}})");
    // The file has changed, but the day has not, so the old events go on.
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("old", "old"));

    // Noon plus twelve hours is midnight. The first tick of the new day finds no network, and the
    // login of the day must not be lost by that: it is sent as soon as the network is back. The
    // old event 3 is gone by then.
    engine.clock().advance(12h);
    java.answer("isNetworkAvailable", false);
    pass(3s);
    java.answer("isNetworkAvailable", true);
    pass(6s);
    EXPECT_THAT(takeSent(), ElementsAre("day", "new", "new"));

    // What the conditions refer to has changed as well.
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    EXPECT_THAT(data->getWorthLevels(), ElementsAre(3));
    data->getWeighting().addWeightKey(1, "weights", "loginDayMax");
    // With the new weight of 2, a worth of 10 becomes 20. The old weight of 0.5 would make it 5.
    EXPECT_EQ(data->getWeighting()._weightTheWorth(1, 10), 20);
    EXPECT_THAT(data->getSpecificDayMinPlayMinutesConfig("a"), ElementsAre(testing::Pair(1, 30)));
    EXPECT_THAT(data->getPlayTimeRatioOfDay1Config("b"), ElementsAre(testing::Pair(2, 0.5F)));
}

TEST_F(AdWorthEventTest, AreReadAgainWhenAHotUpdateHasBroughtThem) {
    write(R"({"1": )" + event("old") + "}");
    events();
    write(R"({"1": )" + event("new") + "}");
    // The file in question is the second of the updated paths, so looking at the first alone is
    // not enough. The update must also have succeeded for the events to be read again.
    const auto update = [this](bool success, const std::string& path) {
        TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.notify(
            {.success = success, .updatedPaths = {"first.json", path}});
        pass(3s);
        return takeSent();
    };
    EXPECT_THAT(update(false, "ad_worth_event.json"), ElementsAre("old"));
    EXPECT_THAT(update(true, "other.json"), ElementsAre("old"));
    EXPECT_THAT(update(true, "ad_worth_event.json"), ElementsAre("new"));
}

TEST_F(AdWorthEventTest, StayAsTheyAreIfAHotUpdateIsDamaged) {
    write(R"({"1": )" + event("old") + "}", R"({"worthLevels": [5]})");
    events();
    const LogCapture log;
    // The comma before the closing brace makes this invalid JSON. The reading has to fail before
    // anything is replaced, so both the events and the worth levels of the earlier file stay.
    device.write("package/ad_worth_event.json", R"({"events": {},})");
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.notify(
        {.success = true, .updatedPaths = {"ad_worth_event.json"}});
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("old"));
    EXPECT_THAT(AdWorthEventDataUtils::getInstance()->getWorthLevels(), ElementsAre(5));
    EXPECT_THAT(log.text(), HasSubstr("ad_worth_event.json"));
    pass(12h);
    EXPECT_THAT(takeSent(), testing::Contains("old")) << "On a new day they are made anew.";
}

TEST_F(AdWorthEventTest, AreNotSentAgainAndAgainBecauseOfAMistake) {
    const LogCapture log;
    // Each of the first three mistakes would remove a limit if it were passed over: the interval,
    // the record of having been sent, and the conditions themselves. Such events are left out, and
    // the fourth, which is correct, is not affected.
    write(R"({"1": )" + event("a", R"("conditions": {}, "minContinuousSendingInterval": "600")") +
          R"(, "2": )" + event("b", R"("conditions": {"hasBeenSent": {"value": false}}, "eventName": 2)") +
          R"(, "3": )" + event("c", R"("conditions": null)") + R"(, "4": )" + event("d") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("d"));
    for (const std::string mistake :
         {R"(events/1: "minContinuousSendingInterval" is not a number)",
          R"(events/2: "eventName" is not a text)", R"(events/3: "conditions" is missing)"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
}

// Older versions of the app have always sent these, and with such a mistake an event may be due all the time.
TEST_F(AdWorthEventTest, WithAMistakeAreSentByTheTimerOnceAnHour) {
    const LogCapture log;
    // These events listen to the timer and to shown ads, because only the timer is held back by
    // the mistakes.
    const auto timed = [](const std::string& name, const std::string& conditions) {
        return event(name, R"("sendingTime": ["update", "adShow"], "conditions": )" + conditions);
    };
    write(R"({"1": )" + timed("list", "[]") +  //
              R"(, "2": )" + timed("flag", R"({"hasBeenSent": {"name": "another", "value": 1}})") +
              R"(, "3": )" + timed("days", R"({"replenishWorth": {"key": 1, "condition": {
                                               "specificDayMinPlayMinutes": {"usedConfig": "no days"}}}})") +
              R"(, "4": )" + timed("unread", R"({"specificDayMinPlayMinutes": {"usedConfig": "unread"}})") +
              R"(, "5": {"conditions": {}, "sendingTime": ["update", "adShow"], "sendPlatform": {
                             "firebase": {"name": "update"}, "worthUpdate": {"key": 1, "update": "zerro"}}})" +
              R"(, "6": )" + timed("correct", R"({}, "init": [])") + "}",
          R"({"specificDayMinPlayMinutes": {"no days": [], "unread": {"first": 30}}})");
    events();
    // The fourth event is absent: a table whose only day is unreadable is not treated like one
    // without days. The sixth shows that an empty list as "init" does not bring the hour's wait.
    const auto all = ElementsAre("list", "flag", "days", "update", "correct");
    pass(3s);
    EXPECT_THAT(takeSent(), all);
    // The last send is 3590 seconds ago, ten too few for an hour, so only the correct event leaves
    // with these ticks. The shown ad that follows does not wait for the hour. After it, 3597 + 3
    // seconds make the hour full for the timer.
    pass(3590s);
    EXPECT_THAT(takeSent(), testing::Each("correct"));
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    EXPECT_THAT(takeSent(), all);
    engine.clock().advance(3597s);
    pass(3s);
    EXPECT_THAT(takeSent(), all);
    for (const std::string mistake :
         {"events/1/conditions: this is a list", R"(hasBeenSent: "value" is not true or false)",
          R"(the table "no days" has no days)", R"(worthUpdate/update: "zerro")"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
}

TEST_F(AdWorthEventTest, WaitNoHourBecauseOfHowDaysAreCountedNorIfTheyHaveAnInterval) {
    const LogCapture log;
    const auto onDays = [](const std::string& way) {
        return event("days", R"("conditions": {"todayInRange": {"start": 0, "end": 9, )" + way + "}}");
    };
    // The first two mistakes only concern how days are counted, so they are logged and the events
    // stay due at each tick. The third event has a mistake but keeps its own 600 seconds instead
    // of the hour. In the fourth, 0 is taken as false, and the event it asks for has not been
    // sent.
    write(R"({"1": )" + onDays(R"("isUTC": 1)") + R"(, "2": )" + onDays(R"("timeType": 1)") + R"(, "3": )" +
          event("interval", R"("conditions": [], "minContinuousSendingInterval": 600)") + R"(, "4": )" +
          event("zero", R"("conditions": {"hasBeenSent": {"name": "another", "value": 0}})") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("days", "days", "interval", "zero"));
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("days", "days", "zero"));
    // The interval began with the tick at 3 seconds, and the next tick comes at 6 + 594 + 3 = 603,
    // exactly 600 later.
    engine.clock().advance(594s);
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("days", "days", "interval", "zero"));
    EXPECT_THAT(log.text(), HasSubstr(R"("isUTC" is not true or false)"));
    EXPECT_THAT(log.text(), HasSubstr("todayInRange/timeType: 1 is unknown"));
}

// The monitor of the play time looks for a new day every five seconds, and the events every three.
TEST_F(AdWorthEventTest, AskForTheMinutesOfTheDayOnWhichTheyAreSent) {
    write(R"({"1": )" + event("login", R"("sendingTime": ["dayFirstLogin"], "conditions": {
                              "todayPlayTime": {"value": 0}, "totalLoginDay": {"value": 2, "relp": "GE"}})") +
          "}");
    GameTimeDataMonitor::getInstance();
    events();
    // Each day has 121 steps of one second, and 121 leaves a remainder of 1 when divided by 3 and
    // by 5. So both timers are shifted by one step from day to day, and 3 * 5 = 15 days go through
    // every combination of the two.
    for (int day = 0; day < 15; day++) {
        // With one second more than two minutes, midnight falls between other ticks each day.
        for (int second = 0; second < 121; second++) {
            engine.clock().advance(1s);
            engine.step(1, 1);
        }
        // On the first day the login count is still 1, below the 2 that is asked for, so nothing
        // is sent. On each later day exactly one event must be.
        EXPECT_EQ(takeSent().size(), day > 0) << "on day " << day;
        engine.clock().advance(24h - 121s);
    }
}

TEST_F(AdWorthEventTest, LogTheirMisspeltWordsWithTheirPlaces) {
    const LogCapture log;
    // The unknown words stand at different depths: in an event, among its platforms, within a
    // platform, in a change, among the numbers of the events and in the condition config. The log
    // has to give the path to each, since the word alone would not tell where to look.
    write(R"({"7": {"init": {"or": {}}, "condition": {}, "sendPlattform": {}},
              "8": {"conditions": {}, "sendPlatform": {"fireBase": {"name": "a"}, "tiktok": {"nam": "a"}},
                    "sendingTime": ["Update"], "trigger": {}, "changed": {"sendPlatfrom": {}}},
              "nine": {}})",
          R"({"worthLevel": [1]})");
    events();
    for (const std::string mistake :
         {R"(events/7: "condition")", R"(events/7: "sendPlattform")", R"(events/8/sendPlatform: "fireBase")",
          R"(events/8/sendPlatform/tiktok: "nam")", R"(events/8/changed: "sendPlatfrom")",
          R"(events: "nine")", R"(ad_worth_event.json/extras/condition_config: "worthLevel")"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
}

TEST_F(AdWorthEventTest, ChangeWhenTheirTriggerHolds) {
    // The three events differ only in their triggers. The first holds once the event has been
    // sent, the second from the start, and the third, an empty "or", never.
    const std::string changed = R"("conditions": {}, "sendingTime": ["gameStart"], "changed": )" +
                                event("changed") + R"(, "trigger": )";
    write(R"({"1": )" + event("a", changed + R"({"hasBeenSent": {"value": true}})") + R"(, "2": )" +
          event("b", changed + R"({"hasBeenSent": {"value": false}})") + R"(, "3": )" +
          event("c", changed + R"({"or": {}})") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("changed")) << "The second event has changed at once.";
    events()->sendEventsInTimePoint(AWESendingTime::gameStart);
    EXPECT_THAT(takeSent(), ElementsAre("a", "c"));
    // The first event has been sent by now, so it changes during this call and leaves under its
    // new name at once. The change has no sending time of its own, which means the timer, so the
    // next tick sends both changed events and no longer the third.
    events()->sendEventsInTimePoint(AWESendingTime::gameStart);
    EXPECT_THAT(takeSent(), ElementsAre("changed", "c"));
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("changed", "changed"));
}

TEST_F(AdWorthEventTest, KnowTheirOwnPlatforms) {
    const auto platforms = [](const std::string& trigger) {
        Json config = {{"sendPlatform", {{"firebase", {}}, {"adJust", {}}}},
                       {"changed", {{"sendPlatform", {{"tiktok", {}}}}}}};
        parseJsonText(trigger, &config["trigger"]);
        EventKeys keys;
        return AdWorthEvent::create(config, 1, &keys)->getSendPlatformNames();
    };
    // An empty "or" does not hold, so the event still has its own platforms. An empty trigger
    // holds as soon as the event is created.
    EXPECT_THAT(platforms(R"({"or": {}})"), ElementsAre("adJust", "firebase"));
    EXPECT_THAT(platforms("{}"), IsEmpty()) << "The change has replaced them at once.";
}

// A key that only the change names once gathered nothing until the next day.
TEST_F(AdWorthEventTest, AChangeMayNameItsOwnKeys) {
    // Key 3 starts with 200, which is 0.2 of the 0.5 dollars asked for. The moment of time key 2
    // lies 60 seconds before the play time of 0, so that condition is already met and only the
    // worth is missing.
    settings.values["adwdu_213_oldTotal4"] = 200.0F;
    settings.values["oldInGameTotalTimeName3"] = -60;
    write(R"({"1": )" + event("a", R"("conditions": {}, "sendingTime": ["gameStart"],
                        "trigger": {"hasBeenSent": {"value": true}},
                        "changed": {"conditions": {"worthInterval": {"key": 3, "value": 0.5},
                                                   "timeInterval": {"key": 2, "value": 1}}})") +
          "}");
    events()->sendEventsInTimePoint(AWESendingTime::gameStart);
    EXPECT_THAT(takeSent(), ElementsAre("a"));
    pass(3s);
    EXPECT_THAT(takeSent(), IsEmpty());
    // 200 + 300 make the 0.5 dollars. This works only if the keys named in the change are
    // initialised together with the event's own.
    AdWorthEventDataUtils::getInstance()->addUserOldTotalAdWorthNum(300);
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("a"));
}

// A change that took place while the events were read once let the later ones see what keys were worth.
TEST_F(AdWorthEventTest, ExistWhateverComesBeforeThem) {
    // The stored 500 are 0.5 dollars, so "less than 0.5" holds only while key 3 is not initialised
    // and reads as 0. The second event changes at once. If that initialised the keys right away,
    // the third would find 0.5 and would not be created. The keys therefore have to wait until the
    // events have been read.
    settings.values["adwdu_213_oldTotal4"] = 500.0F;
    const std::string rest =
        R"("init": {"worthInterval": {"key": 3, "value": 0.5, "relp": "LT"}}, "conditions": {})";
    write(R"({"1": )" + event("first", rest) + R"(, "2": )" +
          event("changed", R"("trigger": {}, "changed": {"conditions": {"or": {}}})") + R"(, "3": )" +
          event("last", rest) + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("first", "last"));
    EXPECT_EQ(AdWorthEventDataUtils::getInstance()->getUnsendWorthUSD(3), 0.5F);
}

TEST_F(AdWorthEventTest, AskForEachOther) {
    // The first event asks for 9, which does not exist, and for 2. That one asks back for 1, which
    // must not go round in circles, and for 3, which holds while 1 has not been sent. So 1 is
    // sent, and with that 3 and 2 stop holding. The fourth asks only for itself, which is no yes,
    // and the fifth fails its "init".
    write(R"({"1": )" + event("a", R"("conditions": {"otherEvent": {"value": [9, 2]}})") + R"(, "2": )" +
          event("b", R"("conditions": {"otherEvent": {"value": [1, 3]}})") + R"(, "3": )" +
          event("c", R"("conditions": {"hasBeenSent": {"idx": 1, "value": false}})") + R"(, "4": )" +
          event("d", R"("conditions": {"otherEvent": {"value": [4]}})") + R"(, "5": )" +
          event("e", R"("init": {"hasBeenSent": {"value": true}}, "conditions": {})") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("a")) << "The third event no longer holds after that.";
    EXPECT_TRUE(events()->getEventHasBeSent(1));
    EXPECT_FALSE(events()->getEventHasBeSent(2));
}

TEST_F(AdWorthEventTest, MayAskForTwoHundredOthers) {
    const LogCapture log;
    // Event 1 never holds and is named in all places but the last, so the answer is found only
    // after all others were asked. The event is sent under the length of its list: 200 is still
    // allowed, 201 is not.
    const auto askFor = [](int others) {
        std::string never;
        for (int i = 1; i < others; i++)
            never += "1, ";
        return event(std::to_string(others), R"("conditions": {"otherEvent": {"value": [)" + never + "2]}}");
    };
    write(R"({"1": )" + event("never", R"("conditions": {"or": {}})") + R"(, "2": )" +
          event("start", R"("conditions": {}, "sendingTime": ["gameStart"])") + R"(, "3": )" + askFor(200) +
          R"(, "4": )" + askFor(201) + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("200"));
    EXPECT_THAT(log.text(), HasSubstr("event 4 asks for too many others"));
}

// Each of these asks the next one twice. The last would be asked more often than there is time for.
TEST_F(AdWorthEventTest, CannotHoldUpTheGameWithTheirQuestions) {
    // Event 99 asks for 100, which does not exist, so no early yes shortens the search. Starting
    // from event 1, the questions double with each of the 98 steps and would reach 2^98. Event 0
    // asks nothing and has to be sent at both ticks all the same.
    std::string all = R"({"0": )" + event("free");
    for (int i = 1; i < 100; i++) {
        const std::string next = std::to_string(i + 1);
        all += ", \"" + std::to_string(i) + "\": " +
               event("a", R"("conditions": {"otherEvent": {"value": [)" + next + ", " + next + "]}}");
    }
    write(all + "}");
    events();
    pass(6s);
    EXPECT_THAT(takeSent(), ElementsAre("free", "free"));
}

TEST_F(AdWorthEventTest, KnowThoseWithLowerNumbersWhenTheyAreRead) {
    settings.values["sent"] = 1;
    // As texts, "10" comes before "2". The events have to be created in the order of their
    // numbers, or event 10 would ask in its "init" for one that is not there yet. The stored
    // counter under "sent" makes event 2 count as sent.
    write(R"({"2": )" + event("a", R"("eventName": "sent", "conditions": {})") + R"(, "10": )" +
          event("b", R"("init": {"hasBeenSent": {"idx": 2, "value": true}}, "conditions": {})") + "}");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("a", "b"));
}

TEST_F(AdWorthEventTest, MayAllAskForAnotherOneWhenTheyAreRead) {
    std::string all = R"({"0": )" + event("a");
    // Each "init" asks for event 0 while the events are being read. The limit on questions must
    // not run out over these 30, or the later events would be missing from the 31.
    for (int i = 1; i <= 30; i++)
        all += ", \"" + std::to_string(i) +
               "\": " + event("a", R"("init": {"otherEvent": {"value": [0]}}, "conditions": {})");
    write(all + "}");
    events();
    pass(3s);
    EXPECT_EQ(takeSent().size(), 31);
}

TEST_F(AdWorthEventTest, AreNoMoreThanOneFrameHasTimeFor) {
    std::string all = R"({"0": )" + event("a");
    // With number 0 there are 1001 events, one more than are kept.
    for (int i = 1; i <= 1000; i++)
        all += ", \"" + std::to_string(i) + "\": " + event("a");
    write(all + "}");
    events();
    pass(3s);
    EXPECT_EQ(takeSent().size(), 1000);
}

TEST_F(AdWorthEventTest, OnlyTheirOwnWorthKeysGatherWorth) {
    write(R"({"1": )" + event("a", R"("conditions": {"worthInterval": {"key": 3, "value": 1}})") + "}");
    events();
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    // 500 are 0.5 dollars for key 3, half of what the condition asks. Key 4 is named by no event,
    // so it gathers nothing. The purchase below is given in dollars and adds the other half.
    data->addUserOldTotalAdWorthNum(500);
    EXPECT_FLOAT_EQ(data->getUnsendWorthUSD(3), 0.5F);
    EXPECT_EQ(data->getUnsendWorthUSD(4), 0);
    pass(3s);
    EXPECT_THAT(takeSent(), IsEmpty());
    data->addUserOldTotalIAPPrice(0.5F);
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("a"));
}

TEST_F(AdWorthEventTest, ConversionsForFacebookSurviveARestartAndLeaveOneByOne) {
    // The three lists belong together by position: index, worth and custom name, separated by "*".
    // A single space stands for no name, so a new entry has to be appended to all three.
    settings.values["eventIndexVectorSaveKey_list"] = std::string("999*3");
    settings.values["eventSendWorthFloatSaveKey_list"] = std::string("0.25*2");
    settings.values["eventCustomEventName_list"] = std::string("an event* ");
    events()->setFacebookEventIdxAndValue(8, 1.5F);
    EXPECT_EQ(settings.values["eventIndexVectorSaveKey_list"], MemorySettings::Value("999*3*8"));
    EXPECT_EQ(settings.values["eventSendWorthFloatSaveKey_list"], MemorySettings::Value("0.25*2*1.5"));
    EXPECT_EQ(settings.values["eventCustomEventName_list"], MemorySettings::Value("an event* * "));

    using Arguments = RecordingBridge::Arguments;
    // One entry leaves per tick, and the stored lists are shortened with it. The one with a name
    // is logged as a custom event without its index, the others are sent as index and worth. The 9
    // seconds have three ticks for two entries, so the last finds the queue empty.
    pass(3s);
    ASSERT_EQ(java.callsOf("logFacebookCustomEvent").size(), 1U);
    EXPECT_EQ(java.callsOf("logFacebookCustomEvent")[0].arguments,
              (Arguments{std::string("an event"), 0.25F, std::string("{}")}));
    EXPECT_EQ(settings.values["eventIndexVectorSaveKey_list"], MemorySettings::Value("3*8"));
    pass(9s);
    const auto calls = java.callsOf("EventUserAdWorthEventAllIn1");
    ASSERT_EQ(calls.size(), 2U);
    EXPECT_EQ(calls[0].arguments, (Arguments{3, 2.0F}));
    EXPECT_EQ(calls[1].arguments, (Arguments{8, 1.5F}));
    EXPECT_EQ(settings.values["eventIndexVectorSaveKey_list"], MemorySettings::Value(""));
}

TEST_F(AdWorthEventTest, TheQueueForFacebookHasAnEnd) {
    std::string indexes;
    for (int i = 0; i < 999; i++)
        indexes += "3*";
    settings.values["eventIndexVectorSaveKey_list"] = indexes;
    // This is the 1000th entry and the last that is taken. The one after it is dropped, and those
    // already waiting stay.
    events()->setFacebookEventIdxAndValue(4, 1);
    events()->setFacebookEventIdxAndValue(5, 1);
    EXPECT_EQ(settings.values["eventIndexVectorSaveKey_list"], MemorySettings::Value(indexes + "4"));
}

TEST_F(AdWorthEventTest, OldConversionsForFacebookAreCompleted) {
    // Three indexes meet a single worth, and the closing "*" does not count as a fourth entry. The
    // worth goes to the first 8, the 3 and the other 8 get 0, and the missing names are filled
    // with spaces, so the lists have the same length again.
    settings.values["eventIndexVectorSaveKey_list"] = std::string("3*8*8*");
    settings.values["eventSendWorthFloatSaveKey_list"] = std::string("1.5");
    events();
    EXPECT_EQ(settings.values["eventIndexVectorSaveKey_list"], MemorySettings::Value("3*8*8"));
    EXPECT_EQ(settings.values["eventSendWorthFloatSaveKey_list"], MemorySettings::Value("0*1.5*0"));
    EXPECT_EQ(settings.values["eventCustomEventName_list"], MemorySettings::Value(" * * "));
}

TEST_F(AdWorthEventTest, AdjustKnowsThemByTokens) {
    // An entry that is no text does not keep the others from being read, and an unknown name gives
    // an empty token.
    device.write("package/adjust_name_token_map.json", R"({"worth": "abc123", "damaged": 5})");
    write("{}");
    EXPECT_EQ(events()->getAdjustEventTokenWithName("worth"), "abc123");
    EXPECT_EQ(events()->getAdjustEventTokenWithName("other"), "");
}

TEST_F(AdWorthEventTest, InstallsBeforeTheFirstAttributedVersionHaveNoTimer) {
    settings.values["TorvexAppConfig_adSourceFirstSaveVersion_no1"] = 13;
    write(R"({"1": )" + event("a", R"("conditions": {}, "sendingTime": ["update", "adShow"])") + "}");
    events();
    pass(6s);
    EXPECT_THAT(takeSent(), IsEmpty());
    // Without the timer, events still leave at other sending times. The queue for Facebook is
    // emptied by the timer, so nothing may be put into it here.
    events()->sendEventsInTimePoint(AWESendingTime::adShow);
    EXPECT_THAT(takeSent(), ElementsAre("a"));

    events()->setFacebookEventIdxAndValue(3, 1);
    EXPECT_EQ(settings.values.count("eventIndexVectorSaveKey_list"), 0U) << "It would never be sent.";
}

TEST_F(AdWorthEventTest, DamagedOnesAreSkipped) {
    // "" and "x" are no numbers, and "01" and "1" are the same one, of which the first is kept.
    // Members of a wrong type, in the events as well as in the condition config, must not stop the
    // rest from being read.
    write(R"({"": {}, "x": )" + event("x") + R"(, "01": )" + event("first") + R"(, "1": )" + event("second") +
              R"(, "2": 5, "3": {"conditions": 5, "sendPlatform": 5, "changed": 5, "trigger": 5}})",
          R"({"weightWorth": {"a": 5}, "worthLevels": 5, "specificDayMinPlayMinutes": {"a": {"b": 5}}})");
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), ElementsAre("first"));
}

TEST_F(AdWorthEventTest, TheSampleContentSendsEachOfItsOwn) {
    // No file is written here, so the events come from the sample files through the added search
    // path.
    engine::FileUtils::getInstance()->addSearchPath(BRISVALE_SAMPLE_FILES);
    events();
    pass(3s);
    EXPECT_THAT(takeSent(), IsEmpty());

    ad::AdWorthStatistic::getInstance()->insertValueToMap(
        {"inter", ad::AdShowType::interstitial, ad::AdType_Interstitial_Admob, "admob"});
    // One interstitial worth 60, which is 0.06 dollars, is enough for the first event. The sending
    // time is reported twice to see that it leaves only once, and the two ticks and the many steps
    // below do the same for the events of the timer.
    ad::AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType("inter", 60);
    events()->sendEventsInTimePoint(AWESendingTime::interShow);
    events()->sendEventsInTimePoint(AWESendingTime::interShow);
    EXPECT_THAT(takeSent(), ElementsAre("good_interstitials_200"));

    TorvexFile::getInstance()->addGameTotalTimeSec(3600);
    pass(6s);
    EXPECT_THAT(takeSent(), ElementsAre("ad_worth_5_cents", "hour_of_play"));
    pass(12h);
    EXPECT_THAT(takeSent(), ElementsAre("second_day"));
}

}  // namespace
