/*
 * Checks the figures on which the conditions of events rest: the worth gathered per key, moments
 * of the play time, the level of a player, and counts of ads, logins and purchases. Ads enter
 * through AdWorthDataUtils, which passes their worth on, and the results are read back from the
 * getters or straight from the settings in memory. Worth is gathered and stored in thousandths of
 * a dollar, while the methods ending in USD work with dollars, so 75 is read as 0.075. Keys have
 * to be initialised before their stored values are read, and some getters change only with
 * updateCommonValue().
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"

#include <gmock/gmock.h>

#include <thread>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad;
using namespace ad::event;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class AdWorthEventDataUtilsTest : public testing::Test {
protected:
    AdWorthEventDataUtilsTest() {
        assets.write("app.txt", "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n");
        setDay(0);
    }

    /// The first call of each test reads what is stored.
    static AdWorthEventDataUtils* data() { return AdWorthEventDataUtils::getInstance(); }
    // Moves the first launch instead of the clock: for day 2 it lies 172800 seconds before the
    // start of the fake clock. A negative day puts the first launch into the future, as a clock
    // that was set back does.
    static void setDay(int day) {
        TorvexFile::getInstance()->setFirstLaunchSec(static_cast<int>(FakeClock::start.count()) -
                                                     day * 86400);
    }

    // std::get throws if the value was stored with another type, so these two check the type as
    // well as the value.
    float number(const std::string& key) { return std::get<float>(settings.values[key]); }
    std::string text(const std::string& key) { return std::get<std::string>(settings.values[key]); }

    /// Shows ads of a unit, each of which is worth as much.
    static void show(const std::string& adKey, int count, float worth) {
        for (int i = 0; i < count; i++)
            AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(adKey, worth);
    }

    // Members are constructed in this order before the constructor's body runs and destroyed in
    // reverse, so the settings exist before the engine and outlive it.
    MemorySettings settings;
    FakeJavaSide java;
    TestAssets assets;
    SteppedEngine engine;
};

TEST_F(AdWorthEventDataUtilsTest, EachWorthKeyGathersWhatAdsAreWorth) {
    // The two ads bring 100 to keys 0, 1 and 6. Key 1 then loses 0.03 dollars, which is 30, and
    // gains 5, so 75 remain. Key 6 is emptied and keeps only the last 5. The totals ignore both
    // deductions and reach 105. The stored name ends in the key plus one, except for key 0, which
    // has no number. Key -1 is no key and stays at 0.
    data()->initAllWorthKey({-1, 0, 1, 6});
    show("unit", 2, 50);
    data()->updataWorthMinusIntervalUSD(1, 0.03f);
    data()->updataWorthClear(6);
    show("unit", 1, 5);
    data()->updataUnsendWorthUSD(-1, 7);

    EXPECT_EQ(number("adwdu_213_oldTotal"), 105);
    EXPECT_EQ(number("adwdu_213_oldTotal2"), 75);
    EXPECT_EQ(number("adwdu_213_oldTotal7"), 5);
    EXPECT_EQ(number("adwedu_total_send_worth_0"), 105);
    EXPECT_EQ(number("adwedu_total_send_worth_6"), 105);
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 0.075f);
    EXPECT_EQ(data()->getUnsendWorthUSD(-1), 0);

    // After the restart key 1 is unknown, so it reads as 0 and misses the ad worth 1. Initialising
    // it again brings back the stored 75.
    data()->clearAllKeysWhenRestart();
    EXPECT_EQ(data()->getUnsendWorthUSD(1), 0);
    show("unit", 1, 1);
    data()->initAllWorthKey({1});
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 0.075f) << "It gathers only while it is initialised.";
}

TEST_F(AdWorthEventDataUtilsTest, WeightsAndRangesApplyToTheUnsentWorth) {
    // On login day 0 an ad of 180 counts half, as 90. That is 0.09 dollars, below the range's
    // start of 0.1, so nothing is reported as unsent although the total already has it. The second
    // ad makes 180, and then the whole 0.18 counts, not just the part above 0.1. The daily record
    // stays unweighted, at 360.
    data()->getWeighting().createWorthRightType("half", {{"0", 0.5}});
    data()->getWeighting().addWeightKey(1, "half", "loginDayMax");
    data()->getWeighting().addTotalSentRange(1, 0.1f, 1);
    data()->initAllWorthKey({1});
    show("unit", 1, 180);
    EXPECT_EQ(data()->getUnsendWorthUSD(1), 0);
    EXPECT_EQ(number("adwedu_total_send_worth_1"), 90);
    show("unit", 1, 180);
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 0.18f) << "The range's lower end was reached.";
    EXPECT_EQ(text("adwdu_daily_worth"), "360");
}

// A condition may set the worth of a key that no event initialises.
TEST_F(AdWorthEventDataUtilsTest, TheTotalOfAKeyNeverShrinks) {
    settings.values["adwedu_total_send_worth_5"] = 4000.0f;
    // Setting the unsent worth to 0 must leave the stored total of 4000 alone, and from then on
    // the key takes part, so the ad's 10 is added to it.
    data()->updataUnsendWorthUSD(5, 0);
    show("unit", 1, 10);
    EXPECT_EQ(number("adwedu_total_send_worth_5"), 4010);
}

TEST_F(AdWorthEventDataUtilsTest, ThePlayersRecordHasTheTotalOfKey393) {
    // The neighbouring keys start at 7, so taking the total of the wrong key would show as 107.
    // The right one is 100.5, which the record keeps as the whole number 100. The range from 5
    // dollars does not hold it back, as the total counts and not the unsent worth.
    settings.values["adwedu_total_send_worth_392"] = 7.0f;
    settings.values["adwedu_total_send_worth_394"] = 7.0f;
    gtuser2::GTUser::getInstance()->setup(1);
    data()->getWeighting().addTotalSentRange(393, 5, 6);
    data()->initAllWorthKey({392, 393, 394});
    show("unit", 2, 50.25f);
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(24), 100);
}

TEST_F(AdWorthEventDataUtilsTest, APurchaseOnAJavaThreadCountsOnTheMainThread) {
    class Shop : public iap::IAPListener {
        void onProductInfoSyncFinished() override {}
        void onPurchaseSuccess(const std::string&) override {}
        void onPurchaseFail(const std::string&, int, const std::string&) override {}
        void onRestorePurchasesFinished(const std::vector<std::string>&) override {}
        void onSyncPurchasedProducts(const std::vector<std::string>&) override {}
    } shop;
    assets.write("iap.json", R"({"products": {"gems": {"type": "consumable", "price": 1.25}}})");
    iap::IAPUtils::getInstance()->loadIAPConfig();
    iap::IAPUtils::getInstance()->setListener(&shop);
    data()->initAllWorthKey({1});

    // The callback only hands the purchase over. Once the thread is joined, the unsent worth is
    // still the 100 * 10 of the ads, which is 1 dollar, and the price of 1.25 joins it with the
    // next step of the main thread.
    std::thread store([] { iap::IAPUtils::getInstance()->nativeCallback_onPurchaseSuccess("gems"); });
    show("unit", 100, 10);  // The main thread works with the same figures meanwhile.
    store.join();
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 1);
    engine.step();
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 2.25f);
    // The listener is a local variable, so it has to be taken out before it goes out of scope.
    iap::IAPUtils::getInstance()->setListener(nullptr);
}

TEST_F(AdWorthEventDataUtilsTest, TheWorthOfKey0IsCarriedOverToKey6Once) {
    // Only whole thousandths are carried over: 12.7 becomes 12, which is 0.012 dollars. Key 0
    // keeps its own worth, and the stored flag prevents a second copy.
    settings.values["adwdu_213_oldTotal"] = 12.7f;
    data()->initAllWorthKey({6});
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(6), 0.012f);
    EXPECT_EQ(number("adwdu_213_oldTotal"), 12.7f);
    EXPECT_EQ(settings.values["isHaveCopyWorthKey0To6"], MemorySettings::Value(1));
}

TEST_F(AdWorthEventDataUtilsTest, NothingIsCarriedOverTwice) {
    settings.values["adwdu_213_oldTotal"] = 12.7f;
    settings.values["isHaveCopyWorthKey0To6"] = 1;
    data()->initAllWorthKey({6});
    EXPECT_EQ(data()->getUnsendWorthUSD(6), 0);
}

TEST_F(AdWorthEventDataUtilsTest, ThePlayTimeIncludesTheRunningSession) {
    TorvexFile::getInstance()->addGameTotalTimeSec(100);
    TorvexTool::getInstance()->setStartTime("GameTotalTime");
    EXPECT_EQ(data()->getGamePlaySeconds(), 100);
    // The running session is measured without the wall clock: the seven seconds count, the day by
    // which that clock jumps does not. The getter returns the figure of the last update, hence 100
    // until updateCommonValue() is called.
    engine.clock().advance(std::chrono::seconds(7));
    engine.clock().setWallTime(FakeClock::start + std::chrono::hours(24));
    EXPECT_EQ(data()->getGamePlaySeconds(), 100);
    data()->updateCommonValue();
    EXPECT_EQ(data()->getGamePlaySeconds(), 107);
}

TEST_F(AdWorthEventDataUtilsTest, TimeKeysKeepMomentsOfThePlayTime) {
    TorvexFile::getInstance()->addGameTotalTimeSec(100);
    // As with worth, key 0 has no number in its stored name and key 2 has a 3. Key -1 would lead
    // to the name ending in 0, which the last line looks for. Before initAllTimeKey() a stored
    // moment reads as 0.
    settings.values["oldInGameTotalTimeName"] = 30;
    settings.values["oldInGameTotalTimeName3"] = 40;
    EXPECT_EQ(data()->getLastTimeStampSec(2), 0);
    data()->initAllTimeKey({0, 2});
    EXPECT_EQ(data()->getLastTimeStampSec(0), 30);
    EXPECT_EQ(data()->getLastTimeStampSec(2), 40);
    data()->updateTimeStampSec(0, 90);
    data()->updateTimeStampSec(-1, 90);
    EXPECT_EQ(settings.values["oldInGameTotalTimeName"], MemorySettings::Value(90));
    EXPECT_FALSE(settings.values.contains("oldInGameTotalTimeName0"));
}

TEST_F(AdWorthEventDataUtilsTest, NoMomentLiesFurtherAheadThanItWasSet) {
    // A stored moment may lie ahead of the play time, but no further than it was set. Nothing has
    // set this one in the present record, so 86500 is pulled back to the play time of 100, and
    // stored that way.
    settings.values["oldInGameTotalTimeName"] = 86'500;
    TorvexFile::getInstance()->addGameTotalTimeSec(100);
    data()->initAllTimeKey({0});
    EXPECT_EQ(data()->getLastTimeStampSec(0), 100);
    EXPECT_EQ(settings.values["oldInGameTotalTimeName"], MemorySettings::Value(100))
        << "The next run would begin to wait anew.";

    // This moment is set 3000 seconds ahead on purpose and survives being read again. The 5000
    // stored afterwards is cut to the same distance, 100 + 3000.
    data()->updateTimeStampSec(0, 3100);
    data()->initAllTimeKey({0});
    EXPECT_EQ(data()->getLastTimeStampSec(0), 3100) << "An event is to come once an hour.";
    settings.values["oldInGameTotalTimeName"] = 5000;
    data()->initAllTimeKey({0});
    EXPECT_EQ(data()->getLastTimeStampSec(0), 3100) << "The play time of a run that was killed is lost.";
}

TEST_F(AdWorthEventDataUtilsTest, TheFirstWeekHasARecordOfEachDay) {
    // The position in the list is the day, so the days 3 to 6 without ads are filled with zeros
    // before day 7 is appended. Ads on day -1 or 8 leave the list as it is.
    settings.values["adwdu_daily_worth"] = std::string("700*1400");
    setDay(2);
    show("unit", 1, 2100);
    EXPECT_EQ(data()->getSumOfTheDailyValue(), 4200);
    // On day 2 the components come to 0.84 dollars, a fifth of the 4.2 dollars that the same 4200
    // make once day 8 is reached.
    EXPECT_FLOAT_EQ(data()->getSumOfTheDailyValueComponentsUSD(), 0.84f);
    setDay(7);
    show("unit", 1, 2.5f);
    EXPECT_EQ(text("adwdu_daily_worth"), "700*1400*2100*0*0*0*0*2.5");
    for (const int day : {-1, 8}) {
        setDay(day);
        show("unit", 1, 9);
    }
    EXPECT_EQ(text("adwdu_daily_worth"), "700*1400*2100*0*0*0*0*2.5");
    EXPECT_EQ(data()->getSumOfTheDailyValue(), 4200) << "Day 7 is not part of it.";
    EXPECT_FLOAT_EQ(data()->getSumOfTheDailyValueComponentsUSD(), 4.2f);
    setDay(-1);
    EXPECT_EQ(data()->getSumOfTheDailyValue(), 0);
}

/// Ads of six units in three bands, and of the maker.
class UserWorthLevelTest : public AdWorthEventDataUtilsTest {
protected:
    UserWorthLevelTest() {
        for (int i = 0; i < 6; i++)
            AdWorthStatistic::getInstance()->insertValueToMap({"unit" + std::to_string(i),
                                                               AdShowType::interstitial,
                                                               AdType_Interstitial_Admob, "admob", i});
        AdWorthStatistic::getInstance()->insertValueToMap(
            {"house", AdShowType::interstitial, AdType_Native_Torvex, "torvex", 9});
    }

    /// Shows interstitials from the lowest, the middle and the highest band.
    int levelAfter(int low, int middle, int high) {
        // The maker's own ads must not count. If these five did, the 19th interstitial would be
        // reached too early. Repeated calls add up, since the shows are kept between them.
        show("house", 5, 0);
        show("unit0", low, 1);
        show("unit2", middle, 1);
        show("unit5", high, 1);
        return data()->getUserWorthLevel();
    }
    int storedFlags() {
        // Makes a decimal number with one digit per key, the key of level 3 first: 11 means that
        // the keys of the levels 2 and 1 are there. Only their presence counts, not their values.
        int flags = 0;
        for (const char* key :
             {"ud_key_adShowInter_totalx8", "ud_key_adShowInter_totalx3", "ud_key_adShowInter_total5"})
            flags = flags * 10 + settings.values.contains(key);
        return flags;
    }
};

TEST_F(UserWorthLevelTest, The19thInterstitialDecides) {
    EXPECT_EQ(levelAfter(18, 0, 0), 0);
    EXPECT_EQ(levelAfter(1, 0, 0), 1);
    EXPECT_EQ(levelAfter(0, 0, 20), 1) << "It is decided once.";
    EXPECT_EQ(storedFlags(), 1);
}
TEST_F(UserWorthLevelTest, TenShowsOfTheUpperBandsMakeLevel2) {
    // This makes 19 shows. The middle and the highest band together have 10, which is enough for
    // level 2, while the highest alone has 9, one too few for level 3.
    EXPECT_EQ(levelAfter(9, 1, 9), 2);
    EXPECT_EQ(storedFlags(), 11);
}
TEST_F(UserWorthLevelTest, TenShowsOfTheHighestBandMakeLevel3) {
    EXPECT_EQ(levelAfter(0, 9, 10), 3);
    EXPECT_EQ(storedFlags(), 111);
}
// Their conversions would all arrive at once.
TEST_F(UserWorthLevelTest, PlayersWhoHaveLongSeenMoreStayUnrated) {
    // These shows go straight into the statistic, so the level is first asked for at the 29th,
    // long after the deciding 19th. Nothing may be stored then either.
    for (int i = 0; i < 28; i++)
        AdWorthStatistic::getInstance()->addShow("unit5", 1);
    EXPECT_EQ(levelAfter(0, 0, 1), 0);
    EXPECT_EQ(storedFlags(), 0);
}
TEST_F(UserWorthLevelTest, IsReadFromWhatIsStored) {
    settings.values["ud_key_adShowInter_total5"] = 1;
    settings.values["ud_key_adShowInter_totalx3"] = 1;
    EXPECT_EQ(data()->getUserWorthLevel(), 2);
}

TEST_F(UserWorthLevelTest, TheAverageStopsAfterTwentyInterstitials) {
    // (4 + 19 * 2) / 20 is 2.1. The next five shows, worth 100 each, come after the twentieth and
    // change nothing.
    show("unit0", 1, 4);
    show("unit0", 19, 2);
    EXPECT_FLOAT_EQ(data()->getInterPre20AvgEcpm(), 2.1f);
    show("unit0", 5, 100);
    EXPECT_FLOAT_EQ(data()->getInterPre20AvgEcpm(), 2.1f);
}

TEST_F(UserWorthLevelTest, TheNumbersOfAdsChangeOnlyWithTheUpdate) {
    show("house", 1, 0);
    show("unit0", 3, 1);
    EXPECT_EQ(data()->getAdShowNum(AdShowType::interstitial), 0);
    data()->updateCommonValue();
    EXPECT_EQ(data()->getAdShowNum(AdShowType::interstitial), 3);
    EXPECT_EQ(data()->getAdShowNum(AdShowType::banner), 0);
    EXPECT_EQ(data()->getAdShowNum(AdShowType::unknown), 0);
}

TEST_F(AdWorthEventDataUtilsTest, TheInterstitialsAreCountedOverAllRuns) {
    // Without an occasion there is no rate, which is told by -1. Afterwards there are four
    // occasions, two of them stored by an earlier run, and three shows, so 0.75. The network was
    // there at one of this run's two, which makes 1 of 4.
    EXPECT_EQ(data()->getInterShowRate(), -1);
    EXPECT_EQ(data()->getUserNetworkingRate(), 0);
    settings.values["adwedu_inter_ad_should_show_count"] = 2;
    data()->interShouldShow();
    java.answer("isNetworkAvailable", false);
    data()->interShouldShow();
    data()->interShow();
    data()->interShow();
    data()->interShow();
    EXPECT_EQ(data()->getInterShowRate(), 0.75f);
    EXPECT_EQ(data()->getUserNetworkingRate(), 0.25f);
}

TEST_F(AdWorthEventDataUtilsTest, EachReportHasTheAdsSinceTheLast) {
    // Ads are gathered per type as type, count and summed worth: the two of type 100 make 1 + 0.5.
    // The banner's 0.0004 is rounded to 0.000, but the ad is still counted.
    data()->addAdShowInfoInMins(AdType_Interstitial_Applovin, 0.25f);
    data()->addAdShowInfoInMins(AdType_Interstitial_Admob, 1);
    data()->addAdShowInfoInMins(AdType_Interstitial_Admob, 0.5f);
    data()->addAdShowInfoInMins(AdType_Banner_Admob, 0.0004f);
    EXPECT_EQ(data()->getAdShowNumInMins(), 4);
    data()->onPause();
    EXPECT_EQ(text("adwedu_adshow_info_in_mins"), "100_2_1.500,103_1_0.250,400_1_0.000");

    EXPECT_THAT(data()->getAdShowInfoInMins(),
                ElementsAre(Pair("banner_count", "1"), Pair("banner_type", "400"),
                            Pair("banner_value", "0.000"), Pair("inter_count", "2;1"),
                            Pair("inter_type", "100;103"), Pair("inter_value", "1.500;0.250")));
    EXPECT_EQ(data()->getAdShowNumInMins(), 0);
    EXPECT_EQ(text("adwedu_adshow_info_in_mins"), "") << "The next run would report them again.";
    EXPECT_THAT(data()->getAdShowInfoInMins(), IsEmpty());
}

TEST_F(AdWorthEventDataUtilsTest, ARestartKeepsTheAdsOfTheNextReport) {
    // Only the first and the last entry have three readable parts. The others are dropped one by
    // one, without spoiling what follows, so 2 + 3 ads remain.
    settings.values["adwedu_adshow_info_in_mins"] =
        std::string("100_2_1.500,103_1,x_1_2,300_1_y,103_1_2_3,,314_3_0.250");
    EXPECT_EQ(data()->getAdShowNumInMins(), 5);
    EXPECT_THAT(
        data()->getAdShowInfoInMins(),
        ElementsAre(Pair("inter_count", "2"), Pair("inter_type", "100"), Pair("inter_value", "1.500"),
                    Pair("video_count", "3"), Pair("video_type", "314"), Pair("video_value", "0.250")));
}

TEST_F(AdWorthEventDataUtilsTest, ALongAbsenceMakesAnotherLogin) {
    EXPECT_EQ(data()->getTodayLoginCount(), 1);
    data()->onPause();
    engine.clock().advance(std::chrono::minutes(20));
    data()->onResume();
    EXPECT_EQ(data()->getTodayLoginCount(), 2);
}

TEST_F(AdWorthEventDataUtilsTest, PurchasesAreAddedUp) {
    data()->updatePurchaseIncreaseValue(2.99f);
    // A negative price is ignored, so the sum is 2 * 2.99.
    data()->updatePurchaseIncreaseValue(-1);
    data()->updatePurchaseIncreaseValue(2.99f);
    EXPECT_FLOAT_EQ(number("AdWorthEventDataUtils_Purchase_increase_value"), 5.98f);
}

TEST_F(AdWorthEventDataUtilsTest, RemembersWhenTheLastLevelWasLeft) {
    engine.clock().advance(std::chrono::hours(3));
    // The passing of time alone changes nothing. The answer comes with the update, which takes in
    // the three hours that went by before it, and not a fourth.
    EXPECT_FALSE(data()->checkUserRetuenAfterHours(3));
    data()->updatetLastStartLevelTimeStampSeconds();
    EXPECT_TRUE(data()->checkUserRetuenAfterHours(3));
    EXPECT_FALSE(data()->checkUserRetuenAfterHours(4));
}

TEST_F(AdWorthEventDataUtilsTest, TheConfigurationsWorthLevelsDoNotPileUp) {
    data()->addWorthLevel(100);
    data()->clearAllKeysWhenRestart();
    data()->addWorthLevel(200);
    EXPECT_THAT(data()->getWorthLevels(), ElementsAre(200));
}

}  // namespace
