/*
 * Shows ads through AdWorthUtils, the adapters' SDK callbacks and the display utilities, and
 * compares what is booked with the figures that went out. A show ends as a call of
 * sendOnAdShowEvent, which the fixture's `ads` records with its arguments, and as sums in
 * AdWorthDataUtils. The price comes from the unit's setting, from the call itself, from a bidder
 * or from a later callback, so several tests move the clock to decide which of them wins. The log
 * of encrypted prices goes to a local HTTP server.
 */
#include <gmock/gmock.h>

#include <limits>
#include <set>

#include "tests/tools/HttpServer.h"
#include "tests/torvex_sdk/ads/StartedAdsTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

using testing::ElementsAre;
using namespace std::chrono_literals;

namespace ad {
namespace {

/// What AdWorthUtils does with each ad that was shown.
class AdShowRecordTest : public AdTest {
protected:
    // Members are constructed before this body runs, so the server already has its address when
    // the file is written. The ad log has to point there, because the last test of this fixture
    // reads the request from that server.
    AdShowRecordTest() { assets.write("app.txt", "version = 3\n[server]\nad_log = " + server.url() + "\n"); }

    static AdWorthUtils* worth() { return AdWorthUtils::getInstance(); }

    /// Makes a unit whose ads are worth 2 dollars.
    static AdAdapter* makeUnit(const std::string& platform) {
        // A test that wants another price has to set it after makeUnit, since this line would
        // overwrite it.
        worth()->setEcpmForAdKey("unit", 2);
        return AdAdapterFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, "unit",
                                                                   platform);
    }

    /// Returns the values at which ads were recorded since the last time.
    std::vector<float> takeValues() {
        // The fourth argument of the event is the value, as the first test shows in full.
        std::vector<float> values;
        for (const auto& call : ads.callsOf("sendOnAdShowEvent"))
            values.push_back(std::get<float>(call.arguments[3]));
        // Drops the recorded calls of every method, not just those of the event read above. A test
        // that also needs other calls must fetch them before it takes the values.
        ads.forgetCalls();
        return values;
    }

    TestAssets assets;
    HttpServer server;
};

TEST_F(AdShowRecordTest, AnAdIsBookedAndReportedAtItsValue) {
    makeUnit("unity");
    worth()->hasDisplayPlacement("unit", AdType_Interstitial_Unity);
    const auto events = ads.callsOf("sendOnAdShowEvent");
    ASSERT_EQ(events.size(), 1);
    EXPECT_THAT(events[0].arguments,
                ElementsAre(RecordingBridge::Value(std::string("unity")),
                            RecordingBridge::Value(std::string("inter")),
                            RecordingBridge::Value(std::string("Unknown")), RecordingBridge::Value(2.0F)));
    const auto worths = ads.callsOf("sendFacebookIAAEvent");
    ASSERT_EQ(worths.size(), 1);
    // The price counts for a thousand shows here, so one show at 2 is reported as 2 / 1000 =
    // 0.002. The event and the sums below keep the plain 2.
    EXPECT_EQ(std::get<float>(worths[0].arguments[0]), 0.002F);
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdWorthForAdKey("unit"), 2);
    EXPECT_EQ(event::AdWorthEventDataUtils::getInstance()->getAdShowNumInMins(), 1);
    EXPECT_EQ(orvAnalytics::OrvGoogleAnalytics::getInstance()->getPrice(), 2);
}

// The mark of a unit without a price was once booked as 999 dollars less.
TEST_F(AdShowRecordTest, AnAdWhosePriceWasTakenAwayIsWorthNothing) {
    makeUnit("pangle");
    // noFloor is a mark and not an amount. It replaces the 2 that makeUnit has set, and must not
    // enter the sums as a number.
    worth()->setEcpmForAdKey("unit", AdWorthUtils::noFloor);
    worth()->hasDisplayPlacement("unit", AdType_Interstitial_Pangle);
    // The show itself still counts: one event goes out with the value 0, the number of shows rises
    // to 1, and the worth stays at 0.
    EXPECT_THAT(takeValues(), ElementsAre(0));
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdWorth(), 0);
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdShow(), 1);
}

