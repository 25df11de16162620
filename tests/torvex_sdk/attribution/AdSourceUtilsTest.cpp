#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"

#include <limits>

#include <gmock/gmock.h>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceNetStates.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"
#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

using namespace adsource;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// An install of version 12, whose device has its advertising ids. One server stands for all of the maker's.
class AdSourceUtilsTest : public testing::Test {
protected:
    AdSourceUtilsTest() {
        configure("");
        settings.values["adsource_idfa"] = std::string("id 1");
        settings.values["adsource_idfa_real"] = std::string("id-2");
        TorvexPlatform::setStringForKey("RandomUUID", "user");
        RetainedRecord::putServerLoginDate(20'261);
        server.answer({.body = R"({"status": 1})"});
    }

    /// Must be called before anything reads the configuration.
    void configure(const std::string& more) {
        assets.write("app.txt", "version = 3\n" + more + "\n[server]\ntracking = " + server.url() +
                                    "\nretention = " + server.url());
    }

    static AdSourceUtils* utils() { return AdSourceUtils::getInstance(); }

    static bool isFree(ADSOURCE_NET_TYPE request) {
        return AdSourceNetStates::getInstance()->isNetNeedSend(request);
    }
    /// Waits until a request may be sent again. That takes a pause if it has failed.
    [[nodiscard]] bool waitUntilFree(ADSOURCE_NET_TYPE request) {
        return engine.stepUntil([&] {
            engine.clock().advance(1s);
            return isFree(request);
        });
    }

    /// Returns what the Java side's attribution class was asked since the last call.
    std::vector<std::string> asked() {
        std::vector<std::string> methods;
        for (const auto& call : java.calls())
            if (call.classPath == "com/facebook/appevents/b/AdSourceUtils")
                methods.push_back(call.method);
        java.forgetCalls();
        return methods;
    }

    /// Returns the data of all requests of an action, decoded.
    std::vector<std::string> sent(int action) const {
        const std::string start = "act=" + std::to_string(action) + "&data=[";
        const std::string end = "]&test=1";
        std::vector<std::string> found;
        for (const HttpServer::Request& request : server.requests())
            if (request.query.starts_with(start) && request.query.ends_with(end))
                found.push_back(UrlEncodeHelper::url_decode(
                    request.query.substr(start.size(), request.query.size() - start.size() - end.size())));
        return found;
    }

    HttpServer server;
    FakeDevice device;
    TestAssets assets;
    MemorySettings settings;
    FakeJavaSide java;
    LogCapture log;
    SteppedEngine engine;
    AdSourceData* const data = AdSourceData::getInstance();
};

TEST_F(AdSourceUtilsTest, EverySourceIsAskedUntilItHasAnswered) {
    utils()->requestAllSource();
    EXPECT_THAT(asked(), ElementsAre("callFacebookApi_engine", "callGoogleReferrerApi",
                                     "requestGoogleReferrerBroadcast", "callFacebookContentProvider"));
    utils()->requestAllSource();
    EXPECT_THAT(asked(), ElementsAre("requestGoogleReferrerBroadcast", "callFacebookContentProvider"));

    for (const char* const nothing : {"", "null"}) {
        utils()->platformCallback_onFacebookApiGot(nothing);
        EXPECT_EQ(data->getSource(FROM_FACEBOOK_API), AdSource());
    }
    utils()->platformCallback_onGoogleReferrerApiGot("");
    EXPECT_TRUE(data->isSourceRequestFinished(FROM_FACEBOOK_API)) << "The next run does not ask again.";
    EXPECT_TRUE(data->isSourceRequestFinished(FROM_GOOGLE_REFERRER));
    asked();
    utils()->requestAllSource();
    EXPECT_THAT(asked(), ElementsAre("callFacebookContentProvider"));
    utils()->platformCallback_onFacebookContentProvider("campaign", "from");
    asked();
    utils()->requestAllSource();
    EXPECT_THAT(asked(), IsEmpty());
}

TEST_F(AdSourceUtilsTest, TheMostReliableSourceWins) {
    EXPECT_EQ(utils()->getCurrentChannel(), "");
    EXPECT_EQ(utils()->getChannelPlatform(), 13);

    const std::string facebookLink = "orvgame://fb.com?pid=p&country=US&price=2";
    struct {
        std::function<void()> answer;
        const char* channel;
        const char* subChannelFrom;
        bool wins;
    } const cases[] = {
        {[] { utils()->platformCallback_onGoogleReferrerApiGot("x"); }, "", "", true},
        {[] {
             utils()->platformCallback_onGoogleReferrerBroadcastGot("utm_source=google&utm_medium=organic");
         },
         "google", "", true},
        {[] { utils()->platformCallback_onGoogleReferrerBroadcastGot("utm_source=push"); }, "google", "",
         false},
        {[] { utils()->platformCallback_adJustCallBack("Organic", "from", "creative", 1); }, "Organic",
         "from", true},
        {[&] { utils()->platformCallback_onGoogleReferrerBroadcastGot(facebookLink); }, "facebook", "p",
         true},
        {[&] { utils()->platformCallback_onFacebookApiGot(facebookLink + "x"); }, "facebook", "p", false},
        {[] { utils()->platformCallback_onFacebookContentProvider("c", "f"); }, "facebook", "f", true},
    };
    for (const auto& test : cases) {
        data->setLogSynched(true);
        test.answer();
        EXPECT_EQ(utils()->getCurrentChannel(), test.channel);
        EXPECT_EQ(utils()->getCurrentSubChannelFrom(), test.subChannelFrom);
        EXPECT_EQ(asked().size(), test.wins ? 1 : 0) << "Only a winner is told to the Java side.";
        EXPECT_FALSE(data->isLogSynched());
    }
    EXPECT_EQ(data->getSource(FROM_FACEBOOK_API).price, 2);
    EXPECT_EQ(data->getMaxPrioritySource().campaignId, "c");
}

TEST_F(AdSourceUtilsTest, AnAnswerWithoutChannelReplacesNoOther) {
    utils()->platformCallback_onGoogleReferrerApiGot("utm_source=unityads");
    utils()->platformCallback_adJustCallBack("", "", "", 0);
    EXPECT_EQ(utils()->getCurrentChannel(), "unityads");
}

TEST_F(AdSourceUtilsTest, AnyChannelReplacesAnAnswerWithoutOne) {
    utils()->platformCallback_adJustCallBack("", "", "", 0);
    EXPECT_FALSE(utils()->isChannelKnown());
    server.answer({.body = R"({"status": 1, "data": ["unityads", "", "", "", "", ""]})"});
    utils()->callS2SApi();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isSourceRequestFinished(FROM_S2S_API); }));
    EXPECT_EQ(utils()->getCurrentChannel(), "unityads");
    EXPECT_TRUE(utils()->isChannelKnown());
}

