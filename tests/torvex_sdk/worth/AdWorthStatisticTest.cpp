/*
 * Checks how the shows and the worth booked for ad units are added up, reported and logged. A unit
 * is registered and its shows are booked through add(); AdWorthStatistic is then asked for sums by
 * show type, network, priority or band. These sums also draw on stored settings and on the ad_show
 * table, so a test that needs an earlier run fills them before its first query. The last tests use
 * the same fixture for AdWorthLogSender, whose records come back as JSON text and whose sending is
 * tried against a test server.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"

#include <gmock/gmock.h>

#include "engine_ext/storage/SQLiteManager.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

using testing::ElementsAre;
using testing::Pair;

namespace ad {
namespace {

constexpr AdShowType banner = AdShowType::banner;
constexpr AdShowType interstitial = AdShowType::interstitial;

class AdWorthStatisticTest : public AdTest {
protected:
    AdWorthStatisticTest() { assets.write("app.txt", "version = 3\n"); }

    static AdWorthStatistic* statistic() { return AdWorthStatistic::getInstance(); }
    static AdWorthDataUtils* figures() { return AdWorthDataUtils::getInstance(); }

    /// Registers a unit of AdMob and books `shows` ads, each worth 1.5.
    static void add(const std::string& adKey, AdShowType showType, int priority, int shows,
                    const std::string& platform = "admob", AdType type = AdType_Interstitial_Admob) {
        // The booked figures know only the key. This entry ties them to a show type, a network and
        // a priority, while the totals over all ads do without it, as the first test shows.
        statistic()->insertValueToMap({adKey, showType, type, platform, priority});
        for (int i = 0; i < shows; i++)
            figures()->addUserTotalAdWorthForAdType(adKey, 1.5F);
    }

    // std::get throws if the setting holds another type than a string, so the type is checked
    // along with the text.
    std::string stored(const std::string& key) { return std::get<std::string>(settings.values[key]); }

    TestAssets assets;
};

TEST_F(AdWorthStatisticTest, FiguresGoOnWhereTheLastRunEnded) {
    settings.values["adwdu_213_adType"] = std::string(R"({"a": 2.5, "b": "?"})");
    settings.values["adwdu_213_total"] = 10.0F;
    // An array where an object belongs is dropped as a whole, so the shows by key start from
    // nothing, but the total beside them keeps its 4.
    settings.values["adwdu_213_adType_adShow"] = std::string("[1, 2]");
    settings.values["adwdu_213_total_adShow"] = 4;
    // Asking for an unknown key leaves an entry of 0 behind, which the stored text below contains.
    EXPECT_EQ(figures()->getUserTotalAdShowForKey("never shown"), 0);
    figures()->addUserTotalAdWorthForAdType("a", 0.5F);
    // A worth of 0 is still a show: "a" gets two shows and the total goes from 4 to 6, while the
    // worth only goes from 10 to 10.5.
    figures()->addUserTotalAdWorthForAdType("a", 0);

    EXPECT_EQ(stored("adwdu_213_adType"), R"({"a": 3, "b": 0})");
    EXPECT_EQ(std::get<float>(settings.values["adwdu_213_total"]), 10.5F);
    EXPECT_EQ(stored("adwdu_213_adType_adShow"), R"({"a": 2, "never shown": 0})");
    EXPECT_EQ(std::get<int>(settings.values["adwdu_213_total_adShow"]), 6);
    EXPECT_EQ(statistic()->adShow_All(), 6);
    EXPECT_EQ(statistic()->adWorth_All(), 10.5F);
}

TEST_F(AdWorthStatisticTest, AdsAreCountedByShowTypeAndNetwork) {
    // The shows are powers of two, so a sum tells which units are in it: 55 = 1 + 2 + 4 + 16 + 32
    // is everything but the banner, and 15 = 1 + 2 + 4 + 8 is admob.
    add("a", interstitial, 0, 1);
    add("b", interstitial, 3, 2);
    add("c", interstitial, 3, 4);
    add("d", banner, 0, 8);
    add("e", interstitial, 0, 16, "unity");
    add("f", interstitial, 9, 32, "torvex", AdType_Native_Torvex);
    EXPECT_EQ(statistic()->adShow(interstitial), 55);
    EXPECT_EQ(statistic()->adShow("admob"), 15);
    EXPECT_EQ(statistic()->adShow("AdMob"), 0);
    EXPECT_EQ(statistic()->adShow(interstitial, "admob"), 7);
    EXPECT_EQ(statistic()->adWorth(banner), 12);
    EXPECT_EQ(statistic()->adWorth("unity"), 24);
    EXPECT_EQ(statistic()->adWorth(interstitial, "admob"), 10.5F);
    EXPECT_EQ(statistic()->adShowExceptTorvex(interstitial), 23);
    // The highest priority among admob's interstitials is 3, which "b" and "c" share: 2 + 4 shows,
    // worth 6 * 1.5 = 9. The 9 of "f" belongs to another network.
    EXPECT_EQ(statistic()->adShow_Max(interstitial, "admob"), 6) << "Two units have the same place.";
    EXPECT_EQ(statistic()->adWorth_Max(interstitial, "admob"), 9);
    EXPECT_EQ(statistic()->adShow_Max(interstitial, "nobody"), 0);

    EXPECT_EQ(statistic()->adInterstitialAdWorthType("f"), interstitial);
    // With the flag set, the torvex unit has no type, while the admob banner keeps its own.
    EXPECT_EQ(statistic()->adInterstitialAdWorthType("f", true), AdShowType::unknown);
    EXPECT_EQ(statistic()->adInterstitialAdWorthType("d", true), banner);
}

// Players once were beginners at each start, and again when the app had new units.
TEST_F(AdWorthStatisticTest, TheAdsOfEarlierRunsCountWhateverUnitsThereAre) {
    TorvexAdStatistics::getInstance();  // creates the table
    // Three rows have type 1, which is read as interstitial, and one of these is torvex's, hence
    // the 3 and the 2 shows below.
    SQLiteManager::getInstance()->insertData(
        "INSERT INTO ad_show (time_stamp, type, platform, worth, priority, bid) VALUES "
        "(1, 1, 'admob', 2.5, 3, 0), (2, 1, 'admob', 1.5, 3, 0), (3, 1, 'torvex', 0, 0, 0), "
        "(4, 2, 'unity', 4, 1, 0);");
    EXPECT_EQ(statistic()->adShow(interstitial), 3);
    EXPECT_EQ(statistic()->adShowExceptTorvex(interstitial), 2);
    EXPECT_EQ(statistic()->adWorth("unity"), 4);

    // The new unit joins the two admob rows of priority 3, which makes 2 + 1 shows. The worth of
    // all interstitials is 2.5 + 1.5 + 0 + 1.5 = 5.5.
    add("new", interstitial, 3, 1);
    EXPECT_EQ(statistic()->adShow_Max(interstitial, "admob"), 3) << "It takes the place of an earlier one.";
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::middle), 3);
    EXPECT_EQ(statistic()->adWorth(interstitial), 5.5F);

    add("other", AdShowType::video, 1, 2, "fyber", AdType_Video_Fyber);
    // 10301 holds the two fyber shows alone; with the unity row it would be 3. The torvex row has
    // no entry either, as no torvex unit is registered.
    EXPECT_THAT(statistic()->statisticMap(),
                ElementsAre(Pair(10301, 2), Pair(11203, 3), Pair(20301, 3000), Pair(21203, 5500)))
        << "The app no longer has Unity, whose ads have the same number.";
}

TEST_F(AdWorthStatisticTest, ABidderIsNoPartOfItsNetworksPool) {
    // Both units belong to admob and have priority 0, yet they hold two places: the bidder's 5
    // shows are in the middle band and the other 2 in the low one, instead of 7 in one band.
    add("bidder", interstitial, 0, 5, "admob", AdType_Interstitial_Admob_Bid);
    add("pool", interstitial, 0, 2);
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::middle), 5);
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::low), 2);
}

TEST_F(AdWorthStatisticTest, InterstitialsAreDividedIntoThreeBands) {
    constexpr auto low = AdWorthLevel::low;
    constexpr auto middle = AdWorthLevel::middle;
    constexpr auto high = AdWorthLevel::high;
    // The unit with the lowest priority has shown one ad, the next two, then four, and so on.
    std::vector<std::vector<int>> bands;
    // The torvex unit has the highest priority but takes no place in the bands; otherwise its show
    // would turn up in the first row.
    add("own", interstitial, 100, 1, "torvex", AdType_Native_Torvex);
    for (int i = 0; i < 9; i++) {
        // Priority i books 1 << i shows, so bit i of a sum stands for that unit. The keys run from
        // 9 down to 1, against the priorities, so an order by key would give other bands.
        add(std::to_string(9 - i), interstitial, i, 1 << i);
        bands.push_back({statistic()->adInterstitialShowNum(low), statistic()->adInterstitialShowNum(middle),
                         statistic()->adInterstitialShowNum(high)});
    }
    // A unit can change its band when another joins. With four units bits 0 and 1 are low; with
    // five only bit 0 is, and bit 1 has moved to the middle.
    EXPECT_THAT(bands, ElementsAre(ElementsAre(0, 0b1, 0),                   //
                                   ElementsAre(0b1, 0b10, 0),                //
                                   ElementsAre(0b1, 0b10, 0b100),            //
                                   ElementsAre(0b11, 0b100, 0b1000),         //
                                   ElementsAre(0b1, 0b110, 0b11000),         //
                                   ElementsAre(0b11, 0b1100, 0b110000),      //
                                   ElementsAre(0b111, 0b11000, 0b1100000),   //
                                   ElementsAre(0b111, 0b11000, 0b11100000),  //
                                   ElementsAre(0b1111, 0b1110000, 0b110000000)));
}

TEST_F(AdWorthStatisticTest, UnitsWithoutABandAreThoseBeyondTheTwentieth) {
    for (int i = 0; i < 25; i++)
        add("unit" + std::to_string(i), interstitial, i, 1);
    // Places are counted from the highest priority down: units 24 to 19 are high, 18 to 12 middle
    // and 11 to 5 low. Units 4 to 0 are in none of the three sums, though the level of a single
    // unit is still given as low.
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::low), 7);
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::middle), 7);
    EXPECT_EQ(statistic()->adInterstitialShowNum(AdWorthLevel::high), 6);
    EXPECT_EQ(statistic()->adInterstitialAdWorthLevel("unit24"), AdWorthLevel::high);
    EXPECT_EQ(statistic()->adInterstitialAdWorthLevel("unit18"), AdWorthLevel::middle);
    EXPECT_EQ(statistic()->adInterstitialAdWorthLevel("unit0"), AdWorthLevel::low);
}

TEST_F(AdWorthStatisticTest, TheReportNumbersUnitsByNetworkShowTypeAndPriority) {
    add("a", interstitial, 0, 5);
    add("b", banner, 2, 1, "facebook");
    add("c", banner, 2, 2, "torvex", AdType_Native_Torvex);
    add("d", AdShowType::video, 1, 0, "unity");
    // This books a sixth show, and 7.5 + 0.0019 = 7.5019 is reported in thousandths, with the rest
    // cut off: 7501.
    figures()->addUserTotalAdWorthForAdType("a", 0.0019F);
    // The first digit is 1 for shows and 2 for worth, the second stands for the network, the third
    // for the show type, and the last two are the priority: 12102 is torvex, banner, 2. A unit
    // without shows is reported with 0, but the facebook banner is not reported.
    EXPECT_THAT(statistic()->statisticMap(),
                ElementsAre(Pair(10301, 0), Pair(11200, 6), Pair(12102, 2), Pair(20301, 0), Pair(21200, 7501),
                            Pair(22102, 3000)));
}

using AdWorthLogSenderTest = AdWorthStatisticTest;

TEST_F(AdWorthLogSenderTest, ARecordSaysWhatHasHappened) {
    AdWorthLogSender* const log = AdWorthLogSender::getInstance();
    EXPECT_EQ(log->onAppPause(), R"({"id": 10})");
    // The flag decides the result code, and when it is set the message is left out although one is
    // passed.
    EXPECT_EQ(log->onAdLoadFailed("a", true, "no fill"), R"({"ad_id": "a", "id": 4, "result": 2})");
    EXPECT_EQ(log->onAdLoadFailed("a", false, "no fill"),
              R"({"ad_id": "a", "err_msg": "no fill", "id": 4, "result": 3})");
    EXPECT_EQ(log->onAdSourceGot("api", "channel", "from", "creative", "DE", 0.5F, ""),
              R"({"api": "api", "channel": "channel", "country": "DE", "id": 7, "info": "", "price": 0.5, )"
              R"("sub_channel_creative": "creative", "sub_channel_from": "from"})");

    EXPECT_EQ(log->onAdWorthCountryGot("DE"), R"({"country": "DE", "id": 2})");
    // The last country is kept in adwls_w12, so only a change makes a record, and a repeat gives
    // an empty text.
    EXPECT_EQ(log->onAdWorthCountryGot("DE"), "");
    EXPECT_EQ(log->onAdWorthCountryGot("US"), R"({"country": "US", "id": 2})");
    EXPECT_EQ(std::get<std::string>(settings.values["adwls_w12"]), "US");
}

TEST_F(AdWorthLogSenderTest, TheLogKnowsWhoIsRegisteredAndNumbersItsRecords) {
    AdWorthLogSender* const log = AdWorthLogSender::getInstance();
    EXPECT_EQ(log->_registUser(),
              R"({"first_login_time": 1700049600, "first_ver": 12, "id": 1, "sdk_ver": 4})");
    EXPECT_EQ(log->_registUser(), "");

    // The number starts over at 0 after 2147483645, two below the largest 32-bit int, so it never
    // overflows.
    settings.values["adwls_w11"] = 2147483644;
    EXPECT_EQ(log->_logIndex(), 2147483645);
    EXPECT_EQ(log->_logIndex(), 0);
    EXPECT_EQ(log->_logIndex(), 1);
}

TEST_F(AdWorthLogSenderTest, OnlyOkMeansThatTheServerHasTheLog) {
    HttpServer server;
    std::string results;
    for (const HttpServer::Answer& answer :
         {HttpServer::Answer{.body = "ok"}, HttpServer::Answer{.body = "OK"},
          HttpServer::Answer{.status = 201, .body = "ok"}}) {
        server.answer(answer);
        // Waiting for one more sign before the next answer is set keeps the signs in the order of
        // the answers.
        const size_t count = results.size();
        AdWorthLogSender::getInstance()->_postDataToServer(
            server.url("/log"), "record", [&] { results += '+'; }, [&] { results += '-'; });
        ASSERT_TRUE(engine.stepUntil([&] { return results.size() > count; }));
    }
    EXPECT_EQ(results, "+--");
    EXPECT_EQ(server.requests().at(0).body, "record");
}

}  // namespace
}  // namespace ad
