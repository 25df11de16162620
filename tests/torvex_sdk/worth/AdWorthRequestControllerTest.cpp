/*
 * Checks how prices from a server reach the table of ad units: when a request is allowed, which
 * answers count, and what happens to units that an answer leaves out. The fixture writes the
 * configuration, starts the ads and gives each unit the price 9, so that any change shows. Most
 * tests then set an answer with answer() and call request(), which starts a level and steps the
 * engine until a price differs. In the results, -999 stands for a price that was taken away, and
 * "unity" keeps its 9 throughout, since these prices concern only Smaato and Pangle.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthRequestController.h"

#include <gmock/gmock.h>

#include "engine/base/Base64.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAreArray;
using namespace std::chrono_literals;

namespace ad {
namespace {

/// Started ads with units of Smaato and Pangle, in a country that is known.
class AdWorthRequestControllerTest : public AdTest {
protected:
    // The files must be there before SetUp() starts the ads. Two of the units have an empty key,
    // to show that such a unit does no harm.
    AdWorthRequestControllerTest() {
        assets.write("app.txt", "version = 3\n[server]\nad_worth = " + server.url() + "\n");
        assets.write("ad_worth.json", R"({"package": "com.brisvale.test"})");
        assets.write("ad.json", R"({
            "version": "10.0.0", "package": "com.brisvale.test",
            "ad": {
                "platform_ids": [], "global": {"showGap": 20, "bci": 30},
                "banners": {"pages": {}, "pools": {
                    "smaato": {"preload_strategy": "Static", "ad_unit_list": ["smaato"]},
                    "unity": {"preload_strategy": "Static", "ad_unit_list": ["unity"]}}},
                "interstitials": {"pages": {}, "pools": {
                    "smaato": {"preload_strategy": "Static", "ad_unit_list": ["smaato inter"]},
                    "pangle": {"preload_strategy": "Static", "ad_unit_list": ["pangle", ""]}}},
                "videos": {"pages": {}, "pools": {
                    "smaato": {"preload_strategy": "Static", "ad_unit_list": [""]},
                    "pangle": {"preload_strategy": "Static", "ad_unit_list": ["pangle video"]}}}}})");
        // The country is stored beforehand, so requests can name it from the start.
        settings.values["awu_2oi2_ci1"] = std::string("DE");
    }

    void SetUp() override {
        AdUtils::shared()->passGDPRCheck();
        // If the ads have not started, the assertion ends SetUp() and the test is not run.
        ASSERT_TRUE(AdUtils::shared()->isInitialized());
        for (const std::string& adKey : units)
            AdWorthUtils::getInstance()->setEcpmForAdKey(adKey, 9);
    }

    std::vector<float> values() const {
        std::vector<float> all;
        for (const std::string& adKey : units)
            all.push_back(AdWorthUtils::getInstance()->getEcpmForAdKey(adKey));
        return all;
    }

    /// Lets the server answer with this text, encoded as it should be.
    void answer(const std::string& json) {
        // The body is Base64. A test that needs an unreadable answer goes to the server directly.
        server.answer(
            {.body = engine::encodeBase64(reinterpret_cast<const uint8_t*>(json.data()), json.size())});
    }

    /// Starts a level that may send a request. Returns the units' values once they have changed.
    std::vector<float> request() {
        // Since the wait ends with the first difference, the answer must change at least one
        // price, or the wait fails. A test in which nothing should change has to wait for
        // something else.
        const std::vector<float> before = values();
        // 181 seconds and five levels are the least that allows another request, so this can be
        // called repeatedly in one test.
        engine.clock().advance(181s);
        level += 5;
        AdWorthRequestController::getInstance()->onLevelStart(level);
        EXPECT_TRUE(engine.stepUntil([&] { return values() != before; }));
        return values();
    }

    /// Returns what is stored about the last answer.
    std::string floors() {
        // Throws if the stored value is not a string.
        return std::get<std::string>(settings.values["AdWorthRequestController_SaveKey_AdEcpmMap"]);
    }

    /// Returns the query of each request for prices.
    std::vector<std::string> queries() const {
        std::vector<std::string> all;
        for (const HttpServer::Request& request : server.requests()) {
            if (request.path == "/pelmarit/getsmaatoecpm.php")
                all.push_back(request.query);
        }
        return all;
    }

    // The expected lists of prices in the tests follow this order.
    const std::vector<std::string> units = {"smaato", "pangle", "pangle video", "unity", "smaato inter"};
    int level = 0;
    TestAssets assets;
    HttpServer server;
};

TEST_F(AdWorthRequestControllerTest, TheAnswerHasAPriceForEachShowTypeOfSmaato) {
    answer(R"({"banner": 1.5, "inter": 2, "video": "3"})");
    // Without "floor_prices", the units of Pangle are left alone and keep their 9. The price for
    // videos is text, and none is stored for it.
    EXPECT_THAT(request(), ElementsAre(1.5F, 9, 9, 9, 2));
    EXPECT_THAT(queries(), ElementsAre("country=DE&packagename=com.brisvale.test"));
    EXPECT_EQ(floors(), R"({"smaato_banner": 1.5, "smaato_inter": 2})");
}

TEST_F(AdWorthRequestControllerTest, UnitsThatAListOfPricesLeavesOutHaveNone) {
    answer(
        R"({"banner": 1.5, "floor_prices": {"inters": {"pangle": 4, "": 5}, "videos": {"pangle video": "x"}}})");
    // As soon as there is a list, it alone decides. "smaato" loses its price in spite of the
    // banner's 1.5, and "pangle video" does because "x" is no number. The 5 for the empty key is
    // not stored either.
    EXPECT_THAT(request(), ElementsAre(-999, 4, -999, 9, -999));
    EXPECT_EQ(floors(), R"({"pangle": 4})");
}

// The value of the empty key holds for all keys that end in their only "_".
TEST_F(AdWorthRequestControllerTest, AUnitWithoutAKeyGetsNoPrice) {
    // The video unit of Smaato has an empty key, so the 4 must not be entered for it. The second
    // answer takes prices away, and there the empty key must not get -999.
    answer(R"({"banner": 1.5, "video": 4})");
    request();
    EXPECT_EQ(AdWorthUtils::getInstance()->getEcpmForAdKey("other_"), 0);
    answer(R"({"floor_prices": {}})");
    request();
    EXPECT_EQ(AdWorthUtils::getInstance()->getEcpmForAdKey("other_"), 0);
}

TEST_F(AdWorthRequestControllerTest, AListWithMoreUnitsThanAnyAppHasIsIgnored) {
    Json prices{{"pangle", 4}};
    // Together with "pangle" these are 2001 entries.
    for (int i = 0; i < 2000; i++)
        prices[std::to_string(i)] = 1;
    answer(Json{{"banner", 1.5}, {"floor_prices", {{"inters", prices}}}}.dump());
    // Only the list is dropped. The banner's price still counts, and "pangle" stays at 9 instead
    // of becoming 4 or -999.
    EXPECT_THAT(request(), ElementsAre(1.5F, 9, 9, 9, 9));
}

TEST_F(AdWorthRequestControllerTest, AnAnswerWithoutContentTakesAllPricesAway) {
    EXPECT_THAT(request(), ElementsAre(-999, -999, -999, 9, -999));
}

// An error page once took all prices away, and with them the ads of Pangle.
TEST_F(AdWorthRequestControllerTest, AnAnswerThatIsNotAboutPricesChangesNone) {
    LogCapture log;
    server.answer({.body = "<html>Bad Gateway</html>"});
    AdWorthRequestController::getInstance()->onLevelStart(1);
    // No price changes here, so request() would wait in vain. The message in the log shows that
    // the answer has been handled.
    ASSERT_TRUE(engine.stepUntil([&log] { return !log.text().empty(); }));
    EXPECT_THAT(log.take(), HasSubstr("\"ad_worth\" answers no prices"));
    EXPECT_THAT(values(), ElementsAre(9, 9, 9, 9, 9));
}

TEST_F(AdWorthRequestControllerTest, PricesForAnotherCountryAreIgnored) {
    server.answerBy([](const HttpServer::Request& request) {
        const bool isForGermany = request.query.find("country=DE") != std::string::npos;
        const std::string json = isForGermany ? R"({"banner": 1.5})" : R"({"inter": 2})";
        return HttpServer::Answer{
            .body = engine::encodeBase64(reinterpret_cast<const uint8_t*>(json.data()), json.size())};
    });
    // Both requests are sent without an engine step between them, so the answer for Germany is
    // handled when the country is already "US". Were it accepted, the first price would be 1.5.
    AdWorthRequestController::getInstance()->sendRequestForEcpm("smaato");
    AdWorthUtils::getInstance()->_onCountryReallyChanged("US");
    AdWorthRequestController::getInstance()->sendRequestForEcpm("smaato");
    ASSERT_TRUE(engine.stepUntil([this] { return values().back() == 2; }));
    EXPECT_THAT(values(), ElementsAre(9, 9, 9, 9, 2));
}

// Each unit once had the whole table stored, which took longer than a frame.
TEST_F(AdWorthRequestControllerTest, AllUnitsAreStoredAtOnce) {
    // Leaves room for a single write. If the units were stored one by one, the table below would
    // still have a 9 for some of the units of Smaato and Pangle.
    settings.writesUntilKilled = 1;
    request();
    EXPECT_EQ(std::get<std::string>(settings.values["awu_2oi2_sc2"]),
              R"({"DE": {"pangle": -999, "pangle video": -999, "smaato": -999, "smaato inter": -999, )"
              R"("unity": 9}})");
}

TEST_F(AdWorthRequestControllerTest, RequestsNeedTimeAndLevelsBetweenThem) {
    // A request needs more than 180 seconds and at least five levels since the last one that was
    // sent; a refused one does not count. After level 3, level 7 is too early and level 8 is not.
    // After 8, level 20 fails at exactly 180 seconds, and 21 succeeds one second later. Level 1 is
    // below 21 and fails, while 26 is just enough.
    struct {
        std::chrono::seconds pause;
        int level;
        bool isAllowed;
    } const starts[] = {{0s, 3, true},  {181s, 7, false}, {0s, 8, true}, {180s, 20, false},
                        {1s, 21, true}, {181s, 1, false}, {0s, 26, true}};
    std::vector<std::string> allowed;
    for (const auto& start : starts) {
        engine.clock().advance(start.pause);
        // Each request names the country, so this tells which level has sent it.
        const std::string country = "L" + std::to_string(start.level);
        AdWorthUtils::getInstance()->_onCountryReallyChanged(country);
        AdWorthRequestController::getInstance()->onLevelStart(start.level);
        if (start.isAllowed)
            allowed.push_back("country=" + country + "&packagename=com.brisvale.test");
    }
    EXPECT_TRUE(engine.stepUntil([&] { return queries().size() >= allowed.size(); }));
    // The order is left open, as several requests may be on their way at once.
    EXPECT_THAT(queries(), UnorderedElementsAreArray(allowed));

    // Level 31 is five above 26, but no time has passed since then.
    EXPECT_FALSE(AdWorthRequestController::getInstance()->isCanRequest(31));
    engine.clock().setWallTime(FakeClock::start - 24h);
    EXPECT_TRUE(AdWorthRequestController::getInstance()->isCanRequest(31)) << "The clock was set back.";
    // The clock set back lifts only the condition on time; level 1 is still below 26.
    EXPECT_FALSE(AdWorthRequestController::getInstance()->isCanRequest(1));
    AdWorthRequestController::destroyInstance();
    // The last level and time are kept in the instance, so a new one may send at any level.
    EXPECT_TRUE(AdWorthRequestController::getInstance()->isCanRequest(1));
}

TEST_F(AdWorthRequestControllerTest, APriceOfFacebookHasANeighbourAmongTheUnits) {
    AdWorthUtils* const worth = AdWorthUtils::getInstance();
    worth->setEcpmForAdKey("smaato inter", 2);
    worth->setEcpmForAdKey("pangle", 3);
    AdBidder* const bidder =
        AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, "facebook", "bidder");
    std::vector<std::string> neighbours;
    for (const float price : {2, 3, 4}) {
        bidder->nativeCallbackOnPriceReady(price);
        neighbours.push_back(worth->getAdKeyPriceLessThanBidder("bidder"));
    }
    // The neighbour is the unit with the highest price that is really below the bid. At 2 there is
    // none, since "smaato inter" costs just as much, and the bidder's own key comes back. At 3 it
    // is "smaato inter" with 2, at 4 "pangle" with 3.
    EXPECT_THAT(neighbours, ElementsAre("bidder", "smaato inter", "pangle"));
    EXPECT_EQ(worth->getAdKeyPriceLessThanBidder("pangle"), "pangle") << "It does not bid.";
}

}  // namespace
}  // namespace ad
