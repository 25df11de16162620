/*
 * Drives server-side bidding from the collecting of tokens to the loading of the winning ad,
 * against an HTTP server that runs inside the test. A test makes bidders with scripted tokens,
 * starts the preloader, lets the engine's time pass, and then looks at the requests that the
 * server got and at the calls that the ad layer recorded. Some tests leave out the request and
 * hand a reply straight to readReply(). Bidders and preloader are reached through getInstance(),
 * so helpers and tests work on the same objects without passing them around.
 */
#include <gmock/gmock.h>
#include <zlib.h>

#include <map>
#include <memory>

#include "engine/app/Director.h"
#include "engine/base/Md5.h"
#include "engine/schedule/Scheduler.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AsyncPost.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/GBidRequestIdentifierGenerator.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using namespace std::chrono_literals;

namespace ad {
namespace {

/// An app with a bidding service on this machine.
class AdServerBidTest : public AdTest {
protected:
    // The members are initialised before this body runs, so the service is already listening and
    // url() can go into the settings. A request goes to the path with the project id appended,
    // /v1/bid/candy, and the letters x, y and z enclose the user id and the time in the text that
    // is hashed for "validation".
    AdServerBidTest() {
        assets.write("app.txt", "version = 3\n[s2s_bidding]\norv_server_host = " + service->url() +
                                    "\ns2s_bidding_path = /v1/bid\nfirebase_project_id = candy\n"
                                    "validation_letters = xyz\n");
    }

    /// Makes a bidder whose network gives the token "KEY token".
    AdBidder* makeBidder(AdShowType showType, const std::string& platform, const std::string& key) {
        // The token is set before the bidder exists, so no request can find the network without
        // it. Tests that need another answer change ads.networks[key] afterwards.
        ads.networks[key].token = key + " token";
        return AdBidderFactory::getInstance()->getOrCreateAdapter(showType, platform, key);
    }

    /// Makes the bidders of interstitials, among which an auction will choose.
    void makeInterstitials(const std::map<std::string, std::string>& platformsByKey) {
        // The map is keyed by unit because several units may belong to one platform. They are
        // regrouped here, so "loser" and "empty" of amazon end up in one list, in the order of
        // their keys.
        AdBidders bidders;
        for (const auto& [key, platform] : platformsByKey)
            bidders[platform].push_back(makeBidder(AdShowType::interstitial, platform, key));
        AdPreloader::create(AdPreloaderType::parallel, AdShowType::interstitial, {}, bidders);
    }

    // The bidder must have been made before, as the result of the lookup is dereferenced without a
    // check.
    static AdBidder& bidder(const std::string& key) {
        return *AdBidderFactory::getInstance()->getBidder(key);
    }

    /// Sets the results in all further replies of the service, which compresses them.
    void reply(const std::string& results) const {
        const std::string text = R"({"results":)" + results + "}";
        // compressBound() gives the largest size that the packed text can have. compress() then
        // overwrites it with the real size, and the string is cut to that, or the body would end
        // in zero bytes. The zlib format that compress() writes is what HTTP calls "deflate".
        uLongf size = compressBound(text.size());
        std::string packed(size, 0);
        compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
                 text.size());
        packed.resize(size);
        service->answer({.body = packed, .headers = {"Content-Encoding: deflate"}});
    }

    /// Waits for the request with this number, counted from 1, and for its answer. Only after that, the next
    /// step is scheduled.
    Json request(size_t number) {
        // The arrival of a request alone is not enough, because the client handles the answer
        // later. A running call in the scheduler shows that the next step is planned, and only
        // then may a test move the time forward with pass().
        const engine::Scheduler& scheduler = *engine::Director::getInstance()->getScheduler();
        EXPECT_TRUE(engine.stepUntil(
            [&] { return service->requests().size() >= number && scheduler.countRunningCalls() > 0; }));
        Json body;
        // EXPECT_TRUE does not end the function when the wait fails, so at() is used, which throws
        // instead of reading past the end.
        parseJsonText(service->requests().at(number - 1).body, &body);
        return body;
    }