TEST_F(AdSourceUtilsTest, TheResultOfAnEarlierRunStays) {
    data->saveAdSource({.fromType = FROM_S2S_API, .channel = "unityads"});
    data->saveMaxPrioritySource({.fromType = FROM_ADJUST, .channel = "Organic", .country = "DE"});
    EXPECT_EQ(utils()->getCurrentCountry(), "DE");
    utils()->platformCallback_adJustCallBack("push", "", "", 0);
    EXPECT_EQ(utils()->getCurrentChannel(), "Organic");
}

TEST_F(AdSourceUtilsTest, AWinnersCountryIsThatOfTheAdsValues) {
    utils()->platformCallback_onFacebookApiGot("orvgame://fb.com?country=DE");
    EXPECT_EQ(ad::AdWorthUtils::getInstance()->getCountry(), "DE");
}

TEST_F(AdSourceUtilsTest, AnalyticsLearnWhatIsKnown) {
    assets.write("sdk_event.json", R"({"activated": {"ANA_kAdSourceGot": 1, "ANA_kGotUserIDFA": 1}})");
    utils()->platformCallback_adJustCallBack("push", "", "", 0);
    utils()->callS2SApi();
    std::vector<std::string> events;
    for (const auto& call : java.callsOf("SendGoogleAnalyticsEventLog"))
        events.push_back(std::get<std::string>(call.arguments[0]));
    EXPECT_THAT(events, testing::IsSupersetOf({"ANA_kAdSourceGot", "ANA_kGotUserIDFA"}));
}

