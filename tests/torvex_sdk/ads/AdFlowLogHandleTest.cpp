/*
 * Checks the compact texts into which AdFlowLogHandle turns ad events, request times and pool
 * requests. There is one shared log for each show type, and the tests fill the one for
 * interstitials and read it back. Reading can leave the entries in place or remove them, so the
 * order of reads within a test matters. Limits on length are checked by adding far more than fits.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBiddable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace ad {
namespace {

class AdFlowLogHandleTest : public testing::Test {
protected:
    // The switches are static and one test turns them off, so each test turns them on again.
    AdFlowLogHandleTest() {
        AdFlowLogHandle::setFlowLogMode(true);
        AdFlowLogHandle::setAdRequestLogMode(true);
    }

    AdFlowLogHandle* const log = AdFlowLogHandle::share(AdShowType::interstitial);
};

// Entries keep the order in which they were added and are joined by "*". `A` begins an auction
// result and `SA` a lost server bid; both end with a price of three decimals, so 1.25 becomes
// 1.250. The bidder without a unit and the null unit leave no entry.
TEST_F(AdFlowLogHandleTest, AllKindsOfEntriesStandInOneText) {
    AdAdapter unit(AdType_Interstitial_Admob, "unit", "admob");
    log->addAdStateInfo("unit", AdType_Interstitial_Admob, AdFlowLogState::loading);
    log->addAuctionResult({AdBiddable(), AdBiddable(&unit)});
    log->addServerBidLossAuctionResult(&unit, 1.25F);
    log->addServerBidLossAuctionResult(nullptr, 1.25F);
    EXPECT_THAT(log->getAdFlowInfo(false), ElementsAre("4_100_-1*A_100_-1_0.000*SA_100_-1_1.250"));
    EXPECT_THAT(AdFlowLogHandle::share(AdShowType::banner)->getAdFlowInfo(false), IsEmpty());
}

// A twelfth entry would make a text of 107 characters. At 11 entries each, 200 entries would need
// 19 texts, but only the first six are returned.
TEST_F(AdFlowLogHandleTest, AFullLogIsCutToSixTexts) {
    // An entry has 8 characters. 11 of them, with separators, make 98.
    for (int i = 0; i < 200; i++)
        log->addAdStateInfo("unit", AdType_Interstitial_Admob, AdFlowLogState::loading);
    std::string text = "4_100_-1";
    for (int i = 1; i < 11; i++)
        text += "*4_100_-1";

    EventProperties properties;
    // Asks for two texts and passes false, which leaves the log as it is for the next read.
    log->getAdFlowInfo(properties, 2, false);
    EXPECT_THAT(properties, ElementsAre(Pair("flow_0", text), Pair("flow_1", text)));
    // Passing true empties the log, including the entries that did not fit into the six texts.
    EXPECT_THAT(log->getAdFlowInfo(true), ElementsAre(text, text, text, text, text, text));
    EXPECT_THAT(log->getAdFlowInfo(true), IsEmpty());
}

TEST_F(AdFlowLogHandleTest, TheSwitchesDoNotStopTheTimes) {
    AdFlowLogHandle::setFlowLogMode(false);
    AdFlowLogHandle::setAdRequestLogMode(false);
    log->addAdStateInfo("unit", AdType_Interstitial_Admob, AdFlowLogState::loading);
    log->addAdPoolRequestStrategy("pool", {});
    EXPECT_THAT(log->getAdFlowInfo(false), IsEmpty());
    EXPECT_THAT(log->getAdRequestInfos(), IsEmpty());

    // The record ends with the time and the flag, so 12 and true become "12_1". Records of one
    // network are joined in a single text.
    log->addPoolRequestTime("admob", "unit", 12, true);
    log->addPoolRequestTime("admob", "unit", 3, false);
    EXPECT_THAT(log->getPoolRequestTimeInfo(),
                ElementsAre(Pair("admob", "-1:12_1;-1:3_0;"), Pair("type", "pool")));
    // The first read has removed the records, and only the type remains.
    EXPECT_THAT(log->getPoolRequestTimeInfo(), ElementsAre(Pair("type", "pool")));
    EXPECT_THAT(log->getRequestPriceRequestTimeInfo(), ElementsAre(Pair("type", "bid_request")));
}

// 125 records make exactly 1000 characters, which is not yet too long. Record 126 is therefore
// still added and gives 1008, and the other 74 are dropped.
TEST_F(AdFlowLogHandleTest, TimesStopAboveAThousandCharacters) {
    for (int i = 0; i < 200; i++)
        log->addPoolRequestTime("admob", "unit", 12, true);
    // A record has 8 characters, and 1000 leave room for one more.
    EXPECT_EQ(log->getPoolRequestTimeInfo()["admob"].size(), 1008U);
}

// The second request for "p" replaces the first. Numbers follow the names and not the order of the
// calls, so "a" gets 1 although it came last.
TEST_F(AdFlowLogHandleTest, ThePoolsOfALoadRunAreNumbered) {
    log->addAdPoolRequestStrategy("p", {});
    log->addAdPoolRequestStrategy("p", {.price = 1.5F,
                                        .firstValue = 3,
                                        .secondValue = 4,
                                        .strategy = "s",
                                        .firstList = {1, 2},
                                        .secondList = {},
                                        .features = {0.5F, 1, 0.00001F}});
    log->addAdPoolRequestStrategy("a", {});
    EXPECT_THAT(log->getAdRequestInfos(),
                ElementsAre(Pair("info_channel_1", "a;0.0000;[];[];;0;0"),
                            Pair("info_channel_2", "p;1.5000;[1,2];[];s;3;4"), Pair("info_feature_1", "a;[]"),
                            Pair("info_feature_2", "p;[0.5,1,1e-05]")));
    EXPECT_EQ(log->getAdPlatformRequestInfo("p").strategy, "s");
    EXPECT_EQ(log->getAdPlatformRequestInfo("unknown").strategy, "");
}

}  // namespace
}  // namespace ad