    /// Returns the units in a request, by their keys.
    static std::vector<std::string> unitsIn(const Json& request) {
        // Units of Google come first and those of Amazon after them, whatever the order in which
        // they were made. The units of Facebook are in "meta_placements" and are not listed here.
        std::vector<std::string> keys;
        for (const Json& point : jsonArray(request, "google_bid_points"))
            keys.push_back(jsonString(jsonAt(jsonAt(point, "imp"), size_t{0}), "tagid"));
        for (const Json& point : jsonArray(request, "amazon_bid_points"))
            keys.push_back(jsonString(point, "placement_id"));
        return keys;
    }

    // The service is declared after the assets and held by pointer, so that a test can destroy it
    // and start another one on the same port.
    TestAssets assets;
    std::unique_ptr<HttpServer> service = std::make_unique<HttpServer>();
    AdServerBidPreloader& preloader = *AdServerBidPreloader::getInstance();
};

// Makes units of three networks and compares the complete request as text, so the order of the
// keys and the form of the numbers count too.
TEST_F(AdServerBidTest, OneRequestHasTheTokensOfAllNetworks) {
    AdConfig::_facebookAppId = "app";
    ads.answer("getHttpUserAgent", std::string("Phone/1"));
    makeBidder(AdShowType::banner, "admob", "g1");
    makeBidder(AdShowType::video, "admob", "g2");
    makeBidder(AdShowType::banner, "amazon", "a1");
    makeBidder(AdShowType::interstitial, "amazon", "a2");
    makeBidder(AdShowType::video, "facebook", "f1");
    preloader.startRequest();
    // Only the wait matters here. The parsed body is dropped, since the text itself is compared
    // below.
    request(1);

    const HttpServer::Request request = service->requests()[0];
    EXPECT_EQ(request.method + request.path, "POST/v1/bid/candy");
    EXPECT_EQ(request.header("Content-Type"), "application/json");
    EXPECT_EQ(request.header("Accept-Encoding"), "deflate, gzip");
    const std::string user = TorvexFile::getInstance()->getRandomUUID();
    // The hashed text is the letters of the settings around the user id and the timestamp of the
    // request, which also appears in the body as "timestamp".
    const std::string proof = "x" + user + "y1700049600z";
    // Google and Amazon have one token for each unit, while Facebook has a single "buyer_uid"
    // beside its list of placements. Banners carry their size, 320 by 50, whereas the video unit
    // of Google has just its "tagid". The prices of the three show types are 0, as nothing has
    // been bid yet.
    EXPECT_EQ(
        request.body,
        R"({"amazon_bid_points":[)"
        R"({"encoded_price_points":"a1 token","placement_id":"a1","slot_size":"320x50"},)"
        R"({"encoded_price_points":"a2 token","placement_id":"a2","slot_size":"Interstitial"}],)"
        R"("api_version":301,"banner_platform":"","banner_price":0,"bundle":"com.brisvale.test",)"
        R"("bundle_version":"12","google_bid_points":[)"
        R"({"ad_type":4,"ext":{"gdem_signals":"g1 token"},"id":")" +
            GBidRequestIdentifierGenerator::getPoolIDentifier(AdShowType::banner) +
            R"(","imp":[{"banner":{"h":50,"w":320},"tagid":"g1"}],"isReuseInPool":true,"points_index":0,)"
            R"("repeated_request":false,"test":0,"timestamp_gen":1700049600,"timing":9},)"
            R"({"ad_type":3,"ext":{"gdem_signals":"g2 token"},"id":")" +
            GBidRequestIdentifierGenerator::getPoolIDentifier(AdShowType::video) +
            R"(","imp":[{"tagid":"g2"}],"isReuseInPool":true,"points_index":0,)"
            R"("repeated_request":false,"test":0,"timestamp_gen":1700049600,"timing":9}],)"
            R"("inter_platform":"","inter_price":0,"meta_placements":{"app_id":"app","buyer_uid":"f1 token",)"
            R"("coppa":0,"dnt":0,"ifa":"","placement_info":[)"
            R"({"ad_format":"rewarded_video","meta_bound_price":0,"placement_id":"f1",)"
            R"("repeated_request":false}]},"project_id":"candy","request_index":0,"rv_platform":"",)"
            R"("rv_price":0,"timestamp":1700049600,"timing_type":0,"ua":"Phone/1","user_id":")" +
            user + R"(","user_reg_timestamp":1700049600,"validation":")" +
            engine::md5(proof.data(), proof.size()) + R"("})");
}

