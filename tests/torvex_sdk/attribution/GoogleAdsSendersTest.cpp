#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"

#include <gmock/gmock.h>

#include "engine/net/HttpClient.h"
#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// ---- The answers of Google Ads

/// The channel, subchannel, material, country, price, type and error of an answer.
using Members = std::tuple<std::string, std::string, std::string, std::string, float, int, std::string>;

std::string describe(const AdMobResponseEvent& event) {
    return testing::PrintToString(Members(event.GetChannel(), event.GetSubchannel(), event.GetMaterial(),
                                          event.GetCountry(), event.GetPrice(), event.GetResultType(),
                                          event.GetErrorMsg()));
}

std::string describeAnswer(const std::string& body, int status = 200) {
    return describe(
        AdMobResponseEvent::fromResponse({.succeeded = true, .status = status, .body = body, .error = {}}));
}

std::string attributed(const std::string& campaign, const std::string& account, const std::string& country,
                       float price) {
    return testing::PrintToString(
        Members("GoogleS2S", campaign, account, country, price, S2S_RESULT_ATTRIBUTED, ""));
}

TEST(AdMobResponseEventTest, ACampaignsNameTellsItsCountryAndPrice) {
    struct {
        std::string name, account, country;
        float price;
    } const cases[] = {
        {"X美国_a_b_c_d_e_f_g @ 2.5 @ h & 0.4 & i", "77", "US", 1},
        {"__X捷克__a_b_c_d_e_f_g@2@h&3&i", "77", "CZ", 6},
        {"XAtlantis_a_b_c_d_e_f_g@2@h&x&i", "77", "", 0},
        {"X美国_a_b_c_d_e_f_g@1e30@h&1e30&i", "77", "US", 0},
        {"X_a_b_c_d_e_f_g@nan@h&1&i", "77", "", 0},
        {"X美国_a_b_c_d_e_f_g@2.5@h&0.4", "", "", 0},
        {"Spring", "", "", 0},
    };
    for (const auto& test : cases)
        EXPECT_EQ(describeAnswer(R"({"ad_events": [{"external_customer_id": 77.9, "campaign_name": ")" +
                                 test.name + "\"}]}"),
                  attributed(test.name, test.account, test.country, test.price));
}

TEST(AdMobResponseEventTest, AnythingElseIsNoAttributionOrAnError) {
    EXPECT_EQ(describeAnswer(R"({"ad_events":[],"errors":[],"attributed":false})"),
              describe({"", "", "", "", 0, S2S_RESULT_NOT_ATTRIBUTED}));

    struct {
        const char* body;
        const char* message;
        bool isBodyAdded = true;
        int status = 200;
    } const errors[] = {
        {R"({"ad_events":[5]})", "[err 1]:"},
        {R"({"ad_events":[{}]})", "[err 2]:", false},
        {"<html>", "[err 3]: no Response data", false},
        {"oops", "[err 4]:", true, 500},
        {R"({"ad_events":[],"attributed":false})", "[err 6]:"},
        {R"({"ad_events":[],"errors":[],"attributed":true})", "[err 6]:"},
        {R"({"ad_events":[],"errors":[]})", "[err 6]:"},
        {R"({"ad_events":[],"errors":["x"],"attributed":false})", "[err 6]:"},
        {"[]", "[err 7]:"},
    };
    for (const auto& error : errors)
        EXPECT_EQ(describeAnswer(error.body, error.status),
                  describe(AdMobResponseEvent::fromError(error.message +
                                                         std::string(error.isBodyAdded ? error.body : ""))));
}

// ---- The conversions

class GoogleAdsSendersTest : public testing::Test {
protected:
    GoogleAdsSendersTest() {
        assets_.write("app.txt", "version = 3\n[server]\ngoogle_ads = " + google_.url() +
                                     "\ntime_service = " + time_.url() + "\ntracking = " + tracking_.url());
        time_.answer({.body = R"({"client_ip": "1.2.3.4", "unixtime": 1700000000})"});
        google_.answer({.body = R"({"ad_events":[],"errors":[],"attributed":false})"});
        engine::SettingsStore::getInstance()->setStringForKey("adsource_idfa_real", "a-1");
        answers().clear();
    }

    /// What the callbacks of the test have received.
    static std::vector<std::string>& answers() {
        static std::vector<std::string> answers;
        return answers;
    }
    static void collect(AdMobResponseEvent* event) { answers().push_back(describe(*event)); }
    [[nodiscard]] bool waitForAnswers(size_t count) {
        return engine_.stepUntil([&] { return answers().size() >= count; });
    }

    static constexpr const char* ipKey = "onGotIPAndServerTime_OrvANAEventLog";

    HttpServer google_;
    HttpServer time_;
    HttpServer tracking_;
    TestAssets assets_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
};