TEST_F(AdShowRecordTest, APriceThatNobodyPaysIsNotBelieved) {
    makeUnit("unity");
    // 10,000 is the highest price that is accepted; 10,001 already becomes 0. NaN needs its own
    // case because every ordered comparison with it is false, so a bare test for "too high" would
    // let it through and spoil the sum for good.
    for (const float price : {10'000.0F, 10'001.0F, 1e38F, std::numeric_limits<float>::quiet_NaN()})
        worth()->hasDisplayPlacementWithPrice("unit", AdType_Interstitial_Unity, price);
    EXPECT_THAT(takeValues(), ElementsAre(10'000, 0, 0, 0));
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdWorth(), 10'000);
}

TEST_F(AdShowRecordTest, AdMobTellsItsPriceAMomentLater) {
    // Under this mediation a show waits for the paid event before it is booked. The last part of
    // the test switches to one that books at once.
    AdConfig::_mediation = "amm";
    AdAdapter* const unit = makeUnit("admob");
    // Plays one ad from show to close and returns what was booked. The final five seconds let the
    // waiting time run out even if no usable price has come.
    const auto showAndPay = [&](std::chrono::seconds delay, float price) {
        unit->sdkCallbackOnAdShow();
        pass(delay);
        unit->sdkCallbackOnAdmobPaidEvent(price);
        unit->sdkCallbackOnAdClosed();
        pass(5s);
        return takeValues();
    };
    // A price after one second is used. A price of 0 counts as none, so the unit's own 2 is
    // booked. After four seconds the show has already been booked at 2, and the late 7 neither
    // changes it nor adds a second booking.
    EXPECT_THAT(showAndPay(1s, 7), ElementsAre(7));
    EXPECT_THAT(showAndPay(1s, 0), ElementsAre(2)) << "It has told none.";
    EXPECT_THAT(showAndPay(4s, 7), ElementsAre(2)) << "That was too late.";

    // This show gets no paid event, and the next one begins without any time between them. Both
    // must be booked, the first at the unit's 2 and the second at the 7 that arrives during its
    // wait.
    unit->sdkCallbackOnAdShow();
    unit->sdkCallbackOnAdClosed();
    EXPECT_THAT(showAndPay(1s, 7), ElementsAre(2, 7)) << "The next ad does not take the place of the last.";

    // No time passes between this show and the check, so the booking has to happen inside the
    // callback.
    AdConfig::_mediation = "inhouse";
    unit->sdkCallbackOnAdShow();
    EXPECT_THAT(takeValues(), ElementsAre(2));
}

TEST_F(AdShowRecordTest, ABidderMayKnowItsNextPriceBeforeItsAdIsBooked) {
    AdConfig::_mediation = "amm";
    AdBidder* const bidder =
        AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, "admob", "unit");
    // The price is fixed at the moment of the show. Setting 1 afterwards belongs to the next ad,
    // so the booking that follows within five seconds must still use 5.
    bidder->setStatisticPrice(5);
    bidder->getAdAdapter()->sdkCallbackOnAdShow();
    bidder->setStatisticPrice(1);
    pass(5s);
    EXPECT_THAT(takeValues(), ElementsAre(5));
}

TEST_F(AdShowRecordTest, OnlyThePricesThatFacebookHidesAreReported) {
    // The platform's name serves as the ad key as well, which keeps the units of the two platforms
    // apart. The encrypted price has to arrive before the show, as it is the show that reports it.
    const auto show = [](const char* platform, const char* encryptedCpm) {
        AdBidder* const bidder =
            AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, platform, platform);
        bidder->nativeCallbackOnGotEncryptCPM(encryptedCpm);
        worth()->hasDisplayPlacement(platform, bidder->getAdAdapter()->getAdType());
    };
    // Pangle has an encrypted price but is the wrong platform, and the first Facebook ad has an
    // empty one. That leaves the third show, whose quotation mark also checks that the text is
    // escaped in the JSON body.
    show("pangle", "pangle's");
    show("facebook", "");
    show("facebook", "a\"b");
    // The request travels over a real connection, so the engine must be stepped until it has
    // arrived.
    ASSERT_TRUE(engine.stepUntil([&] { return !server.requests().empty(); }));
    const auto requests = server.requests();
    ASSERT_EQ(requests.size(), 1);
    EXPECT_EQ(requests[0].method, "POST");
    EXPECT_EQ(requests[0].path, "/dudi.log");
    EXPECT_EQ(requests[0].header("Content-Type"), "application/json");
    EXPECT_EQ(requests[0].body, R"({"cpm": "a\"b", "local_time": )" +
                                    std::to_string(TorvexTool::getInstance()->getCurTimeSec()) +
                                    R"(, "pkg": "com.brisvale.test", "uuid": ")" +
                                    TorvexFile::getInstance()->getRandomUUID() + "\"}");
}

using AdShowPlacementTest = StartedAdsTest;

TEST_F(AdShowPlacementTest, EachShowNamesItsPlacement) {
    AdUtils::shared()->getInterstitialUtils()->show("other", [](const InterstitialShowResult&) {});
    pass(1s);
    ads.close();
    pass(1s);
    AdUtils::shared()->getVideoUtils()->showVideo(
        "page", [] {}, [] {});
    pass(30s);  // brings a new banner, too
    // A set sorts the entries and drops repetitions, so it does not matter how many banners have
    // appeared in the meantime.
    std::set<std::string> shows;
    for (const auto& call : ads.callsOf("sendOnAdShowEvent"))
        shows.insert(std::get<std::string>(call.arguments[1]) + ": " +
                     std::get<std::string>(call.arguments[2]));
    EXPECT_THAT(shows, ElementsAre("banner: banner", "inter: other", "video: page"));
    // Shows of three kinds on the same day still make one day with ads.
    EXPECT_EQ(TorvexAdStatistics::getInstance()->queryAdShowDays(), 1);
}

}  // namespace
}  // namespace ad