// The highest number does not win here: "f" bids 3 with a ratio of 0.5, which makes 1.5, and so
// loses to "g" with 2. The bids of 50 do not count because of their status, and entries that name
// no known unit or are no objects are passed over.
TEST_F(AdServerBidTest, TheReplyDecidesWhichAdIsLoaded) {
    makeInterstitials({{"g", "admob"}, {"f", "facebook"}, {"loser", "amazon"}, {"empty", "amazon"}});
    const std::string notice =
        service->url("/loss?price=${AUCTION_PRICE}&reason=${AUCTION_LOSS}&again=${AUCTION_LOSS}");
    reply(R"([{"placement_id":"nobody","bid_price":99}, {}, 7,
        {"placement_id":"loser","status":"lose","bid_price":50},
        {"placement_id":"empty","status":"no_fill","bid_price":50},
        {"placement_id":"f","status":"win","bid_price":3,"price_ratio":0.5,"bid_lurl":")" +
          notice + R"("},
        {"placement_id":"g","bid_price":2,"bid_adm":"<ad>"}])");
    preloader.startRequest();
    // The first request asks for bids, and the second is the loss notice of "f", which goes to the
    // same server.
    EXPECT_TRUE(engine.stepUntil([&] { return service->requests().size() == 2; }));
    EXPECT_EQ(service->requests()[1].path, "/loss");
    // The loser is told the price of the winner, 2, and not its own. Only the first
    // ${AUCTION_LOSS} is replaced, and the second one stays as it is.
    EXPECT_EQ(service->requests()[1].query, "price=2.000000&reason=102&again=${AUCTION_LOSS}");

    pass(1s);
    const auto loads = ads.callsOf("preload");
    // Exactly one load shows that neither the losers nor the unknown unit were loaded. Its second
    // argument is the markup from "bid_adm".
    ASSERT_THAT(loads, SizeIs(1));
    EXPECT_EQ(std::get<std::string>(loads[0].arguments[0]), "g");
    EXPECT_EQ(std::get<std::string>(loads[0].arguments[1]), "<ad>");
    EXPECT_TRUE(bidder("g").isCanShow());
}

// A reply gives two events in a fixed order: first the reply as a whole, then the success of the
// bid in it.
TEST_F(AdServerBidTest, TheReplyIsReportedBeforeItsAuctions) {
    assets.write("sdk_event.json",
                 R"({"activated": {"ANA_kGBidOrvServerResponse": true, "ABBiddingSuccess": true}})");
    orvAnalytics::OrvGoogleAnalytics::getInstance();
    // Calls made up to here are dropped, so that just the events of the reply are counted below.
    ads.forgetCalls();
    makeInterstitials({{"unit", "admob"}});
    preloader.readReply(R"({"results":[{"placement_id":"unit"}, {}]})", 3);
    const auto events = ads.callsOf("SendGoogleAnalyticsEventLog");
    // The second argument of readReply() comes back as "elapsed". The empty object counts in
    // "results_count" although it names no unit, which is why there are 2 results but one success.
    ASSERT_THAT(events, SizeIs(2));
    EXPECT_EQ(std::get<std::string>(events[0].arguments[0]), "ANA_kGBidOrvServerResponse");
    EXPECT_THAT(std::get<std::string>(events[0].arguments[1]),
                testing::AllOf(HasSubstr(R"("code":200)"), HasSubstr(R"("elapsed":3)"),
                               HasSubstr(R"("results_count":2)")));
    EXPECT_EQ(std::get<std::string>(events[1].arguments[0]), "ABBiddingSuccess");
}

