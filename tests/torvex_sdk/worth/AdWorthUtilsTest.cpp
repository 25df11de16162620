/*
 * Checks where the worth of an ad unit comes from and which source wins. Except with dynamic
 * prices, AdWorthUtils needs a country first, which comes from the settings, the source of the
 * install or a request; with it, it picks the values in the app's ad_worth.json and asks the
 * server for a table. A lookup answers at once from what is there, while requests run on and
 * change later answers, so the tests step the engine until a request or a value has arrived. The
 * fixture's server plays both services, and settings filled beforehand play an earlier run.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

#include <gmock/gmock.h>

#include "engine/files/FileUtils.h"
#include "engine/net/HttpClient.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Ge;
using testing::HasSubstr;
using testing::Le;
using testing::UnorderedElementsAre;

namespace ad {
namespace {

constexpr AdShowType interstitial = AdShowType::interstitial;

/// A server that tells a country and a table of values.
class AdWorthUtilsTest : public AdTest {
protected:
    AdWorthUtilsTest() {
        // Both services get the address of the one test server, so only the path tells their
        // requests apart.
        assets.write("app.txt", "version = 3\n[server]\nad_worth = " + server.url() +
                                    "\ncountry = " + server.url() + "\n");
        // The package has to be that of the running app, or a dialog comes up, as the last test
        // shows.
        assets.write("ad_worth.json", R"({
            "package": "com.brisvale.test",
            "countries": {"DE": {"a": 1, "b": 2}, "US": {"a": 10}},
            "bidder_default": {"DE": {"bidder": 3, "no bidder": 4}}})");
        tell("DE", "{}");
    }

    static AdWorthUtils* worth() { return AdWorthUtils::getInstance(); }
    static float valueOf(const std::string& adKey) { return worth()->getEcpmForAdKey(adKey); }

    void tell(const std::string& country, const std::string& table) {
        // The answer is chosen when a request comes in. Whatever does not ask for the country gets
        // the table, even the extra request of settle().
        server.answerBy([=](const HttpServer::Request& request) {
            return HttpServer::Answer{.body = request.path == countryPath ? country : table};
        });
    }
    /// Lets an earlier run have found the country.
    void keepCountry(const std::string& country) { settings.values["awu_2oi2_ci1"] = country; }

    /// Returns the path and the query of each request so far.
    std::vector<std::string> requests() const {
        std::vector<std::string> all;
        for (const HttpServer::Request& request : server.requests()) {
            EXPECT_EQ(request.method, "GET");
            // The request of settle() is left out, so that the counts are those of the code under
            // test.
            if (request.path != "/last")
                all.push_back(request.path + '?' + request.query);
        }
        return all;
    }
    void waitForRequests(size_t count) {
        ASSERT_TRUE(engine.stepUntil([&] { return requests().size() >= count; }));
    }

    /// Gives other requests, and the answers to them, the time to arrive.
    void settle() {
        bool isDone = false;
        engine::HttpRequest last;
        last.url = server.url("/last");
        last.callback = [&](const engine::HttpResponse*) { isDone = true; };
        // Requests that are due go out during these steps, before the last one is sent. The
        // callback writes to a local variable, so the function has to wait until it has run.
        engine.step(20);
        engine::HttpClient::getInstance()->send(last);
        ASSERT_TRUE(engine.stepUntil([&] { return isDone; }));
    }

    static constexpr const char* countryPath = "/adsaccount/www/getCountry.php";
    const std::string tablePath = "/pelmarit/getecpm.php?packagename=com.brisvale.test&country=";

    TestAssets assets;
    HttpServer server;
};

TEST_F(AdWorthUtilsTest, TheCountryIsRequestedOnceAndThenKept) {
    // Quotes, lower case and the line break are all mended before the country is stored or handed
    // on.
    tell("\"de\"\r\n", "{}");
    std::vector<std::string> answers;
    // Only one callback waits at a time: the next call replaces this one, so its text must not be
    // among the answers.
    worth()->getCountry([&](const std::string&) { answers.emplace_back("replaced"); });
    worth()->getCountry([&](const std::string& found) { answers.push_back(found); });
    // Lookups during a request return an empty text and start no second one. The two requests
    // expected below are one for the country and one for its table.
    for (int i = 0; i < 20; i++)
        EXPECT_EQ(worth()->findCountry(), "");
    waitForRequests(2);
    settle();
    EXPECT_THAT(answers, ElementsAre("DE"));
    EXPECT_THAT(requests(), UnorderedElementsAre(std::string(countryPath) + "?", tablePath + "DE"));
    EXPECT_EQ(std::get<std::string>(settings.values["awu_2oi2_ci1"]), "DE");
    EXPECT_EQ(std::get<std::string>(settings.values["ana20201231_k2cou"]), "DE") << "Analytics know it.";
    EXPECT_EQ(valueOf("b"), 2);

    // Once the country is known, the callback runs inside the call, so the engine need not be
    // stepped.
    worth()->getCountry([&](const std::string& found) { answers.push_back(found); });
    EXPECT_EQ(answers.size(), 2);
}

// Its players were never asked for consent.
TEST_F(AdWorthUtilsTest, ACountryThatWasStoredAsTheServiceWroteItIsMended) {
    keepCountry("de\n");
    EXPECT_EQ(worth()->findCountry(), "DE");
    // A full name is not taken for a country code, so the mended "DE" stays.
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "test", {.fromType = adsource::FROM_GOOGLE_REFERRER, .country = "Germany"});
    EXPECT_EQ(worth()->findCountry(), "DE") << "The other source names no country.";
}

// The two sources once replaced each other again and again, each time with a request for the table.
TEST_F(AdWorthUtilsTest, WhereTheInstallComesFromBeatsTheCountryService) {
    server.answerBy([](const HttpServer::Request& request) {
        const bool isLate = request.query.ends_with("country=US");
        // The service insists on "US", and the table for that country has a value of 99, which
        // would show if its late answer were used.
        return HttpServer::Answer{.body = request.path == countryPath ? "US"
                                          : isLate                    ? R"({"x": {"a": 99}})"
                                                                      : "{}"};
    });
    keepCountry("US");
    // This takes the app's value for "US" and sets off the request for that table, whose answer is
    // still to come when the country changes.
    EXPECT_EQ(valueOf("a"), 10);
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "test", {.fromType = adsource::FROM_GOOGLE_REFERRER, .channel = "google", .country = "DE"});
    EXPECT_EQ(worth()->getCountry(), "DE");
    // However often the service is asked, its "US" must not replace the country of the install or
    // cause a further table request. Two table requests remain, one for each country.
    for (int i = 0; i < 3; i++) {
        worth()->_readCountry();
        settle();
        EXPECT_EQ(worth()->getCountry(), "DE");
    }
    waitForRequests(3);
    EXPECT_THAT(requests(), Contains(HasSubstr(tablePath)).Times(2));
    EXPECT_EQ(valueOf("a"), 1) << "The table of the other country came too late.";
}

TEST_F(AdWorthUtilsTest, AnAnswerThatIsNoCountryIsNamedAndDropped) {
    for (const std::string answer : {"\n", "<html>", "null", "{}", "0", R"({"country": "DE"})"}) {
        // Each answer gets its own capture, because the wait below ends as soon as anything is
        // logged.
        LogCapture log;
        server.answer({.body = answer});
        // The bad answer before this one has started a pause, which would hold back the next
        // request.
        RetryPause::endAll();
        worth()->findCountry();
        ASSERT_TRUE(engine.stepUntil([&] { return !log.text().empty(); }));
        // The line break is cut off before the check, so the first answer is named as an empty
        // text.
        EXPECT_THAT(log.text(), HasSubstr('"' + (answer == "\n" ? "" : answer) + "\", which is no country"));
        EXPECT_EQ(worth()->getCountry(), "") << answer;
    }
    EXPECT_FALSE(settings.values.contains("awu_2oi2_ci1"));
    EXPECT_THAT(requests(), testing::Each(HasSubstr(countryPath))) << "A table belongs to a country.";
}

// Each player once asked it every three seconds.
TEST_F(AdWorthUtilsTest, ACountryServiceThatFailsIsLeftAlone) {
    // The body alone would be a good country, so it is the status that must rule it out.
    server.answer({.status = 500, .body = "DE"});
    // The pauses double: 5, 10 and 20 seconds lead to tries at 0, 5, 15 and 35, and the next would
    // fall after the minute. settle() lets a failure arrive before the clock moves on.
    for (int second = 0; second < 60; second++) {
        worth()->findCountry();
        settle();
        engine.clock().advance(std::chrono::seconds(1));
    }
    EXPECT_THAT(requests().size(), AllOf(Ge(2), Le(4))) << "after 0, 5, 15 and 35 seconds";
    EXPECT_EQ(worth()->getCountry(), "");
    tell("DE", "{}");
    RetryPause::endAll();
    EXPECT_TRUE(engine.stepUntil([] { return worth()->findCountry() == "DE"; }))
        << "The player has come back.";
}

TEST_F(AdWorthUtilsTest, TheServersTableComesBeforeThatOfTheApp) {
    // The groups are merged in their order: "y" replaces the 5 of "x" with 6.5, and "z", which is
    // no group, is skipped.
    tell("DE", R"({"x": {"a": 5, "c": 7}, "y": {"a": 6.5}, "z": 8})");
    keepCountry("DE");
    // The app's value serves until the server has answered.
    EXPECT_EQ(valueOf("a"), 1);
    ASSERT_TRUE(engine.stepUntil([&] { return valueOf("a") != 1; }));
    const auto checkValues = [] {
        EXPECT_EQ(valueOf("a"), 6.5F) << "The last group decides.";
        EXPECT_EQ(valueOf("b"), 2) << "Only the app has it.";
        EXPECT_EQ(valueOf("c"), 7);
    };
    checkValues();
    // The stored table has no groups any more and stands under its country, so that a later run
    // can tell whether it fits.
    EXPECT_EQ(std::get<std::string>(settings.values["awu_2oi2_sc2"]), R"({"DE": {"a": 6.5, "c": 7}})");
    worth()->refreshOnAdStrategyChanged();
    checkValues();

    // A failed status, a text that is cut off and an array in place of an object must all leave
    // the present values alone.
    for (const HttpServer::Answer& bad :
         {HttpServer::Answer{.status = 500, .body = R"({"x": {"a": 9}})"},
          HttpServer::Answer{.body = R"({"x": {"a": 9})"}, HttpServer::Answer{.body = "[{}]"}}) {
        server.answer(bad);
        worth()->readEcpmFromServer();
        settle();
        checkValues();
    }
}

TEST_F(AdWorthUtilsTest, AnAnswerThatIsNoTableIsNamed) {
    const LogCapture log;
    tell("DE", "<html>");
    keepCountry("DE");
    EXPECT_EQ(valueOf("a"), 1);
    EXPECT_TRUE(
        engine.stepUntil([&] { return log.text().find("\"ad_worth\" answers") != std::string::npos; }));
}

TEST_F(AdWorthUtilsTest, AnotherCountryHasOtherValues) {
    // This table was kept for another country, so neither its 20 nor its 30 may reach a player in
    // "DE".
    settings.values["awu_2oi2_sc2"] = std::string(R"({"US": {"a": 20, "b": 30}})");
    keepCountry("DE");
    EXPECT_EQ(valueOf("a"), 1);
    EXPECT_EQ(valueOf("b"), 2);
}

// Whatever a server answered, the app's values of that day were stored, and then came before later ones.
TEST_F(AdWorthUtilsTest, WhatOlderVersionsHaveStoredServesOnlyUnitsWithoutAValue) {
    // The old form has no country and is asked last: the app's 1 for "a" beats the 20 here, and
    // only "c", which the app lacks, gets its 8.
    settings.values["awu_2oi2_sc2"] = std::string(R"({"": -999, "a": 20, "c": 8})");
    keepCountry("DE");
    EXPECT_EQ(valueOf("a"), 1);
    EXPECT_EQ(valueOf("c"), 8);
    EXPECT_EQ(valueOf("top_"), 0) << "They had a value without a key, too.";
    waitForRequests(1);
    settle();
    worth()->refreshOnAdStrategyChanged();
    EXPECT_EQ(valueOf("c"), 8) << "The server's table is empty, and replaces nothing.";
}

TEST_F(AdWorthUtilsTest, ADamagedUpdateOfTheValuesLeavesThePackagedOnes) {
    TemporaryFolder package;
    package.write("ad_worth.json", R"({"package": "com.brisvale.test", "countries": {"DE": {"a": 3}}})");
    // The asset root plays the installed package, while the folder of the fixture holds the
    // update, which is tried first.
    engine::FileUtils::getInstance()->setAssetRoot(package.path());
    // The comma before the last brace is not allowed in JSON, so this file is named in the log and
    // the packaged 3 is used.
    assets.write("ad_worth.json", R"({"package": "com.brisvale.test", "countries": {"DE": {"a": 9},}})");
    LogCapture log;
    keepCountry("DE");
    EXPECT_EQ(valueOf("a"), 3);
    EXPECT_THAT(log.text(), HasSubstr(assets.path("ad_worth.json")));
}

TEST_F(AdWorthUtilsTest, TheTableDoesNotGrowForever) {
    const auto units = [](int count) {
        std::map<std::string, float> table;
        for (int i = 0; i < count; i++)
            table["u" + std::to_string(i)] = 3;
        return table;
    };
    // A table of 2001 units is refused as a whole and not cut down, so even "u1" gets no value.
    tell("DE", Json{{"group", units(2001)}}.dump());
    keepCountry("DE");
    worth()->findCountry();
    waitForRequests(1);
    settle();
    EXPECT_EQ(valueOf("u1"), 0) << "No app has so many units.";
    EXPECT_EQ(valueOf("b"), 2);

    worth()->setEcpms(units(1999));
    // 1999 units and two more are 2001 again, which is too many. The new ones stay, and "u999"
    // goes, which is the last of the old keys in the order of strings, after "u1998".
    worth()->setEcpms({{"v1", 4}, {"v2", 5}});
    EXPECT_EQ(valueOf("v2"), 5);
    EXPECT_EQ(valueOf("u0"), 3);
    EXPECT_EQ(valueOf("u999"), 0) << "There was no room left.";
    EXPECT_EQ(valueOf("b"), 2) << "The app's own values need none.";
}

TEST_F(AdWorthUtilsTest, AKeyMayHaveAFirstPartThatTheTableLacks) {
    keepCountry("DE");
    settings.values["awu_2oi2_sc2"] = std::string(R"({"DE": {"c": 8}})");
    // When the full key is not found, the part up to the first underscore is dropped, but only
    // once: "top_top_b" becomes "top_b", which the table lacks as well.
    EXPECT_EQ(valueOf("top_c"), 8) << "An earlier run has stored it.";
    EXPECT_EQ(valueOf("top_b"), 2);
    EXPECT_EQ(valueOf("top_top_b"), 0);
    // An entry under the full key comes first, so the 2 of "b" is no longer reached.
    worth()->setEcpmForAdKey("top_b", AdWorthUtils::noFloor);
    EXPECT_EQ(valueOf("top_b"), -999);
}

TEST_F(AdWorthUtilsTest, DynamicPricesHaveOneTableForAllCountries) {
    assets.write("dynamic_ad/ad_worth.json", R"({"package": "com.brisvale.test", "prices": {"a": 100}})");
    // This has to be set before the first lookup, which then reads the file in dynamic_ad. Its
    // prices belong to no country, so the request names "ALL" instead.
    AdConfig::_isDynamic = true;
    EXPECT_EQ(valueOf("a"), 100);
    EXPECT_EQ(worth()->getCountry(), "");
    worth()->readEcpmFromServer();
    waitForRequests(2);
    EXPECT_THAT(requests(), Contains(tablePath + "ALL"));
}

TEST_F(AdWorthUtilsTest, ABidderIsWorthWhatItsNetworkTells) {
    keepCountry("DE");
    AdBidder* const bidder =
        AdBidderFactory::getInstance()->getOrCreateAdapter(interstitial, "pangle", "bidder");
    // This value only lasts until the network tells a price, which replaces it even though it is
    // lower.
    worth()->setEcpmForAdKey("bidder", 50);
    bidder->nativeCallbackOnPriceReady(2.5F);
    EXPECT_EQ(valueOf("bidder"), 2.5F);
    // A price below the bidder_default counts as 0 for the bidder, while the lookup above still
    // gives 2.5. A price of exactly 3 is enough.
    EXPECT_EQ(bidder->getPrice(), 0) << "The table asks for 3 dollars.";
    bidder->nativeCallbackOnPriceReady(3);
    EXPECT_EQ(bidder->getPrice(), 3);
    // The file has a 4 for this key, but no adapter was created for it.
    EXPECT_EQ(worth()->getBidderDefaultEcpm("no bidder"), 0);
}

TEST_F(AdWorthUtilsTest, TheRulesCompareTheirBoundsWithTheTable) {
    keepCountry("DE");
    // The units of level 2 must reach what the second unit of the pool is worth.
    assets.write("ad_rule.json", R"({"groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
        "global_config": {"bidding_pool": [{"adType": "AdType_Interstitial_Facebook_Bid",
                                            "pool": {"cheap": 1, "bidder": 2}}]},
        "ruleSet": {"set": {"BiddingPool": {"AdType_Interstitial_Facebook_Bid": [
            {"level": 2, "adid_type": "fixed", "adid": "X",
             "bound": {"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": 2.5}]}}]}}}})");
    const auto boundOf = [](const char* adKey) {
        return worth()->getFacebookBoundPrice(AdType_Interstitial_Facebook_Bid, interstitial, adKey);
    };
    EXPECT_EQ(boundOf("X"), 2.5F);
    // Until now the rule's own 2.5 was the bound. With an adapter, the second unit of the pool has
    // its default of 3, and the higher of the two holds.
    AdBidderFactory::getInstance()->getOrCreateAdapter(interstitial, "facebook", "bidder");
    EXPECT_EQ(boundOf("X"), 3);
    EXPECT_EQ(boundOf("bidder"), 3) << "No rule says anything about it.";
    // This unit is in the pool, too, but it has no rule, no adapter and no default.
    EXPECT_EQ(boundOf("cheap"), 0);
}

TEST_F(AdWorthUtilsTest, AmazonHidesItsPrices) {
    assets.write("ad_amazon_worth.json", R"({"t0a": 0.25, "t0b": "?"})");
    EXPECT_EQ(worth()->getAmazonPrice("t0a"), 0.25F);
    // An unreadable price gives 0 and an unknown key -1, so a caller can tell them apart.
    EXPECT_EQ(worth()->getAmazonPrice("t0b"), 0);
    EXPECT_EQ(worth()->getAmazonPrice("t0c"), -1);
}

TEST_F(AdWorthUtilsTest, AFileThatIsMissingOrOfAnotherAppEndsTheGame) {
    keepCountry("DE");
    assets.write("ad_worth.json", R"({"package": "another", "countries": {"DE": {"a": 1}}})");
    // The value is still given; the mismatch only shows in the dialog, which names the other
    // package.
    EXPECT_EQ(valueOf("a"), 1);
    EXPECT_THAT(dialogs(), Contains(HasSubstr("another")));

    keepCountry("US");
    AdConfig::_isDynamic = true;  // there is no such file
    // The table is already loaded, so it takes this call to read the file again, now from the
    // dynamic folder.
    worth()->refreshOnAdStrategyChanged();
    EXPECT_THAT(dialogs(), Contains(HasSubstr("adworth::广告价值配置文件不存在")));
}

}  // namespace
}  // namespace ad
