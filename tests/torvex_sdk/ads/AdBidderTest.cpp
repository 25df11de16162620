/*
 * Follows a bidder through its states: it asks for a price, wins or loses, loads its ad, shows it
 * and may then bid again. The fake network answers by itself or, with `answers` switched off,
 * stays silent so that a test can send late or unexpected answers. `pass` lets time go by, which
 * brings up answers and time limits. The tests check the state, the number of price answers and
 * what the listener heard.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"

#include <gmock/gmock.h>

#include "tests/tools/LogCapture.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

using State = AdBidderState;

class AdBidderTest : public AdTest {
protected:
    // Gives the network its price before a test can ask for it.
    AdBidderTest() { ads.networks["unit"].price = 2.5F; }

    void requestPrice() {
        bidder.requestPrice([this] { priceAnswers++; });
    }

    // The bidder belongs to the factory, and the fixture just refers to it.
    AdBidder& bidder =
        *AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, "pangle", "unit");
    int priceAnswers = 0;
};

TEST_F(AdBidderTest, AWinnerLoadsAndShowsItsAd) {
    requestPrice();
    // A second request is refused while the first one is open.
    EXPECT_FALSE(bidder.isCanRequestPrice());
    pass(1s);
    EXPECT_EQ(priceAnswers, 1);
    EXPECT_EQ(bidder.getState(), State::priceReady);
    EXPECT_EQ(bidder.getPrice(), 2.5F);

    // The win must be reported before the ad is loaded. The price alone does not let it be shown.
    bidder.auctionWin(2);
    bidder.preloadAd(&listener);
    EXPECT_FALSE(bidder.isCanShow());
    pass(2s);
    EXPECT_THAT(listener.take(), ElementsAre("bidder finished"));
    EXPECT_TRUE(bidder.isCanShow());

    bidder.showAd(&listener);
    pass(1s);
    ads.click();
    ads.close();
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("shown", "clicked", "closed"));
    // Once the ad is closed, the bidder is free again and its old price is gone.
    EXPECT_TRUE(bidder.isCanRequestPrice());
    EXPECT_EQ(bidder.getRawPrice(), 0);
}

TEST_F(AdBidderTest, ALoserIsToldThePriceItHadToBeat) {
    requestPrice();
    pass(1s);
    bidder.auctionLoss(3);
    // The second loss must not reach the network, which gets one notice with the first price, 3.
    bidder.auctionLoss(4);
    const auto notices = ads.callsOf("bidNotifyLoss");
    ASSERT_EQ(notices.size(), 1U);
    EXPECT_EQ(std::get<float>(notices[0].arguments[1]), 3);
    EXPECT_TRUE(bidder.isCanRequestPrice());
}

TEST_F(AdBidderTest, WithoutAPriceItMayBeAskedAgain) {
    // Not a number has to be tried as well, because each comparison such as `price <= 0` is false
    // for it.
    for (const float price : {0.0F, -1.0F, std::nanf("")}) {
        // The network stays silent, so that the price sent by hand is the one answer to the
        // request.
        ads.networks["unit"].answers = false;
        requestPrice();
        bidder.nativeCallbackOnPriceReady(price);
        EXPECT_EQ(bidder.getState(), State::priceError) << price;
        EXPECT_EQ(bidder.getPrice(), 0);
        EXPECT_TRUE(bidder.isCanRequestPrice());
    }
    EXPECT_EQ(priceAnswers, 3);
}

TEST_F(AdBidderTest, APriceMayComeLateButIsReportedOnce) {
    ads.networks["unit"].answers = false;
    requestPrice();
    // The limit lies between 39 and 41 seconds. The caller is answered then, but the bidder stays
    // closed to requests because the price may still come.
    pass(39s);
    EXPECT_EQ(priceAnswers, 0);
    const LogCapture log;
    pass(2s);
    EXPECT_EQ(priceAnswers, 1);
    EXPECT_THAT(log.text(), HasSubstr("The network of the unit \"unit\" of pangle has sent no price"));
    EXPECT_FALSE(bidder.isCanRequestPrice());
    // The late price is taken over, but the caller has had its answer and is not called again.
    bidder.nativeCallbackOnPriceReady(1);
    EXPECT_EQ(bidder.getState(), State::priceReady);
    // The limit for a long silence must no longer apply once a price is there.
    pass(200s);
    EXPECT_EQ(bidder.getState(), State::priceReady);
    EXPECT_EQ(priceAnswers, 1);
}

TEST_F(AdBidderTest, AfterALongSilenceNobodyWaitsAnyMore) {
    ads.networks["unit"].answers = false;
    requestPrice();
    // Between 138 and 142 seconds the bidder gives up, drops the callback and can be asked again.
    pass(138s);
    EXPECT_THAT(takeCalls("destructCallback"), IsEmpty());
    pass(4s);
    EXPECT_THAT(takeCalls("destructCallback"), ElementsAre("unit"));
    EXPECT_TRUE(bidder.isCanRequestPrice());
}

TEST_F(AdBidderTest, AnAdMayComeLateButIsReportedOnce) {
    requestPrice();
    pass(1s);
    ads.networks["unit"].answers = false;
    bidder.preloadAd(&listener);
    pass(39s);
    EXPECT_THAT(listener.take(), IsEmpty());
    pass(2s);
    EXPECT_THAT(listener.take(), ElementsAre("bidder finished"));
    // The listener was told at the time limit that the bidder has finished. The late ad can be
    // shown, but causes no second report.
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    EXPECT_TRUE(bidder.isCanShow());
    EXPECT_THAT(listener.take(), IsEmpty());
}

// Such answers once took the state from a bidder that was busy, and its auction never ended.
TEST_F(AdBidderTest, AnswersThatNobodyWaitsForDoNotDisturbALoad) {
    requestPrice();
    pass(1s);
    ads.networks["unit"].answers = false;
    bidder.preloadAd(&listener);
    // None of these three reports belongs to a load: the state stays `preloading` and the price
    // stays 2.5 instead of 9.
    bidder.nativeCallbackOnPriceReady(9);
    bidder.nativeCallbackOnPriceError();
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdClosed);
    pass(10s);
    EXPECT_EQ(bidder.getState(), State::preloading);
    EXPECT_EQ(bidder.getPrice(), 2.5F);
    // With the 10 seconds before, 45 have passed, so the time limit has ended the load and the
    // listener is told once.
    pass(35s);
    EXPECT_THAT(listener.take(), ElementsAre("bidder finished"));
}

TEST_F(AdBidderTest, AnAdThatBecameTooOldIsForgotten) {
    requestPrice();
    pass(1s);
    bidder.preloadAd(&listener);
    pass(2s);
    // The ad was loaded and could be shown, but after 21 more minutes it counts as too old.
    engine.clock().advance(21min);
    EXPECT_FALSE(bidder.isCanShow());
    EXPECT_TRUE(bidder.isCanRequestPrice());
}

// The bidder once kept the lost ad until it would have been too old.
TEST_F(AdBidderTest, AnAdThatItsNetworkHasLostOrReplacesIsForgotten) {
    // The second round starts with a new price request, which works because the first one leaves
    // the bidder free.
    for (const auto report :
         {&AdAdapter::sdkCallbackChangeLoadedState2Failed, &AdAdapter::sdkCallbackOnAdStartLoading}) {
        requestPrice();
        pass(1s);
        bidder.preloadAd(&listener);
        pass(2s);
        EXPECT_TRUE(bidder.isCanShow());
        FakeAdLayer::report("unit", report);
        pass(1s);
        EXPECT_FALSE(bidder.isCanShow());
        EXPECT_TRUE(bidder.isCanRequestPrice());
    }
}

TEST_F(AdBidderTest, TheStatisticsRoundPricesOfFacebook) {
    // Declared before its bidder, which keeps a pointer to it.
    AdAdapter unit(AdType_Interstitial_Facebook_Bid, "facebook", "facebook");
    AdBidder facebook(&unit);
    facebook.nativeCallbackOnPriceReady(2.5F);
    // The statistics take the step 2.6, while the auction price stays 2.5. The pangle bidder below
    // reports its price unrounded.
    EXPECT_EQ(facebook.getStatisticPrice(), 2.6F);
    EXPECT_EQ(facebook.getPrice(), 2.5F);
    bidder.nativeCallbackOnPriceReady(2.5F);
    EXPECT_EQ(bidder.getStatisticPrice(), 2.5F);
}

TEST_F(AdBidderTest, TheFactoryKnowsWhichNetworksBid) {
    constexpr auto typeOf = &AdBidderFactory::adTypeForPlatform;
    EXPECT_EQ(typeOf(AdShowType::banner, "amazon"), 413);
    EXPECT_EQ(typeOf(AdShowType::interstitial, "pangle"), 112);
    EXPECT_EQ(typeOf(AdShowType::video, "applovin"), 320);
    // The kind of ad matters as well as the network: amazon bids for banners but not for videos.
    // 999 stands for a pair without a bidder.
    EXPECT_EQ(typeOf(AdShowType::video, "amazon"), 999);
    EXPECT_EQ(typeOf(AdShowType::video, "unity"), 999);
    EXPECT_EQ(AdBidderFactory::getInstance()->getBidder("unit"), &bidder);
    // A lookup by an unknown key gives null and creates no bidder.
    EXPECT_EQ(AdBidderFactory::getInstance()->getBidder("nobody"), nullptr);
}

}  // namespace
}  // namespace ad