TEST_F(AdSourceUtilsTest, TheReportOnReturningPlayersIsSentAgainWithTheNewSource) {
    RetainedRecord::setSendDay(std::numeric_limits<int>::max());
    utils()->platformCallback_adJustCallBack("push", "", "", 0);
    ASSERT_TRUE(engine.stepUntil([&] { return !server.requests().empty(); }));
    EXPECT_THAT(UrlEncodeHelper::url_decode(server.requests()[0].body),
                testing::AllOf(testing::StartsWith("act=304&"), HasSubstr("\"push\"")));
}

TEST_F(AdSourceUtilsTest, InstallsOfOlderVersionsAreNotAttributed) {
    configure(
        "adSourceStartAppVersion = 13\n[gs2s]\nisRequestGoogleS2S = true\ngoogleS2SToken = T\n"
        "googleS2SLinkId = L");
    utils()->requestAllSource();
    utils()->callGoogleS2SAPI();  // Consent leads to this call, too.
    EXPECT_TRUE(isFree(NET_GOOGLE_S2S));
    utils()->platformCallback_onFacebookContentProvider("c", "f");
    EXPECT_THAT(asked(), IsEmpty());
    EXPECT_EQ(utils()->getCurrentChannel(), "");
    EXPECT_EQ(data->getSource(FROM_FACEBOOK_CONTENT_PROVIDER), AdSource());
}

TEST_F(AdSourceUtilsTest, AReferrerMayHaveAnyLengthAndAnyBytes) {
    const std::string referrer =
        std::string("orvgame://fb.com?creative_name=\xff\0\"&pid=", 39) + std::string(1'000'000, '\x01');
    utils()->platformCallback_onGoogleReferrerApiGot(referrer);
    EXPECT_EQ(utils()->getCurrentSubChannelCreative(), std::string("\xff\0\"", 3));
    EXPECT_EQ(data->getMaxPrioritySource().subChannelCreative, std::string("\uFFFD\0\"", 5));
    EXPECT_EQ(data->getMaxPrioritySource().subChannelFrom, std::string(1000, '\x01'));
    data->saveAdSource({.fromType = FROM_FACEBOOK_API, .country = std::string(1000, '\x01')});
    utils()->sendLogs();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isLogSynched(); }));
    ASSERT_EQ(sent(307).size(), 1);
    EXPECT_THAT(sent(307)[0], HasSubstr(R"(\u0001\u0001)"));
    EXPECT_LT(server.requests().back().query.size(), 8000) << "Many servers refuse longer addresses.";
}

