/*
 * Runs whole preload passes of AdPreloader, in which pools load their units while bidders are
 * asked for prices and an auction picks the one to load. The three types differ in what the
 * bidders and the auction wait for. A test sets up fake networks, pools and bidders, calls
 * preloadAllAd() and lets time pass; the recorded calls then tell the story: "bidQueryPrice" means
 * that a bidder was asked, and "preload" on a bidder means that it has won. Other tests cover what
 * holds a pass back, such as memory, network and rules, and what a pass counts and reports.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"

#include <gmock/gmock.h>

#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

constexpr AdShowType interstitial = AdShowType::interstitial;

class AdPreloaderTest : public AdTest {
protected:
    // The timing decides whether a pass starts the pool: "Auto" lets it, "Manual" does not.
    static std::shared_ptr<AdPool> makePool(AdShowType showType, const std::string& name,
                                            const std::vector<std::string>& keys,
                                            const char* timing = "Auto") {
        return std::make_shared<AdPool>(showType, name, keys, "Static", timing);
    }

    static AdBidder* makeBidder(AdShowType showType, const std::string& platform, const std::string& key) {
        return AdBidderFactory::getInstance()->getOrCreateAdapter(showType, platform, key);
    }

    // Searches the recorded calls without removing them, unlike takeCalls(), so a test can ask the
    // same question again at a later stage. The unit's key is the first argument of the methods
    // asked about here.
    bool wasAsked(const std::string& method, const std::string& key) const {
        for (const auto& call : ads.callsOf(method))
            if (std::get<std::string>(call.arguments[0]) == key)
                return true;
        return false;
    }

    TestAssets assets;
};

TEST_F(AdPreloaderTest, TheTypesWaitForDifferentThings) {
    // The last two columns name the stage at which the event is first seen. The serial type does
    // nothing about bidders until each pool is done. The parallel type waits for no pool. The
    // third asks the bidders at once but holds the auction back until the pool of AdMob is done.
    struct {
        AdPreloaderType type;
        AdShowType showType;
        const char* bidderIsAskedAfter;
        const char* auctionIsHeldAfter;
    } const cases[] = {
        {AdPreloaderType::serial, AdShowType::banner, "all pools", "all pools"},
        {AdPreloaderType::parallel, AdShowType::interstitial, "the start", "the start"},
        {AdPreloaderType::parallelAndAuctionByAdmob, AdShowType::video, "the start", "the pool of AdMob"},
    };
    for (const auto& test : cases) {
        const std::string name = getAdshowTypeString(test.showType);
        // The show type is part of each key, so that calls from an earlier case are not taken for
        // those of a later one.
        const std::string admob = name + "-admob", fyber = name + "-fyber", bidder = name + "-bidder";
        // Both pools stay unanswered until the test reports an ad for them, which puts the end of
        // each pool at a known stage.
        ads.networks[admob].answers = ads.networks[fyber].answers = false;
        ads.networks[bidder].price = 3;
        AdPreloader::create(test.type, test.showType,
                            {{"admob", makePool(test.showType, "admob", {admob})},
                             {"fyber", makePool(test.showType, "fyber", {fyber})}},
                            {{"pangle", {makeBidder(test.showType, "pangle", bidder)}}})
            ->preloadAllAd();

        std::string asked, held;
        // Notes the stage only if none was noted before, so asked and held keep the first stage at
        // which the call was seen. Five seconds give a price query and the auction time to happen.
        const auto watch = [&](const char* stage) {
            pass(5s);
            if (asked.empty() && wasAsked("bidQueryPrice", bidder))
                asked = stage;
            if (held.empty() && wasAsked("preload", bidder))
                held = stage;
        };
        watch("the start");
        FakeAdLayer::report(admob, &AdAdapter::sdkCallbackOnAdLoaded);
        watch("the pool of AdMob");
        FakeAdLayer::report(fyber, &AdAdapter::sdkCallbackOnAdLoaded);
        watch("all pools");
        EXPECT_EQ(asked, test.bidderIsAskedAfter) << name;
        EXPECT_EQ(held, test.auctionIsHeldAfter) << name;
    }
}

TEST_F(AdPreloaderTest, APassWithNothingToLoadAsksTheBiddersAtOnce) {
    ads.networks["bidder"].price = 3;
    // "Manual" keeps the only pool out of the pass. The serial type waits for its pools, and with
    // none started no end of a pool would ever set the bidders going.
    AdPreloader::create(AdPreloaderType::serial, interstitial,
                        {{"fyber", makePool(interstitial, "fyber", {"manual"}, "Manual")}},
                        {{"pangle", {makeBidder(interstitial, "pangle", "bidder")}}})
        ->preloadAllAd();
    pass(5s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("bidder"));
}

// The pool once waited for the bid to fail, which the bidding service never tells.
TEST_F(AdPreloaderTest, WhereAdmobBidsItsPoolIsLoadedAsWell) {
    const std::pair<AdPreloaderType, AdShowType> cases[] = {
        {AdPreloaderType::serial, AdShowType::banner},
        {AdPreloaderType::parallel, AdShowType::interstitial},
        {AdPreloaderType::parallelAndAuctionByAdmob, AdShowType::video},
    };
    for (const auto& [type, showType] : cases) {
        const std::string name = getAdshowTypeString(showType);
        ads.networks[name + "-admob"].seconds = 2;  // Its pool is the last to finish.
        // The bidder of AdMob gets no price in this test, so the 3 of the other bidder wins. The
        // pass must get that far although AdMob both bids and has a pool.
        ads.networks[name + "-bidder"].price = 3;
        AdPreloader::create(type, showType,
                            {{"admob", makePool(showType, "admob", {name + "-admob"})},
                             {"fyber", makePool(showType, "fyber", {name + "-fyber"})}},
                            {{"admob", {makeBidder(showType, "admob", name + "-admob-bidder")}},
                             {"pangle", {makeBidder(showType, "pangle", name + "-bidder")}}})
            ->preloadAllAd();
        pass(5s);
        EXPECT_TRUE(wasAsked("preload", name + "-fyber")) << name;
        EXPECT_TRUE(wasAsked("preload", name + "-admob")) << name;
        EXPECT_TRUE(wasAsked("preload", name + "-bidder")) << name << ": It has won the auction.";
    }
}

TEST_F(AdPreloaderTest, TheThirdTypeLoadsNothingWhileMemoryIsShort) {
    AdPreloader* const preloader =
        AdPreloader::create(AdPreloaderType::parallelAndAuctionByAdmob, interstitial,
                            {{"fyber", makePool(interstitial, "fyber", {"unit"})}}, {});
    ads.answer("getAvailableMemory", 100);
    preloader->preloadAllAd();
    pass(5s);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
    // The same preloader is used again: a pass refused for lack of memory must not leave it marked
    // as busy.
    ads.answer("getAvailableMemory", 10000);
    preloader->preloadAllAd();
    pass(5s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("unit"));
}

TEST_F(AdPreloaderTest, WithoutANetworkAPassWaits) {
    AdPreloader* const preloader = AdPreloader::create(
        AdPreloaderType::parallel, interstitial, {{"fyber", makePool(interstitial, "fyber", {"unit"})}}, {});
    ads.answer("isNetworkAvailable", false);
    preloader->firstPreloadAllPool();
    pass(8s);
    preloader->preloadAllAd();
    // The network stays away for the whole test, so the wait must end by itself. Nothing is loaded
    // up to 178 seconds after the first request, and the unit is asked by 188 seconds. It is asked
    // once, although two passes were requested.
    pass(170s);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
    pass(10s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("unit"));
}

TEST_F(AdPreloaderTest, TheRulesMayForbidPassesOrSomeBidders) {
    assets.write("ad_rule.json", R"({"groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
        "ruleSet": {"set": {"StopPreload": {"adShowType": ["VIDEO"], "adId": ["stopped"]}}}})");
    // The rule forbids all loading for videos, but for interstitials it stops one unit. The second
    // bidder is named after its show type, so a query made for videos would show up under another
    // key than "inter".
    for (const AdShowType showType : {AdShowType::video, interstitial}) {
        AdPreloader::create(AdPreloaderType::parallel, showType, {},
                            {{"pangle",
                              {makeBidder(showType, "pangle", "stopped"),
                               makeBidder(showType, "pangle", getAdshowTypeString(showType))}}})
            ->preloadAllAd();
    }
    pass(5s);
    EXPECT_THAT(takeCalls("bidQueryPrice"), ElementsAre("inter"));
}

// A price that was ready once waited for an auction that nobody started.
TEST_F(AdPreloaderTest, BiddersThatMayNotBeAskedDoNotHoldUpTheAuction) {
    assets.write("ad_rule.json", R"({"groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
        "ruleSet": {"set": {"StopPreload": {"adId": ["stopped"]}}}})");
    AdBidder* const bidder = makeBidder(interstitial, "pangle", "bidder");
    // With its price known, this bidder need not be asked, and the other one may not be. No answer
    // will arrive to set off the auction, so the pass has to start it by itself.
    bidder->nativeCallbackOnPriceReady(3);
    AdPreloader::create(AdPreloaderType::parallel, interstitial, {},
                        {{"pangle", {makeBidder(interstitial, "pangle", "stopped"), bidder}}})
        ->preloadAllAd();
    pass(5s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("bidder"));
}

TEST_F(AdPreloaderTest, PassesAreCountedAndReported) {
    // The count of passes goes on from the stored value, so the first pass here is number 8.
    settings.values["1_TorvexAdPreloadIdx"] = 7;
    assets.write("sdk_event.json", R"({"base_properties": ["none"],
        "activated": {"Ad_Request_Start": null, "CurrentAdPoolInfo": null}})");
    std::vector<std::string> keys;
    for (int i = 0; i < 16; i++) {
        keys.push_back("unit" + std::to_string(i));
        AdWorthUtils::getInstance()->setEcpmForAdKey(keys.back(), static_cast<float>(i));
    }
    AdPreloader* const preloader = AdPreloader::create(
        AdPreloaderType::parallel, interstitial, {{"fyber", makePool(interstitial, "fyber", keys)}}, {});
    // All units have ads before the pass begins, and the calls made until then are forgotten, so
    // the events below describe this one pass.
    for (const std::string& key : keys)
        FakeAdLayer::report(key, &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    ads.forgetCalls();
    preloader->preloadAllAd();
    pass(1s);
    std::map<std::string, Json> events;
    for (const auto& call : ads.callsOf("SendGoogleAnalyticsEventLog"))
        ASSERT_TRUE(parseJsonText(std::get<std::string>(call.arguments[1]),
                                  &events[std::get<std::string>(call.arguments[0])]));
    const Json& start = events["Ad_Request_Start"];
    // Each unit takes the 7 characters of "116_-1,". 14 of them make 98, and a 15th would make
    // 105, so the last 2 of the 16 units go into the next property. An entry is not split between
    // two.
    EXPECT_EQ(jsonString(start, "orvctm_loaded_ad_0").size(), 98U) << "A property holds 100 characters.";
    EXPECT_EQ(jsonString(start, "orvctm_loaded_ad_1"), "116_-1,116_-1,");
    EXPECT_EQ(jsonString(start, "orvctm_other_idx"),
              "8_1_" + std::to_string(StrategyConfigUtils::_sessionNum));
    const Json& pools = events["CurrentAdPoolInfo"];
    // The units are listed from the highest price down and the list stops after ten, from unit15
    // at index 0 to unit6 at index 9.
    EXPECT_EQ(jsonString(pools, "orvctm_ad_info_0"), "116;unit15;15.00");
    EXPECT_EQ(jsonString(pools, "orvctm_ad_info_9"), "116;unit6;6.00");
    EXPECT_FALSE(pools.contains("orvctm_ad_info_10"));

    preloader->preloadAllAd();
    preloader->preloadAllAd();
    // The first number goes on from the stored count, 7 + 3 = 10, while the second counts the
    // passes of this preloader. The stored value must follow, or numbers would be used twice after
    // a restart.
    EXPECT_EQ(preloader->getOtherIdx(), "10_3_" + std::to_string(StrategyConfigUtils::_sessionNum));
    EXPECT_EQ(preloader->getNowMaxPriceAd().price, 15);
    EXPECT_EQ(std::get<int>(settings.values["1_TorvexAdPreloadIdx"]), 10);
}

}  // namespace
}  // namespace ad
