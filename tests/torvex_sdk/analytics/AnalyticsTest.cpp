/*
 * Checks which events an analytics facade hands to the Java side, and with which properties, by
 * comparing them as text. The fixture first fills the fake settings and the event list. A test may
 * then change these before it fetches the facade, because the first fetch already counts the start
 * and sends its events. After that the test calls the facade, moves the clock if needed, and reads
 * the recorded Java calls through sent(), which also empties the record. Properties appear in
 * alphabetical order in the expected texts, not in the order in which they were added.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using orvAnalytics::OrvGoogleAnalytics;
using LevelEnd = OrvGoogleAnalytics::ANA_LEVEL_END_TYPE;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The expected texts spell this number out, as 12 and as 11 for the version before it, so they
// have to change together with it.
constexpr int appVersion = 12;

/// A phone on which the app was started before. The event list activates every typed event and "AdShowFail",
/// and asks for none of the base properties.
class AnalyticsTest : public testing::Test {
protected:
    AnalyticsTest() {
        // With this flag set, a start sends neither the registration nor the update event. Tests
        // about those events clear the settings first.
        settings.values["ana20201231_k1reg"] = true;
        // Four starts are already counted, so the next one is reported as 5.
        settings.values["kAppStartTimesKey"] = 4;
        Json activated{{"AdShowFail", true}};
        for (int type = 0; type < 400; type++)
            activated[OrvGoogleAnalytics::_getEventNameWithEventType(
                static_cast<orvAnalytics::ANA_LOG_EVENT_TYPE>(type))] = true;
        // "none" matches no base property, so the expected texts hold only what the event itself
        // brings.
        listEvents({{"activated", activated}, {"base_properties", {"none"}}});
    }

    // Replaces the whole list, including the one from the constructor. A test that needs its own
    // list writes it before it fetches the facade.
    void listEvents(const Json& list) { assets.write("sdk_event.json", list.dump()); }

    /// Lets the event log record, while there is no network to upload anything.
    void switchEventLogOn(const std::string& lines) {
        // The section stays open at the end of this text, so the given lines become further keys
        // of [OrvGoolgLog].
        assets.write("app.txt",
                     "version = 3\n[OrvGoolgLog]\nisOpen = true\nproject_id = candy\n"
                     "upload_url = https://log.example\ntoken_url = https://token.example\n"
                     "token_letters = xyz\ntoken_key = secret\n" +
                         lines);
        java.answer("isNetworkAvailable", false);
    }

    /// Returns the facade, after its own start has been forgotten.
    OrvGoogleAnalytics* started() {
        // Fetching the facade runs the start, so settings, assets and Java answers that the start
        // depends on must be in place before this call.
        OrvGoogleAnalytics* const analytics = OrvGoogleAnalytics::getInstance();
        sent();
        return analytics;
    }

    /// Returns the events that the Java side has received since the last call, each as "NAME PROPERTIES".
    std::vector<std::string> sent() {
        // The name and the property text are the first two arguments of the Java call. std::get
        // throws if either is not a string, which fails the test instead of comparing something
        // else.
        std::vector<std::string> events;
        for (const FakeJavaSide::Call& call : java.callsOf("SendGoogleAnalyticsEventLog"))
            events.push_back(std::get<std::string>(call.arguments[0]) + " " +
                             std::get<std::string>(call.arguments[1]));
        java.forgetCalls();
        return events;
    }

    // Members are built before the constructor body runs, which is why the body can already write
    // to the settings and assets.
    FakeClock clock;
    MemorySettings settings;
    FakeDevice device;
    TestAssets assets;
    FakeJavaSide java;
};

TEST_F(AnalyticsTest, ANewPlayerIsRegisteredBeforeTheFirstStart) {
    // Removes both the registration flag and the start count, so the count begins at 1.
    settings.values.clear();
    OrvGoogleAnalytics::getInstance();
    // Widening 0.01F to double gives about 0.0099999998 and not 0.01. The expected text is
    // therefore built from the same widened value instead of being written out.
    const double value = 0.01F;
    const std::string worth =
        compactJsonText(Json{{"currency", "USD"}, {"orv_ad_purchase", value}, {"value", value}});
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kRegistUser {"device_memory":4096,"first_ver":12})",
                                    "ANA_AdWorth001_kLoginDays_230601 " + worth,
                                    R"(ANA_kAppStart {"app_start_time":1})"));
    EXPECT_EQ(settings.values["ana20201231_k1reg"], MemorySettings::Value(true)) << "It happens once.";
}

TEST_F(AnalyticsTest, APlayerOfAnOlderVersionIsUpdated) {
    settings.values.clear();
    // A stored first version of 11 without the registration flag marks an update. The event keeps
    // reporting 11, and the worth event of a new player is not sent.
    TorvexPlatform::setIntForKey("StatisticsFirstVersionCode", appVersion - 1);
    OrvGoogleAnalytics::getInstance();
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kUpdateUser {"device_memory":4096,"first_ver":11})",
                                    R"(ANA_kAppStart {"app_start_time":1})"));
}

TEST_F(AnalyticsTest, ALaterStartIsOnlyCounted) {
    OrvGoogleAnalytics::getInstance();
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kAppStart {"app_start_time":5})"));
    EXPECT_EQ(settings.values["kAppStartTimesKey"], MemorySettings::Value(5));
}

TEST_F(AnalyticsTest, TheEventsOfTheStartMayLeadBackToTheFacade) {
    // This answer runs while getInstance() is still sending the start event, so the nested
    // getInstance() must already get the finished object. The price read afterwards shows that
    // both calls reached the same one.
    java.answerBy("SendGoogleAnalyticsEventLog", [](const FakeJavaSide::Arguments&) {
        OrvGoogleAnalytics::getInstance()->setPrice(3);
        return FakeJavaSide::Value();
    });
    EXPECT_EQ(OrvGoogleAnalytics::getInstance()->getPrice(), 3);
}

TEST_F(AnalyticsTest, ADeviceInTheBlacklistSendsNothing) {
    TorvexPlatform::setStringForKey("UserDeviceId", "a tester's phone");
    // The device is listed before the first fetch, so that the start event is held back too.
    OrvGoogleAnalytics::addAnalyticsBlacklist("a tester's phone");
    OrvGoogleAnalytics::getInstance()->onOrvAnalyticsEventNoParam("ANA_kOrvGeneralEvent_LV");
    EXPECT_THAT(sent(), IsEmpty());
    // An event that is held back must not use up a number. contains() is used because operator[]
    // would create the key.
    EXPECT_FALSE(settings.values.contains("ana20201231_logindex"));
}

TEST_F(AnalyticsTest, OnlyEventsThatAreSentAreNumbered) {
    const Json endProperties = Json::array({"end_type"});
    // True lets an event through with its own properties, while an array keeps only the named
    // ones, so the level end loses its level and time. The start and the ad click are missing here
    // and take no number: 70 is followed by 71, 72 and 73. The event without parameters goes out
    // although the list does not name it.
    listEvents({{"activated", {{"ANA_kLevelStart", true}, {"ANA_kLevelEnd", endProperties}}},
                {"base_properties", {"idx"}}});
    settings.values["ana20201231_logindex"] = 70;
    OrvGoogleAnalytics* const analytics = OrvGoogleAnalytics::getInstance();
    analytics->onLevelStart(1);
    analytics->onAdClicked("unit");
    analytics->onLevelEnd(1, LevelEnd::quit, 60, 0, {});
    analytics->onOrvAnalyticsEventNoParam("not in the list");
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kLevelStart {"idx":71,"level_id":1})",
                                    R"(ANA_kLevelEnd {"end_type":4,"idx":72})",
                                    R"(not in the list {"event_type_int":94,"idx":73})"));
    EXPECT_EQ(std::get<int>(settings.values["ana20201231_logindex"]), 73);
}

TEST_F(AnalyticsTest, APauseTellsHowLongTheGameWasPlayed) {
    OrvGoogleAnalytics* const analytics = started();
    clock.advance(std::chrono::seconds(4));
    analytics->onAppPause();
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kAppOnPause {"session_time":4})"));
    // The hour between pause and resume belongs to no session.
    clock.advance(std::chrono::hours(1));
    analytics->onAppResume();
    // A changed wall time must not count as play time. The second session lasts 2999 ms, which is
    // cut to 2 whole seconds and not rounded to 3.
    clock.setWallTime(FakeClock::start + std::chrono::hours(9));
    clock.advance(std::chrono::milliseconds(2999));
    analytics->onAppPause();
    EXPECT_THAT(sent(), ElementsAre("ANA_kAppOnResume {}", R"(ANA_kAppOnPause {"session_time":2})"));
}

TEST_F(AnalyticsTest, OnlyAWonLevelTellsItsMoves) {
    OrvGoogleAnalytics* const analytics = started();
    // The extra properties are merged last, so "seven" replaces the level number 7. The failed
    // level below gets the same 15 moves but does not report them.
    analytics->onLevelEnd(7, LevelEnd::won, 60, 15, {{"level_id", "seven"}, {"score", 900}});
    analytics->onLevelEnd(7, LevelEnd::failed, 60, 15, {});
    EXPECT_THAT(
        sent(),
        ElementsAre(
            R"(ANA_kLevelEnd {"end_type":1,"level_id":"seven","level_time":60,"moves":15,"score":900})",
            R"(ANA_kLevelEnd {"end_type":2,"level_id":7,"level_time":60})"));
}

TEST_F(AnalyticsTest, AShownAdTakesTheFlowLogThatAFailureLeft) {
    settings.values["ana20201231_adlogindex"] = 7;
    ad::AdFlowLogHandle::setFlowLogMode(true);
    ad::AdFlowLogHandle::share(ad::AdShowType::video)
        ->addAdStateInfo("unit", ad::AdType_Video_Admob, ad::AdFlowLogState::loading);
    OrvGoogleAnalytics* const analytics = started();

    // The failure travels as a custom event: its own name becomes a property, keys get the prefix
    // orvctm_ and numbers become text. It reports the flow log without using it up.
    analytics->onAdShowFailed(ad::AdShowType::video, "no_loaded");
    EXPECT_THAT(
        sent(),
        ElementsAre(R"(AdShowFail {"orvctm_ad_show_type":"video","orvctm_event_name":"ANA_kce_AdShowFail",)"
                    R"("orvctm_fail_type":"no_loaded","orvctm_firstver":"12","orvctm_flow_0":"4_300_-1",)"
                    R"("orvctm_other_idx":"__1","orvctm_session_changed":false})"));

    // In double precision 0.29 would be 289 thousandths.
    analytics->onAdShow("unit", 0.29F, ad::AdType_Video_Admob, "admob", "revive", "");
    // The first show has taken the flow log with it, so flow_0 is missing here.
    analytics->onAdShow("unit", 2.5F, ad::AdType_Video_Admob, "admob", "revive", "");
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kAdShow {"ad_id":"unit","ad_platform":"admob","ad_show_days":"0",)"
                                    R"("ad_type":300,"ecpm":290,"fb_encrypted_cpm":"","flow_0":"4_300_-1",)"
                                    R"("timing":"revive"})",
                                    R"(ANA_kAdShow {"ad_id":"unit","ad_platform":"admob","ad_show_days":"0",)"
                                    R"("ad_type":300,"ecpm":2500,"fb_encrypted_cpm":"","timing":"revive"})"));
    // Only the two shows move this index, from 7 to 9. The failure before them leaves it alone.
    EXPECT_EQ(std::get<int>(settings.values["ana20201231_adlogindex"]), 9);
}

TEST_F(AnalyticsTest, OneEventReportsTheAdsOfTheLastMinutes) {
    OrvGoogleAnalytics* const analytics = started();
    ad::event::AdWorthEventDataUtils::getInstance()->addAdShowInfoInMins(ad::AdType_Video_Admob, 1);
    // The first event carries the collected ads and empties the collection, so the second has
    // nothing to add.
    for (int i = 0; i < 2; i++)
        analytics->onOrvAnalyticsEventNoParam("ANA_kOrvGeneralEvent_5Mins_Ad_Shows");
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kOrvGeneralEvent_5Mins_Ad_Shows {"event_type_int":94,)"
                                    R"("video_count":"1","video_type":"300","video_value":"1.000"})",
                                    R"(ANA_kOrvGeneralEvent_5Mins_Ad_Shows {"event_type_int":94})"));
}

TEST_F(AnalyticsTest, ACustomEventMayReplaceTheAddedProperties) {
    OrvGoogleAnalytics* const analytics = started();
    using Properties = OrvGoogleAnalytics::StringProperties;
    // This variant respects the event list and sends nothing for an unlisted name. The one without
    // the underscore sends it anyway, which leaves a single event.
    analytics->_onOrvANACustomEvent("not in the list", Properties());
    analytics->onOrvANACustomEvent("not in the list", Properties{{"event_name", "mine"}, {"firstver", "1"}});
    EXPECT_THAT(sent(), ElementsAre(R"(not in the list {"orvctm_event_name":"mine","orvctm_firstver":"1"})"));
}

TEST_F(AnalyticsTest, CustomEventsGoOnlyToTheEventLogWhileItIsOn) {
    switchEventLogOn("");
    OrvGoogleAnalytics* const analytics = started();
    // The list activates this event, yet the Java side must not see it, as the event log takes it
    // over. The typed level start still goes to Java.
    analytics->_onOrvANACustomEvent("AdShowFail", OrvGoogleAnalytics::StringProperties());
    analytics->onLevelStart(1);
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kLevelStart {"level_id":1})"));
}

TEST_F(AnalyticsTest, CustomEventsThatTheEventLogFiltersGoNowhere) {
    switchEventLogOn("FilterOrNot = true");
    // A filtered event must not fall back to the Java side.
    started()->_onOrvANACustomEvent("AdShowFail", OrvGoogleAnalytics::StringProperties());
    EXPECT_THAT(sent(), IsEmpty());
}

TEST_F(AnalyticsTest, SomeFactsAreSentOnlyWhenTheyChange) {
    // A value saved by an earlier run makes even the first empty IDFA a change.
    settings.values["orvAnalytics_saveUserIdfa"] = std::string("of an earlier run");
    OrvGoogleAnalytics* const analytics = started();
    // Each value is given twice, except the last. An empty country is sent both times, an empty IP
    // address not at all, and an empty IDFA once. "A" and "B" are sent once by each of the three.
    for (const char* const value : {"", "", "A", "A", "B"}) {
        analytics->onAdWorthCountryGot(value);
        analytics->onGotIPAndServerTime(value, 0);
        analytics->onGotUserIDFA(value);
    }
    EXPECT_THAT(sent(),
                ElementsAre(R"(ANA_kUpdateCountry {"country":""})", R"(ANA_kGotUserIDFA {"user_idfa":""})",
                            R"(ANA_kUpdateCountry {"country":""})", R"(ANA_kUpdateCountry {"country":"A"})",
                            R"(ANA_kGotIP {"ip":"A"})", R"(ANA_kGotUserIDFA {"user_idfa":"A"})",
                            R"(ANA_kUpdateCountry {"country":"B"})", R"(ANA_kGotIP {"ip":"B"})",
                            R"(ANA_kGotUserIDFA {"user_idfa":"B"})"));
    EXPECT_EQ(settings.values["orvAnalytics_saveUserIdfa"], MemorySettings::Value("B"));
}

TEST_F(AnalyticsTest, ASubChannelFitsIntoAProperty) {
    OrvGoogleAnalytics* const analytics = started();
    // 98 characters are the most that fit. The text of 99 loses its last one, so both calls
    // produce the same event.
    for (const size_t length : {98, 99})
        analytics->onAdSourceGot("", "", std::string(length, 'x'), "", "", 1.5F, "", "");
    const std::string event =
        R"(ANA_kAdSourceGot {"api":"","campaign_Id":"","channel":"","country":"",)"
        R"("fb_deeplink":"","price":1500,"sub_channel_creative":"","sub_channel_from":")" +
        std::string(98, 'x') + "\"}";
    EXPECT_THAT(sent(), ElementsAre(event, event));
}

TEST_F(AnalyticsTest, TextsThatOthersHaveMadeTooLongAreCut) {
    OrvGoogleAnalytics* const analytics = started();
    // A million characters are cut to the first 10,000, and the event is still sent.
    analytics->onAdClicked(std::string(1'000'000, 'x'));
    EXPECT_THAT(sent(), ElementsAre(R"(ANA_kAdClick {"ad_id":")" + std::string(10'000, 'x') + "\"}"));
}

TEST_F(AnalyticsTest, ItemsTravelAsText) {
    OrvGoogleAnalytics* const analytics = started();
    analytics->consume(1, 2, 3, {});
    // The items become a JSON object inside a string, hence the escaped quotes and the numeric
    // keys as text. An empty map, as in the call before, leaves the property out.
    analytics->consume(1, 2, 3, {{5, 10}, {6, 1}});
    EXPECT_THAT(sent(),
                ElementsAre(R"(ANA_Consume {"count":2,"level_id":3,"sku":1})",
                            R"(ANA_Consume {"count":2,"items":"{\"5\":10,\"6\":1}","level_id":3,"sku":1})"));
}

}  // namespace