TEST_F(AdSourceUtilsTest, ASwitchMarksThePlayersOfFacebookUntilTheEndOf2024) {
    configure("[is_test_open]\nlog_facebook_event_to_firebase = true");
    const auto isMarkedAt = [&](std::chrono::seconds time) {
        engine.clock().setWallTime(time);
        utils()->platformCallback_onFacebookApiGot("x");
        return settings.values.contains("Torvex_awec_is_facebook_user");
    };
    EXPECT_FALSE(isMarkedAt(std::chrono::seconds(1'735'660'800)));
    EXPECT_TRUE(isMarkedAt(std::chrono::seconds(1'735'660'799)));
}

// ---- The maker's attribution service

TEST_F(AdSourceUtilsTest, TheServiceIsAskedUntilItHasAnswered) {
    server.answer({.body = R"({"status": 0})"});
    const auto askAgain = [&](size_t count) {
        return engine.stepUntil([&] {
            engine.clock().advance(1s);
            utils()->callS2SApi();
            return sent(114).size() == count;
        });
    };
    ASSERT_TRUE(askAgain(2));
    const HttpServer::Request request = server.requests()[0];
    EXPECT_EQ(request.method, "GET");
    EXPECT_EQ(request.path, "/adtrack/www/wwwroot/gateway.php");
    EXPECT_EQ(request.query,
              "act=114&data=[%7B%22ia%22%3A+%22id+1%22%2C+%22pn%22%3A+%22com.brisvale.test%22%2C+"
              "%22ud%22%3A+%22user%22%7D]&test=1");

    server.answer({.body = R"({"status": 1, "data": ["", "", "7", "gamer", "game", "1700000000"]})"});
    ASSERT_TRUE(engine.stepUntil([&] {
        engine.clock().advance(1s);
        utils()->callS2SApi();
        return data->isSourceRequestFinished(FROM_S2S_API);
    }));
    EXPECT_EQ(settings.values["UnityEventsSaveKey_InstallTime"], MemorySettings::Value(1'700'000'000));
    EXPECT_EQ(data->getMaxPrioritySource(), AdSource()) << "No ad has brought this player.";
    const std::string log = data->getSourceLogString();
    utils()->callS2SApi();
    EXPECT_EQ(data->getSourceLogString(), log);
}

// The game asks every few seconds.
TEST_F(AdSourceUtilsTest, AServiceThatFailsIsLeftAloneForAWhile) {
    server.answer({.body = R"({"status": 0, "error": "full"})"});
    utils()->callS2SApi();
    ASSERT_TRUE(engine.stepUntil(
        [&] { return log.text().find(R"(act=114: {"status": 0, "error": "full"})") != std::string::npos; }));
    EXPECT_FALSE(isFree(NET_S2S_API));
    engine.clock().advance(5s);
    EXPECT_TRUE(isFree(NET_S2S_API));
}

TEST_F(AdSourceUtilsTest, AServiceThatCannotBeUnderstoodIsNotAskedAgain) {
    server.answer({.body = R"({"status": 1, "data": ["ch", "", "", "", "gamer", "", ""]})"});
    utils()->callS2SApi();
    ASSERT_TRUE(engine.stepUntil([&] { return log.text().find("6 or 9 short texts") != std::string::npos; }));
    utils()->sendLogs();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isLogSynched(); }));
    EXPECT_FALSE(isFree(NET_S2S_API));
    EXPECT_EQ(data->getMaxPrioritySource(), AdSource());
    EXPECT_THAT(log.text(), Not(HasSubstr("gamer")));
}

TEST_F(AdSourceUtilsTest, TheServiceLearnsOnceThatABetterSourceHasWon) {
    server.answer({.body = R"({"status": 1, "data": ["ch", "", "", "", "", "", "", "", ""]})"});
    utils()->callS2SApi();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isSourceRequestFinished(FROM_S2S_API); }));
    EXPECT_EQ(utils()->getCurrentChannel(), "ch");
    EXPECT_THAT(data->getSourceLogString(), Not(HasSubstr("ignoreS2SUser")));
    const std::string notice = R"({"cn": "ch", "ia": "id 1", "pn": "com.brisvale.test"})";
    for (const char* const status : {"0", "1"}) {
        server.answer({.body = std::string(R"({"status": )") + status + "}"});
        utils()->platformCallback_adJustCallBack("Organic", "", "", 0);
        utils()->platformCallback_adJustCallBack("Organic", "", "", 0);
        ASSERT_TRUE(waitUntilFree(NET_IGNORE_S2S));
    }
    EXPECT_TRUE(data->isIgnoreS2SRequestSent());
    EXPECT_THAT(sent(112), ElementsAre(notice, notice)) << "It had refused the first.";
    utils()->platformCallback_onFacebookContentProvider("", "");
    EXPECT_TRUE(isFree(NET_IGNORE_S2S));
}

TEST_F(AdSourceUtilsTest, ADeviceWithoutAdvertisingIdsSendsNothing) {
    data->addAndSaveLog("entry");
    // Phones tell the zeros if the player has deleted the id.
    for (const char* const none : {"", "00000000-0000-0000-0000-000000000000"}) {
        settings.values["adsource_idfa"] = std::string(none);
        settings.values["adsource_idfa_real"] = std::string(none);
        utils()->callS2SApi();
        utils()->sendLogs();
        EXPECT_TRUE(isFree(NET_S2S_API));
        EXPECT_TRUE(isFree(NET_SEND_LOGS));
    }
}

// ---- Google Ads

TEST_F(AdSourceUtilsTest, GoogleAdsAnswersWhetherItsAdBroughtThePlayer) {
    configure(
        "[gs2s]\nisRequestGoogleS2S = true\ngoogleS2SToken = T\ngoogleS2SLinkId = L\n[server]\ngoogle_ads "
        "= " +
        server.url() + "\ntime_service = " + server.url());
    server.answer({.body = R"({"ad_events": [{"campaign_name": "Spring"}]})"});
    utils()->requestAllSource();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isSourceRequestFinished(FROM_GOOGLE_S2S); }));
    EXPECT_EQ(data->getMaxPrioritySource(),
              (AdSource{.fromType = FROM_GOOGLE_S2S, .channel = "GoogleS2S", .subChannelFrom = "Spring"}));
    utils()->callGoogleS2SAPI();
    EXPECT_TRUE(isFree(NET_GOOGLE_S2S)) << "It has answered.";
}