// Each network has its own way to learn of a win. The same URL with three macros goes to all of
// them, which shows which macros each one fills in.
TEST_F(AdServerBidTest, NetworksAreToldThatTheirBidHasWon) {
    const std::string macros = "?min=${AUCTION_MIN_TO_WIN}&price=${AUCTION_PRICE}&phase=${PHASE}";
    for (const char* platform : {"admob", "facebook", "amazon"}) {
        AdBidder* const winner = makeBidder(AdShowType::interstitial, platform, platform);
        preloader.readReply(R"({"results":[{"placement_id":")" + std::string(platform) +
                                R"(","bid_price":2.5,"bid_nurl":")" +
                                service->url(std::string("/") + platform) + macros + R"("}]})",
                            0);
        // The argument is the price that would have been enough to win, 1.25, while the bid itself
        // was 2.5. Admob reports the first number and Facebook the second.
        winner->auctionWin(1.25F);
        winner->notifyWin();
    }
    EXPECT_TRUE(engine.stepUntil([&] { return service->requests().size() == 2; }));
    // Kept by path, the notices can be compared in whatever order they arrive.
    std::map<std::string, std::string> notices;
    for (const HttpServer::Request& request : service->requests())
        notices[request.path] = request.query;
    EXPECT_EQ(notices["/admob"], "min=1.250000&price=${AUCTION_PRICE}&phase=${PHASE}");
    EXPECT_EQ(notices["/facebook"], "min=${AUCTION_MIN_TO_WIN}&price=2.500000&phase=auction");
    // Amazon is told through a call of the ad layer and not through the URL.
    EXPECT_THAT(takeCalls("bidNotifyWin"), ElementsAre("amazon"));
}

// Covers the counters in a request: its index, what caused it, and for each Google unit whether it
// was asked for before and at which moment.
TEST_F(AdServerBidTest, RequestsTellWhatHappenedSinceTheLastShow) {
    makeBidder(AdShowType::banner, "admob", "banner");
    makeBidder(AdShowType::interstitial, "admob", "inter");
    // Makes a short text such as "0 0 first 9 first 9": the request index, the timing type, and
    // then a pair of words for each Google unit.
    const auto told = [this](size_t number) {
        const Json body = request(number);
        std::string text = std::to_string(jsonInt(body, "request_index")) + " " +
                           std::to_string(jsonInt(body, "timing_type"));
        for (const Json& point : jsonArray(body, "google_bid_points"))
            text += (jsonBool(point, "repeated_request") ? " repeated " : " first ") +
                    std::to_string(jsonInt(point, "timing"));
        return text;
    };
    preloader.startRequest();
    EXPECT_EQ(told(1), "0 0 first 9 first 9");
    pass(21s);
    // No ad was shown in the 21 seconds, so the same units are asked for again and count as
    // repeated.
    EXPECT_EQ(told(2), "1 1 repeated 10 repeated 10");
    preloader.notifyAdShow(AdShowType::banner);
    preloader.notifyAdShow(AdShowType::interstitial);
    // After the shows both units count as new again. Two notices in a row lead to one request that
    // holds both units.
    EXPECT_EQ(told(3), "2 0 first 3 first 3");
    // The stored number is the index that the next request will have, after the indices 0, 1 and
    // 2.
    EXPECT_EQ(TorvexPlatform::getIntForKey("OrvGoogleBidRequestIdx", 0), 3);
}

// A failed request is repeated after pauses that double, from 2 to 32 seconds, which makes six
// requests in 62 seconds. Then the service is left alone for a longer time before a new request is
// made.
TEST_F(AdServerBidTest, AFailedRequestIsSentAgainSomeTimes) {
    makeBidder(AdShowType::interstitial, "amazon", "unit");
    // The body would be a valid win, but with status 500 it must not be read. The bidder is still
    // idle after the last repeat.
    service->answer({.status = 500, .body = R"({"results":[{"placement_id":"unit"}]})"});
    preloader.startRequest();
    const Json first = request(1);
    size_t sent = 1;
    for (const auto delay : {2s, 4s, 8s, 16s, 32s}) {
        // One second before the end of the pause nothing may have been sent, and one second later
        // the next request is there. So the length of each pause is checked from both sides.
        pass(delay - 1s);
        EXPECT_THAT(service->requests(), SizeIs(sent)) << delay.count();
        pass(1s);
        // The whole body is compared, so a repeat keeps the index and the timestamp of the first
        // request.
        EXPECT_EQ(request(++sent), first);
    }
    EXPECT_EQ(bidder("unit").getState(), AdBidderState::idle);
    pass(35s);
    EXPECT_THAT(service->requests(), SizeIs(sent)) << "The service is left alone.";
    pass(30s);
    // The repeats did not use up an index: the six requests before had 0, and this one has 1.
    EXPECT_EQ(request(++sent)["request_index"], 1) << "This is a new one.";
    pass(60s);
    EXPECT_THAT(service->requests(), SizeIs(sent)) << "It is sent only once, and the pause is longer.";
    // Ends the long pause at once, so that the usual 21 seconds are enough for the next request.
    RetryPause::endAll();
    pass(21s);
    EXPECT_EQ(request(++sent)["request_index"], 2) << "The player has come back to the game.";
}

