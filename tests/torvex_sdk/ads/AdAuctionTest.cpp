/*
 * Holds auctions between two bidders and the loaded units of a pool, and checks who wins and which
 * price each bidder is told. The prices go in through the callbacks that a network would use, then
 * the auction runs and the bidders note the outcome instead of informing a network. The fixture
 * keeps its bidders from one auction to the next, so a test can check how an earlier result
 * affects a later one.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdAuction.h"

#include <gmock/gmock.h>

#include <memory>

#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

constexpr AdShowType interstitial = AdShowType::interstitial;

/// Notes what its network is told about the auctions.
class RecordingBidder : public AdBidder {
public:
    RecordingBidder(const std::string& key, std::vector<std::string>* notes)
        : AdBidder(AdAdapterFactory::getInstance()->getOrCreateBidderAdapter(AdType_Interstitial_Pangle_Bid,
                                                                             key, "pangle")),
          notes_(notes) {}

private:
    void notifyWin(float price) override { note("wins", price); }
    void notifyLoss(float price) override { note("loses", price); }

    void note(const std::string& result, float price) {
        // The price is cut to a whole number, so a note reads "a wins 3".
        notes_->push_back(getAdAdapter()->getAdKey() + ' ' + result + ' ' +
                          std::to_string(static_cast<int>(price)));
    }

    std::vector<std::string>* notes_;
};

/// The units "u" and "v" of a pool compete with the bidders "a" and "b".
class AdAuctionTest : public AdTest {
protected:
    /// Holds an auction in which those with a price above 0 take part, and returns how it went.
    std::vector<std::string> hold(float a, float b, float u, float v = 0) {
        // A price of 0 leaves a bidder out, since it then gets no answer at all.
        for (const auto& [bidder, price] : {std::pair(&bidderA, a), std::pair(&bidderB, b)})
            if (price > 0)
                bidder->nativeCallbackOnPriceReady(price);
        for (const auto& [key, price] : {std::pair("u", u), std::pair("v", v)}) {
            // The worth is set for a price of 0 too, so that nothing remains from an earlier call.
            AdWorthUtils::getInstance()->setEcpmForAdKey(key, price);
            if (price > 0)
                FakeAdLayer::report(key, &AdAdapter::sdkCallbackOnAdLoaded);
        }
        // Lets the reports take effect before the auction. The notes are cleared after that, so
        // the result holds this auction alone.
        pass(1s);
        notes.clear();
        auction.doAuction();
        return notes;
    }

    /// Lets no unit of the bidders' network be shown below 6 dollars.
    void setFloor() {
        assets.write("ad_rule.json", R"({"groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
            "ruleSet": {"set": {"BoundPrice": [{"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": 6}],
                                                "target": {"adType": "AdType_Interstitial_Pangle_Bid"}}]}}})");
    }

    TestAssets assets;
    // Declared before the bidders, which keep a pointer to it.
    std::vector<std::string> notes;
    RecordingBidder bidderA{"a", &notes};
    RecordingBidder bidderB{"b", &notes};
    const AdPools pools{
        {"unity",
         std::make_shared<AdPool>(interstitial, "unity", std::vector<std::string>{"u", "v"}, "Static", "")}};
    // The auction points to the bidders, so it comes after them. "b" stands first in the list, so
    // a tie that "a" wins is not decided by this order.
    AdAuction auction{interstitial, pools, {{"pangle", {&bidderB, &bidderA}}}};
};

TEST_F(AdAuctionTest, TheBestBidderLoadsItsAd) {
    ads.networks["a"].seconds = 20;
    // The winner is told the best price it has beaten, the 3 of unit "u". The loser is told the
    // winning 5.
    EXPECT_THAT(hold(5, 2, 3), ElementsAre("a wins 3", "b loses 5"));
    EXPECT_THAT(hold(0, 4, 3), IsEmpty()) << "a is still loading.";
    pass(25s);
    EXPECT_TRUE(bidderA.isCanShow());
    EXPECT_THAT(hold(0, 4, 3), ElementsAre("b wins 3"));
}

TEST_F(AdAuctionTest, ABidderBelowItsFloorEndsTheAuctionWithoutAWinner) {
    setFloor();
    // The best bid of 5 lies below the floor of 6, so both lose and are told 6. In the next
    // auction, 7 clears it.
    EXPECT_THAT(hold(5, 2, 3), ElementsAre("a loses 6", "b loses 6"));
    EXPECT_THAT(hold(0, 7, 3), ElementsAre("b wins 3"));
}

TEST_F(AdAuctionTest, AgainstABetterUnitAllBiddersLose) {
    // A unit's 7 beats both bids, and the losers are told 0 instead of that price.
    EXPECT_THAT(hold(5, 2, 7), ElementsAre("a loses 0", "b loses 0"));
}

TEST_F(AdAuctionTest, AmongEqualPricesTheFirstKeyWins) {
    // The bidder also wins against a unit of the same price.
    EXPECT_THAT(hold(5, 5, 5), ElementsAre("a wins 5", "b loses 5"));
}

TEST_F(AdAuctionTest, WithoutAnyPriceNobodyWins) {
    EXPECT_THAT(hold(0, 0, 0), IsEmpty());
    // Without a rival there is no price to beat, so the winner is told 0.
    EXPECT_THAT(hold(1, 0, 0), ElementsAre("a wins 0"));
}

TEST_F(AdAuctionTest, KnowsWhatIsLoaded) {
    EXPECT_EQ(auction.getCurrentMaxLoadedAdPrice().price, 0);
    EXPECT_EQ(auction.getCurrentMaxLoadedAdPrice().platform, "");
    hold(4, 0, 3, 5);
    EXPECT_EQ(auction.getCurrentMaxLoadedAdPrice().price, 5);
    EXPECT_EQ(auction.getCurrentMaxLoadedAdPrice().platform, "unity");
    // There is one entry for each of the two loaded units.
    EXPECT_THAT(auction.getCurrentLoadedAdInfo(), ElementsAre("105_-1", "105_-1"));

    EXPECT_EQ(auction.getCurrentMaxReadyPriceWithPlatform("unity"), 5);
    EXPECT_EQ(auction.getCurrentMaxReadyPriceWithPlatform("pangle"), 0) << "Its bidder has lost.";
    // The 9 counts although the ad is not loaded yet.
    hold(9, 0, 3, 5);
    EXPECT_EQ(auction.getCurrentMaxReadyPriceWithPlatform("pangle"), 9) << "The winner loads its ad.";
}

TEST_F(AdAuctionTest, PricesAreRoundedToAFixedLadder) {
    // A step can lie above the price, as 2.6 for 2.5, or below it, as 0.09 for 0.1. A price of 0
    // still gets 0.03, and 1000 gets no more than 89.02.
    for (const auto& [price, step] : {std::pair(0.0F, 0.03F), {2.5F, 2.6F}, {0.1F, 0.09F}, {1000.0F, 89.02F}})
        EXPECT_EQ(AdAuction::getStatisticPrice(price), step) << price;
}

}  // namespace
}  // namespace ad