TEST_F(AdSourceUtilsTest, GoogleAdsMayFailFourTimes) {
    configure("[gs2s]\nisRequestGoogleS2S = true\ngoogleS2SToken = T\ngoogleS2SLinkId = L");
    for (int i = 0; i < 4; i++) {
        utils()->callGoogleS2SAPI();
        EXPECT_FALSE(isFree(NET_GOOGLE_S2S));
        utils()->googleS2SAPICallback(AdMobResponseEvent::fromError("error"));
        EXPECT_FALSE(isFree(NET_GOOGLE_S2S)) << "It is left alone for a while.";
        RetryPause::endAll();
    }
    utils()->callGoogleS2SAPI();
    EXPECT_TRUE(isFree(NET_GOOGLE_S2S));
    EXPECT_FALSE(data->isSourceRequestFinished(FROM_GOOGLE_S2S));
}

// ---- The upload

TEST_F(AdSourceUtilsTest, WhatTheSourcesHaveToldIsUploadedWhenItIsNew) {
    utils()->sendLogs();
    data->onIgnoreS2SRequestSent();
    data->saveAdSource({.fromType = FROM_S2S_API, .channel = "ch", .country = "US"});
    utils()->platformCallback_onGoogleReferrerApiGot("orvgame://fb.com?pid=p&price=0.1");
    RetainedRecord::putServerLoginDate(0);
    asked();
    utils()->sendLogs();
    EXPECT_THAT(asked(), ElementsAre("requestServerDate"));

    RetainedRecord::putServerLoginDate(20'261);
    utils()->sendLogs();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isLogSynched(); }));
    EXPECT_THAT(sent(307),
                ElementsAre(R"({"i": [20261, "user", "id-2", "facebook", "p", "", "", 0.10000000149011612, )"
                            R"("", "", "", "", "", "", "", 0, "ch", "", "", "US", 0, "", "", "", 0, )"
                            R"("p", "", "", 0.10000000149011612, ""], "p": "com.brisvale.test"})"));
}

TEST_F(AdSourceUtilsTest, WhatArrivesDuringAnUploadIsUploadedNext) {
    utils()->platformCallback_adJustCallBack("push", "", "", 0);
    utils()->sendLogs();
    utils()->platformCallback_onFacebookContentProvider("", "");
    ASSERT_TRUE(waitUntilFree(NET_SEND_LOGS));
    EXPECT_FALSE(data->isLogSynched());

    server.answer({.body = R"({"status": 0})"});
    utils()->sendLogs();
    ASSERT_TRUE(waitUntilFree(NET_SEND_LOGS));
    EXPECT_FALSE(data->isLogSynched());

    server.answer({.body = R"({"status": 1})"});
    utils()->sendLogs();
    ASSERT_TRUE(engine.stepUntil([&] { return data->isLogSynched(); }));
    ASSERT_EQ(sent(307).size(), 3);
    EXPECT_THAT(sent(307).back(), HasSubstr("\"facebook\""));
}

TEST_F(AdSourceUtilsTest, AnUploadThatIsAskedForDuringAnotherOneIsStillDue) {
    data->addAndSaveLog("entry");
    utils()->sendLogs();
    utils()->sendLogs();
    ASSERT_TRUE(waitUntilFree(NET_SEND_LOGS));
    EXPECT_FALSE(data->isLogSynched());
    EXPECT_EQ(sent(307).size(), 1);
}

}  // namespace