// While an answer is outstanding, no other request may start, even if an ad is shown. Once the
// connection breaks, the same body is sent again.
TEST_F(AdServerBidTest, AServiceThatHangsGetsNoSecondRequest) {
    makeBidder(AdShowType::interstitial, "amazon", "unit");
    service->answer({.delay = HttpServer::forever});
    preloader.startRequest();
    EXPECT_TRUE(engine.stepUntil([&] { return service->requests().size() == 1; }));
    const std::string body = service->requests()[0].body;
    preloader.notifyAdShow(AdShowType::interstitial);
    pass(60s);
    EXPECT_THAT(service->requests(), SizeIs(1));

    const std::string url = service->url();
    // The old server has to be gone before the new one is made, or the port would still be in use.
    // The port is the number after the last colon of the URL.
    service.reset();
    service = std::make_unique<HttpServer>(std::stoi(url.substr(url.rfind(':') + 1)));
    EXPECT_TRUE(engine.stepUntil([&] { return !service->requests().empty(); }));
    EXPECT_EQ(service->requests()[0].body, body);
}

// Tokens are awaited for about 40 seconds, counted from the start. Then the request goes out with
// the units that have one.
TEST_F(AdServerBidTest, AUnitWithoutATokenHoldsNobodyUp) {
    makeBidder(AdShowType::interstitial, "amazon", "a");
    makeBidder(AdShowType::interstitial, "admob", "silent");
    makeBidder(AdShowType::interstitial, "admob", "without token");
    makeBidder(AdShowType::video, "admob", "forbidden");
    ads.networks["silent"].answers = false;
    ads.networks["without token"].token = "";
    assets.write("ad_rule.json", R"({"version": "1",
        "groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
        "ruleSet": {"set": {"StopPreload": {"adId": ["forbidden"]}}}})");
    preloader.startRequest();
    pass(30s);
    // A further silent unit and a show after 30 seconds do not extend the wait: nothing is sent
    // after 39 seconds, but the request is there after 41.
    makeBidder(AdShowType::interstitial, "admob", "silent, too");
    ads.networks["silent, too"].answers = false;
    preloader.notifyAdShow(AdShowType::interstitial);
    pass(9s);
    EXPECT_THAT(service->requests(), IsEmpty());
    const LogCapture log;
    pass(2s);
    EXPECT_THAT(unitsIn(request(1)), ElementsAre("a"));
    EXPECT_THAT(log.text(), HasSubstr("The network of the unit \"silent\" of admob has sent no token"));

    // A token that comes after the request has left is not kept for the next one. The second
    // request asks again and has "silent token".
    bidder("silent").gotServerBidToken("too late");
    ads.networks["silent"].answers = true;
    // An empty token is an answer as well, so nobody has to wait for this unit, but it is left out
    // of the request.
    ads.networks["silent, too"].token = "";
    ads.networks["silent, too"].answers = true;
    pass(21s);
    const Json second = request(2);
    EXPECT_THAT(unitsIn(second), ElementsAre("silent", "a"));
    EXPECT_EQ(second["google_bid_points"][0]["ext"]["gdem_signals"], "silent token");
}

// The token collected at the start is not sent after the connection was lost. The first request to
// arrive has the token that the network gives afterwards, "new" instead of "unit token".
TEST_F(AdServerBidTest, TokensAreNotKeptWhileThereIsNoNetwork) {
    makeBidder(AdShowType::interstitial, "amazon", "unit");
    preloader.startRequest();
    ads.answer("isNetworkAvailable", false);
    pass(5s);
    ads.answer("isNetworkAvailable", true);
    ads.networks["unit"].token = "new";
    pass(16s);
    const Json points = request(1)["amazon_bid_points"];
    ASSERT_THAT(points, SizeIs(1));
    EXPECT_EQ(points[0]["encoded_price_points"], "new");
}