TEST_F(GoogleAdsSendersTest, SendTheirEventWithTheServersTime) {
    const std::string credentials = "dev_token=T&link_id=L&";
    const std::string device =
        "&rdid=a-1&id_type=advertisingid&lat=0&app_version=12&os_version=33&sdk_version=12"
        "&timestamp=1700000000.123456";
    struct {
        std::function<void()> send;
        std::string query;
    } const cases[] = {
        {[] { SendFirstOpenEvent("T", "L", collect); }, "app_event_type=first_open" + device},
        {[] { SendGoogleEvent("other", "credentials", collect, S2S_EVENT_VIEW_ITEM); },
         "app_event_type=view_item" + device},
        {[] { SendGoogleEvent("T", "L", collect, S2S_EVENT_NONE); }, "app_event_type=" + device},
        {[] { SendGoogleEventInAppPurchase("T", "L", collect, 0.123456f); },
         "app_event_type=in_app_purchase" + device + "&value=0.1235&currency_code=USD"},
        {[] { SendCustomEvent("T", "L", "level_10", collect); },
         "&app_event_type=custom&app_event_name=level_10" + device},
        {[] { SendCustomEvent("T", "L", std::string(1000, 'x'), collect); },
         "&app_event_type=custom&app_event_name=" + std::string(1000, 'x') + device},
    };
    for (const auto& test : cases) {
        test.send();
        ASSERT_TRUE(waitForAnswers(google_.requests().size() + 1));
        const HttpServer::Request request = google_.requests().back();
        EXPECT_EQ(request.method, "POST");
        EXPECT_EQ(request.path, "/pagead/conversion/app/1.0");
        EXPECT_EQ(request.query, credentials + test.query);
        EXPECT_EQ(request.body, "");
    }
    EXPECT_EQ(time_.requests().back().path, "/api/ip");
    EXPECT_EQ(settings_.values[ipKey], MemorySettings::Value("1.2.3.4")) << "Analytics know it.";
    EXPECT_THAT(tracking_.requests(), IsEmpty());
}

TEST_F(GoogleAdsSendersTest, AskTheMakersServerIfTheTimeServiceFails) {
    time_.answer({.status = 503});
    tracking_.answer({.body = R"({"ip": ")" + std::string(46, '1') + R"(", "time": 1700000001})"});
    SendFirstOpenEvent("T", "L", collect);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(tracking_.requests().at(0).path, "/adtrack/www/wwwroot/getip.php");
    EXPECT_THAT(google_.requests().at(0).query, testing::EndsWith("timestamp=1700000001.123456"));
    EXPECT_FALSE(settings_.values.contains(ipKey)) << "No address is that long.";

    tracking_.answer({.status = 500});
    SendFirstOpenEvent("T", "L", collect);
    ASSERT_TRUE(waitForAnswers(2));
    EXPECT_EQ(answers()[1], describe(AdMobResponseEvent::fromError("[err 5]: ip time")));
    EXPECT_EQ(google_.requests().size(), 1);
}

TEST_F(GoogleAdsSendersTest, ATimeServiceWhoseAnswerIsNotJsonHasFailed) {
    time_.answer({.body = "<html>"});
    tracking_.answer({.body = "{}"});
    SendCustomEvent("T", "L", "event", nullptr);
    SendCustomEvent("T", "L", "event", collect);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_THAT(google_.requests().back().query, testing::EndsWith("timestamp=0.123456"));
}

TEST_F(GoogleAdsSendersTest, LogWhatGoesWrong) {
    LogCapture log;
    google_.answer({.status = 400, .body = "no such link"});
    SendFirstOpenEvent("unset", "L", collect);
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_THAT(log.take(), AllOf(HasSubstr("without googleS2SToken"),
                                  HasSubstr("has not taken a conversion: [err 4]:no such link")));

    time_.answer({.status = 503});
    tracking_.answer({.body = R"({"ip": "1.2.3.4", "time": })"});
    SendFirstOpenEvent("unset", "L", collect);
    ASSERT_TRUE(waitForAnswers(2));
    EXPECT_THAT(log.take(), AllOf(HasSubstr("/api/ip has failed: status 503"),
                                  HasSubstr("\"tracking\" cannot be read: "), HasSubstr("column 27"),
                                  HasSubstr("no service tells the time"), Not(HasSubstr("1.2.3.4"))));
}

TEST(GoogleAdsWithoutServersTest, ReportAnError) {
    const TestAssets assets;
    assets.write("app.txt", "version = 3");
    MemorySettings settings;
    settings.values["adsource_idfa_real"] = std::string("a-1");
    FakeJavaSide java;
    SteppedEngine engine;
    static std::string error;
    SendFirstOpenEvent("T", "L", [](AdMobResponseEvent* event) { error = event->GetErrorMsg(); });
    EXPECT_TRUE(engine.stepUntil([] { return !error.empty(); }));
    EXPECT_EQ(error, "[err 5]: ip time");
}

}  // namespace
