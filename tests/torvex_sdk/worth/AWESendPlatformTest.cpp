/*
 * Checks what one configured ad event passes on to the analytics and advertising platforms. A test
 * gives send() a JSON configuration; send() builds the event from it, fires it once and returns
 * the recorded calls to the Java side as text, while conversions for Google Ads are read from a
 * local HTTP server instead. Worth, time stamps and custom ints stay in the fixture's settings and
 * the singletons between sends, so a test can send repeatedly and see what the previous send left
 * behind.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

#include <gmock/gmock.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad::event;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A player whose worth key 1 has half a dollar that was not sent yet.
class AWESendPlatformTest : public testing::Test {
protected:
    // The members are built before this body runs, so the assets and settings can be filled here.
    // Worth is stored in thousandths of a dollar: 500 is the half dollar that the tests expect as
    // 0.5.
    AWESendPlatformTest() {
        configure("");
        assets.write("ad_worth_event.json", "{}");
        assets.write("adjust_name_token_map.json", R"({"level": "token1"})");
        settings.values["adwdu_213_oldTotal2"] = 500.0f;
    }

    // Replaces the whole app.txt. The extra text follows the [gs2s] entries, so it has to open a
    // section of its own unless it is meant to belong to that one.
    void configure(const std::string& section) {
        assets.write("app.txt", "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n" + section);
    }

    static AdWorthEventDataUtils* data() { return AdWorthEventDataUtils::getInstance(); }

    /// Sends an event once, and returns what the Java side was asked for, each as "METHOD ARGUMENTS".
    std::vector<std::string> send(const std::string& config) {
        orvAnalytics::OrvGoogleAnalytics::getInstance();
        AdWorthEventUtils::getInstance();
        gtuser2::GTUser::getInstance()->setup(1);
        Json json;
        // A fatal ASSERT_TRUE would not compile here, because it returns nothing from a function
        // that has a result. Bad JSON therefore fails the test, but the send goes on.
        EXPECT_TRUE(parseJsonText(config, &json)) << config;
        const AWESendPlatform platform(json, &keys);
        // Runs with each send, yet does not bring back worth that an earlier send took away: a
        // second send after minusInterval still starts from the reduced amount.
        data()->initAllWorthKey({0, 1});
        // Calls made during the setup above must not show up in the result.
        java.forgetCalls();
        platform.sendMsgToPlatform();
        engine.step(1, 3);  // The queue for Facebook sends one event every three seconds.

        std::vector<std::string> calls;
        // The result is grouped by this list and not by time, so ElementsAre has to name the calls
        // in this order. A call of a method that is not listed here goes unnoticed.
        for (const char* method :
             {"SendGoogleAnalyticsEventLog", "EventUserAdWorthEventAllIn1", "logFacebookCustomEvent",
              "sendTiktokEvent", "sendAdjustAWEEvent", "sendOnAdShowEvent"}) {
            for (const FakeJavaSide::Call& call : java.callsOf(method)) {
                std::string text = method;
                for (const FakeJavaSide::Value& argument : call.arguments)
                    text += " " + std::visit([](const auto& value) { return describe(value); }, argument);
                calls.push_back(text);
            }
        }
        return calls;
    }

    // Strings are returned as they are, since PrintToString would put quotation marks around them.
    // Numbers are printed in their short form, such as 0.5 or 50.
    template <typename T>
    static std::string describe(const T& value) {
        if constexpr (std::is_same_v<T, std::string>)
            return value;
        else
            return testing::PrintToString(value);
    }

    EventKeys keys;  ///< of all events that were sent
    HttpServer google;
    HttpServer time;
    MemorySettings settings;
    FakeJavaSide java;
    FakeDevice device;
    TestAssets assets;
    SteppedEngine engine;
};

TEST_F(AWESendPlatformTest, EachSendTypeReportsAnotherWorth) {
    settings.values["adwdu_daily_worth"] = std::string("1750");
    const struct {
        std::string settings;
        std::string reported;
    } cases[] = {
        {R"("send": "normal")", "0.5"},
        {R"("send": "x100")", "50"},
        {R"("send": "multiple", "value": 3)", "1.5"},
        {R"("send": "interval")", "0.05"},
        {R"("send": "fixed", "value": 7.9)", "7"},
        {R"("send": "sumPortion")", "0.25"},
        {R"("send": "noSend", "value": 3)", "0"},
        {R"("send": "nonsense", "value": 3)", "0"},
        {R"("value": 3)", "0"},
    };
    // The update "none" leaves the half dollar in place, so each case starts from 0.5: x100 gives
    // 50, and multiple by 3 gives 1.5. The type interval reports the 0.05 of worthUpdate, not the
    // value of the platform. A fixed 7.9 arrives as 7 here, while Facebook gets a fixed 1.5
    // unchanged in a later test. An unknown or absent type reports 0 even if there is a value.
    for (const auto& test : cases) {
        EXPECT_THAT(send(R"({"worthUpdate": {"key": 1, "update": "none", "value": 0.05},
                             "tiktok": {"name": "level", )" +
                         test.settings + "}}"),
                    ElementsAre("sendTiktokEvent level " + test.reported))
            << test.settings;
    }
    // Key 0 is stored without a number at the end of its name, and key 1 with a 2. The 250
    // thousandths are reported as 0.25.
    settings.values["adwdu_213_oldTotal"] = 250.0f;
    EXPECT_THAT(send(R"({"worthUpdate": {"key": 0, "update": "none"},
                         "tiktok": {"name": "level", "send": "normal"}})"),
                ElementsAre("sendTiktokEvent level 0.25"));
    // Without worthUpdate there is no key to take the worth from, so 0 is reported. An unknown
    // update has the same effect, although key 1 still holds 0.5.
    EXPECT_THAT(send(R"({"tiktok": {"name": "level", "send": "normal"}})"),
                ElementsAre("sendTiktokEvent level 0"));
    EXPECT_THAT(send(R"({"worthUpdate": {"key": 1, "update": "nonsense"},
                         "tiktok": {"name": "level", "send": "normal"}})"),
                ElementsAre("sendTiktokEvent level 0"));
}

TEST_F(AWESendPlatformTest, EachSendReachesAllItsPlatforms) {
    gtuser2::GTUser::getInstance()->setup(1);
    // send() sets up user 1 again, which keeps this 3. The event then adds its 4, which makes the
    // 7 expected below.
    gtuser2::GTUser::getInstance()->setCustomInt(21, 3);
    const std::vector<std::string> calls = send(R"({
        "worthUpdate": {"key": 1, "update": "zero"},
        "firebase": {"name": "worth", "send": "normal"},
        "facebook": {"idx": 0, "send": "multiple", "value": 0.5},
        "tiktok": {"name": "level", "send": "normal"},
        "adJust": {"name": "level", "send": "x100"},
        "googleARO": {"send": "fixed", "value": 0.25},
        "customInt": {"pos": 21, "value": 4}})");
    // All amounts come from the 0.5 that was there before the update set it to zero: Facebook gets
    // 0.5 * 0.5 = 0.25 and Adjust 0.5 * 100 = 50. The fixed 0.25 of googleARO is passed on in
    // thousandths, as 250. Adjust gets token1, which the asset file assigns to the name "level".
    EXPECT_THAT(calls,
                ElementsAre(testing::AllOf(HasSubstr("Log worth {"), HasSubstr(R"("value":0.5)")),
                            "EventUserAdWorthEventAllIn1 0 0.25", "sendTiktokEvent level 0.5",
                            "sendAdjustAWEEvent token1 50", "sendOnAdShowEvent admob banner level_end 250"));
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(21), 7);
    EXPECT_EQ(data()->getUnsendWorthUSD(1), 0);
}

TEST_F(AWESendPlatformTest, FirebaseGetsAValueOnlyIfThereIsOne) {
    // A fixed amount needs no worth key, even if its value is left out. The type normal needs one,
    // and a key without a send type is not enough. The last case shows that worthUpdate may lack
    // its update word and still supply the worth.
    const struct {
        std::string config;
        bool hasValue;
    } cases[] = {
        {R"({"firebase": {"name": "x"}})", false},
        {R"({"firebase": {"name": "x", "send": "normal"}})", false},
        {R"({"firebase": {"name": "x", "send": "fixed"}})", true},
        {R"({"firebase": {"name": "x"}, "worthUpdate": {"key": 1, "update": "none"}})", false},
        {R"({"firebase": {"name": "x", "send": "normal"}, "worthUpdate": {"key": 1}})", true},
    };
    for (const auto& test : cases) {
        const std::vector<std::string> calls = send(test.config);
        ASSERT_EQ(calls.size(), 1) << test.config;
        // The currency stands for the value here: it is in the logged parameters only if an amount
        // is reported.
        EXPECT_EQ(calls[0].find("currency") != std::string::npos, test.hasValue) << test.config;
    }
}

TEST_F(AWESendPlatformTest, WhatIsMissingIsNotSent) {
    // Each part lacks something it needs or, like timeUpdate, is not an object. Such parts are
    // skipped without a call, and custom int 21 stays at 0 because no value was given to add.
    EXPECT_THAT(send(R"({"firebase": {}, "facebook": {}, "googleARO": {}, "customInt": {"pos": 21},
                         "adJust": {"name": "without a token"}, "worthUpdate": {}, "timeUpdate": 7})"),
                IsEmpty());
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(21), 0);
    EXPECT_THAT(send("[]"), IsEmpty());
}

TEST_F(AWESendPlatformTest, MisspeltWordsAreLoggedWhenTheConfigurationIsRead) {
    // Has to exist before the platform is built, since the messages come from the constructor.
    // Nothing is sent in this test.
    const LogCapture log;
    const Json config = {{"googles2s", "VIEW_ITEMS"},
                         {"tiktok", {{"name", "level"}, {"send", "nomal"}}},
                         {"adJust", {{"name", "level"}}},
                         {"worthUpdate", {{"key", 1}, {"update", "null"}}},
                         {"timeUpdate", {{"key", 2}, {"update", "addIntervall"}}}};
    const AWESendPlatform platform(config, &keys);
    for (const char* word : {"VIEW_ITEMS", "nomal", "null", "addIntervall"})
        EXPECT_THAT(log.text(), HasSubstr(word));
}

// The same worth would be reported again and again.
TEST_F(AWESendPlatformTest, AnEventWithoutTheAmountThatItTakesAwayIsNotSent) {
    const LogCapture log;
    // The texts leave their inner object open, and the "}}" added below closes both. They cover an
    // amount that is missing, one that is a string instead of a number, and a missing key; the
    // last does the same for the time.
    for (const std::string update : {R"("worthUpdate": {"key": 1, "update": "minusInterval")",
                                     R"("worthUpdate": {"key": 1, "update": "minusInterval", "value": "1")",
                                     R"("worthUpdate": {"update": "minusInterval", "value": 1)",
                                     R"("timeUpdate": {"key": 1, "update": "addInterval")"}) {
        Json config;
        ASSERT_TRUE(parseJsonText("{" + update + "}}", &config)) << update;
        EXPECT_FALSE(AWESendPlatform(config, &keys).isUsable()) << update;
    }
    EXPECT_THAT(log.text(), HasSubstr(R"(worthUpdate: "value" is missing)"));
    // A misspelt update does not make the event unusable. It reports a worth of 0, as the first
    // test shows, so it cannot repeat the same amount.
    for (const char* const update : {"zero", "zerro"})
        EXPECT_TRUE(
            AWESendPlatform(Json{{"worthUpdate", {{"key", 1}, {"update", update}}}}, &keys).isUsable());
}

// Older versions of the app have always sent these.
TEST_F(AWESendPlatformTest, AnEmptyUpdateIsNone) {
    // An empty object and an empty array are treated alike: neither needs a key, and neither is
    // noted as a mistake in the shared keys.
    for (const Json& none : {Json::object(), Json::array()}) {
        const AWESendPlatform platform(Json{{"worthUpdate", none}, {"timeUpdate", none}}, &keys);
        EXPECT_TRUE(platform.isUsable()) << none;
        EXPECT_FALSE(keys.hasMistake) << none;
    }
}

TEST_F(AWESendPlatformTest, FacebookGetsEventsWithNames) {
    // An event with a name goes through a method of its own instead of the one that takes an
    // index. No average is stored, so the placeholder becomes 01, and 0.5 * 100 gives 50.
    EXPECT_THAT(send(R"({"worthUpdate": {"key": 1, "update": "none"},
                         "facebookCustom": {"name": "level_${LvAvgEcpm}", "send": "x100"}})"),
                ElementsAre("logFacebookCustomEvent level_01 50 {}"));
}

TEST_F(AWESendPlatformTest, APurchaseForFacebookIsRecorded) {
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "test", {.fromType = adsource::FROM_ADJUST, .channel = "Google Ads", .subChannelFrom = "US_MIG_3"});
    const std::string config = R"({"facebook": {"idx": 8, "send": "fixed", "value": 1.5}})";
    EXPECT_THAT(send(config), ElementsAre("EventUserAdWorthEventAllIn1 8 1.5"));
    // The second purchase shows that the records add up: 1.5 + 1.5 = 3 dollars, kept as 3.0 in the
    // settings and as 3000 thousandths in custom int 25, while custom int 23 counts 2 purchases.
    send(config);
    EXPECT_EQ(settings.values["facebook_purchase_debug"], MemorySettings::Value(3.0f));
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(25), 3000);
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(23), 2);
}

TEST_F(AWESendPlatformTest, TheNextSendReportsOnlyWhatWasEarnedSince) {
    const std::string config = R"({"worthUpdate": {"key": 1, "update": "minusInterval", "value": 0.125},
                                   "timeUpdate": {"key": 2, "update": "addInterval", "value": 30},
                                   "tiktok": {"name": "x", "send": "normal"}})";
    EXPECT_THAT(send(config), ElementsAre("sendTiktokEvent x 0.5"));
    // The first send reported the full 0.5 and only then took away 0.125, which leaves 0.375.
    EXPECT_THAT(send(config), ElementsAre("sendTiktokEvent x 0.375"));
    // The interval is given in minutes and the stamp is in seconds: two sends of 30 minutes make 2
    // * 30 * 60 = 3600.
    EXPECT_EQ(data()->getLastTimeStampSec(2), 3600);
    // Sets the stamp to the time played so far, instead of moving it on by an interval.
    send(R"({"timeUpdate": {"key": 2, "update": "totalPlayTime"}})");
    EXPECT_EQ(data()->getLastTimeStampSec(2), data()->getGamePlaySeconds());
    // The constructor of each event enters its worth and time keys in the shared collection.
    EXPECT_THAT(keys.worth, testing::Contains(1));
    EXPECT_THAT(keys.time, testing::Contains(2));
}

TEST_F(AWESendPlatformTest, NamesMayHavePlaceholders) {
    settings.values["adwedu_sended_worth_level_1"] = 1.5f;
    // An average is turned into the label of its level, so 0.3 becomes 03 and 25 becomes 200. In
    // worth levels the decimal point becomes an underscore: 1.5 gives Value1_5. An unknown
    // placeholder takes the text of the known one before it, or disappears if it is alone. Empty
    // or unclosed braces stay as they are.
    const struct {
        std::string name;
        float average;
        std::string sent;
    } cases[] = {
        {"Lv_${LvAvgEcpm}", 0, "Lv_01"},
        {"Lv_${LvAvgEcpm}", 0.3f, "Lv_03"},
        {"Lv_${LvAvgEcpm}", 1, "Lv_09"},
        {"Lv_${LvAvgEcpm}", 25, "Lv_200"},
        {"${day2WorthLevel}", 0, "Day2_Value1_5"},
        {"x${day4WorthLevel}y${other}z", 0, "xDay4_Value1_5yDay4_Value1_5z"},
        {"x${other}y", 0, "xy"},
        {"${}$}${x", 0, "${}$}${x"},
    };
    for (const auto& test : cases) {
        settings.values["adwedu_pre_20_inter_avg_ecpm"] = test.average;
        EXPECT_THAT(send(R"({"worthUpdate": {"key": 1, "update": "none"}, "tiktok": {"name": ")" + test.name +
                         "\"}}"),
                    ElementsAre("sendTiktokEvent " + test.sent + " 0"));
    }
    // A whole number gets no fraction, so 3.0 gives Value3 and not Value3_0.
    settings.values["adwedu_sended_worth_level_1"] = 3.0f;
    EXPECT_THAT(send(R"({"worthUpdate": {"key": 1}, "tiktok": {"name": "${day4WorthLevel}"}})"),
                ElementsAre("sendTiktokEvent Day4_Value3 0"));
    // Without a worthUpdate there is no level to insert, so the placeholder is replaced by
    // nothing.
    EXPECT_THAT(send(R"({"tiktok": {"name": "x${day4WorthLevel}"}})"), ElementsAre("sendTiktokEvent x 0"));
}

TEST_F(AWESendPlatformTest, GoogleAdsGetsThreeKindsOfConversions) {
    // The addresses of the local servers are known only at run time, so app.txt is written again
    // with them.
    configure("[server]\ngoogle_ads = " + google.url() + "\ntime_service = " + time.url() + "\n");
    time.answer({.body = R"({"client_ip": "1.2.3.4", "unixtime": 1700000000})"});
    engine::SettingsStore::getInstance()->setStringForKey("adsource_idfa_real", "a-1");
    // None of these three may lead to a request: an unknown type, an empty name and an amount of
    // 0. The four requests awaited below are three from the second send and one from the third.
    send(R"({"googles2s": "nonsense", "googleCustom": "", "googlePurchase": 0})");
    send(R"({"googles2s": "VIEW_SEARCH_RESULTS", "googleCustom": "level_10", "googlePurchase": 0.5})");
    send(R"({"googles2s": "FIRST_OPEN_TYPE"})");
    ASSERT_TRUE(engine.stepUntil([this] { return google.requests().size() == 4; }));
    std::vector<std::string> events;
    for (const HttpServer::Request& request : google.requests()) {
        EXPECT_THAT(request.query, HasSubstr("dev_token=t&link_id=l&"));
        // Cuts out the part from the event type up to the device id, which also holds the name of
        // a custom event.
        const size_t name = request.query.find("app_event");
        events.push_back(request.query.substr(name, request.query.find("&rdid") - name));
    }
    // The requests may arrive in another order than they were sent, so the order is not compared.
    EXPECT_THAT(events, testing::UnorderedElementsAre("app_event_type=first_open",
                                                      "app_event_type=view_search_results",
                                                      "app_event_type=custom&app_event_name=level_10",
                                                      "app_event_type=in_app_purchase"));
}

}  // namespace