// The second unit is added after the first request, and still the token of "a" is sent for both.
// The network is asked for a token just once in the two requests.
TEST_F(AdServerBidTest, UnitsOfFacebookShareOneToken) {
    makeBidder(AdShowType::interstitial, "facebook", "a");
    preloader.startRequest();
    EXPECT_EQ(request(1)["meta_placements"]["buyer_uid"], "a token");
    makeBidder(AdShowType::video, "facebook", "b");
    pass(21s);
    const Json placements = request(2)["meta_placements"];
    EXPECT_EQ(placements["buyer_uid"], "a token");
    EXPECT_THAT(placements["placement_info"], SizeIs(2));
    EXPECT_THAT(takeCalls("notifyAddRequestTiming"), ElementsAre("a"));
}

// A later reply has neither a ratio nor markup. If the ratio of 0.5 were kept, the price would be
// 1.5 and not 3, and the load would get "<old>" instead of an empty text.
TEST_F(AdServerBidTest, NothingOfAnEarlierBidIsKept) {
    AdBidder* const unit = makeBidder(AdShowType::interstitial, "facebook", "unit");
    preloader.readReply(
        R"({"results":[{"placement_id":"unit","bid_price":2,"price_ratio":0.5,"bid_adm":"<old>"}]})", 0);
    EXPECT_EQ(unit->getConvertedPrice(), 1);
    preloader.readReply(R"({"results":[{"placement_id":"unit","bid_price":3}]})", 0);
    EXPECT_EQ(unit->getConvertedPrice(), 3);
    unit->preloadAd(&listener);
    pass(1s);
    EXPECT_EQ(std::get<std::string>(ads.callsOf("preload").at(0).arguments.at(1)), "");
}

// Unlike an interstitial, a banner that is on the screen does not hold back the load of its
// successor.
TEST_F(AdServerBidTest, ABannerOnTheScreenLoadsTheNextOne) {
    AdPreloader::create(AdPreloaderType::parallel, AdShowType::banner, {},
                        {{"admob", {makeBidder(AdShowType::banner, "admob", "unit")}}});
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    preloader.readReply(R"({"results":[{"placement_id":"unit","bid_price":2}]})", 0);
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("unit"));
}

// While one of the interstitials is shown, a reply loads nothing, not even the other unit. The
// same reply after the closing loads the one with the higher bid.
TEST_F(AdServerBidTest, AUnitOnTheScreenLoadsNoNewAd) {
    makeInterstitials({{"shown", "admob"}, {"other", "admob"}});
    FakeAdLayer::report("shown", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    const std::string reply =
        R"({"results":[{"placement_id":"shown","bid_price":2},{"placement_id":"other"}]})";
    preloader.readReply(reply, 0);
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
    FakeAdLayer::report("shown", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    preloader.readReply(reply, 0);
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("shown"));
}

TEST_F(AdServerBidTest, OthersMayPostToo) {
    reply("[]");
    // The reply may be ignored by passing no callback. The wait that follows makes sure that this
    // request does not mix with the next one.
    asyncPost(service->url(), "path", "nobody waits for the reply", nullptr);
    ASSERT_TRUE(engine.stepUntil([&] { return service->requests().size() == 1; }));
    std::string answer;
    asyncPost(service->url(), "path", "{}",
              [&](const engine::HttpResponse& response) { answer = response.body; });
    // The callback writes to a local variable, so the test waits until it has run. The body
    // arrives unpacked, though the service sent it compressed.
    ASSERT_TRUE(engine.stepUntil([&] { return !answer.empty(); }));
    EXPECT_EQ(answer, R"({"results":[]})");
}

TEST_F(AdServerBidTest, TheServiceNeedsOnlyAHost) {
    const std::string url = service->url();
    assets.write("app.txt", "version = 3\n[s2s_bidding]\norv_server_host = " +
                                url.substr(std::string("http://").size()) + "\n");
    makeBidder(AdShowType::interstitial, "amazon", "unit");
    preloader.startRequest();
    request(1);
    EXPECT_EQ(service->requests()[0].path, "/");
}

// Without a host no tokens are collected, neither at the start nor after a failed show, which
// would otherwise cause work for the networks.
TEST_F(AdServerBidTest, WithoutAServiceNobodyIsAskedForTokens) {
    assets.write("app.txt", "version = 3\n");
    makeBidder(AdShowType::interstitial, "admob", "unit");
    preloader.startRequest();
    preloader.notifyAdShowFailed(AdShowType::interstitial);
    pass(30s);
    EXPECT_THAT(takeCalls("notifyAddRequestTiming"), IsEmpty());
}

}  // namespace
}  // namespace ad
