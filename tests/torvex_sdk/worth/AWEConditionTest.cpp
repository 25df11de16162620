#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"

#include <limits>

#include <gmock/gmock.h>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad;
using namespace ad::event;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

/// A player on the fourth day after the first launch, which was at noon.
class AWEConditionTest : public testing::Test {
protected:
    static constexpr int now = FakeClock::start.count();
    static constexpr int secondsPerDay = 86400;

    AWEConditionTest() {
        device.write("package/app.txt", "version = 3\n[gs2s]\ngoogleS2SToken = t\ngoogleS2SLinkId = l\n");
        device.write("package/ad_worth_event.json", "{}");
        TorvexFile* const file = TorvexFile::getInstance();
        file->setFirstLaunchSec(now - 3 * secondsPerDay);
        file->setFirstLaunchMin((now - 3 * secondsPerDay) / 60);
        file->setMaxLevel(21);
        file->addGameTotalTimeSec(3600);
        settings.values["GameLoginAndPlayTimeVector"] = "[1200, 600, 0, 0]";
        settings.values["GameLoginAndPlayTimeVector_UTC"] = "[900, 1800, 60, 300]";
        settings.values["ud_key_adShowInter_total5"] = 1;
        java.answer("getInstallTime", double{now - 4 * secondsPerDay});
        AdWorthEventUtils::getInstance();  // Reading its file forgets all keys.
    }

    static Json parse(const std::string& text) {
        Json json;
        EXPECT_TRUE(parseJsonText(text, &json)) << text;
        return json;
    }
    bool holds(const std::string& group) {
        return AWECombinedCondition(parse(group), &keys).getResult(*event);
    }

    static void showAd(const char* unit, float worth) {
        TorvexAdStatistics::getInstance()->recordAdShow(unit, false, worth);
        AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(unit, worth);
    }

    /// Gives the worth keys 1 and 1000 some dollars.
    void earn(float worth, float backup) {
        data()->initAllWorthKey({1, 1000});
        data()->updataUnsendWorthUSD(1, worth);
        data()->updataUnsendWorthUSD(1000, backup);
    }
    static AdWorthEventDataUtils* data() { return AdWorthEventDataUtils::getInstance(); }

    FakeDevice device;
    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
    EventKeys keys;  ///< of all conditions that were made
    const std::unique_ptr<AdWorthEvent> event = AdWorthEvent::create(Json::object(), 7, &keys);
};

TEST_F(AWEConditionTest, DescribeThePlayer) {
    AdWorthStatistic* const units = AdWorthStatistic::getInstance();
    units->insertValueToMap({"banner", AdShowType::banner, AdType_Banner_Admob, "admob"});
    units->insertValueToMap({"inter", AdShowType::interstitial, AdType_Interstitial_Admob, "admob"});
    units->insertValueToMap({"video", AdShowType::video, AdType_Video_Admob, "admob"});
    showAd("inter", 2);
    showAd("inter", 4);
    showAd("video", 2000);
    showAd("banner", 1);
    data()->updateCommonValue();
    data()->addAdShowInfoInMins(AdType_Interstitial_Admob, 2);
    for (int i = 0; i < 5; i++) {
        java.answer("isNetworkAvailable", i > 0);
        data()->interShouldShow();
    }
    for (int i = 0; i < 3; i++)
        data()->interShow();
    data()->updateTimeStampSec(1, 3000);
    data()->updateTimeStampSec(2, std::numeric_limits<int>::min());
    earn(0.5F, 0);

    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    user->setup(0);
    user->setCustomInt(3, 5);
    user->addStartLevel(1);
    user->addWinLevel(1, 9, {});
    LevelActionStatistics::getInstance()->levelActionHandle(0, 20, LEVEL_STATE_START);
    engine.clock().advance(10min);
    LevelActionStatistics::getInstance()->levelActionHandle(0, 20, LEVEL_STATE_FINISH);
    user->onPause();
    adsource::AdSourceUtils::getInstance()->receiveAdSource("test", {.fromType = adsource::FROM_ADJUST,
                                                                     .channel = "Google Ads",
                                                                     .subChannelFrom = "RIG_1",
                                                                     .country = "US"});
    settings.values["a_switch"] = true;
    settings.values["an_event"] = 2;

    struct {
        const char* condition;
        const char* holds;
        const char* fails;
    } const cases[] = {
        {"showInterstitialAd", R"({"value": 2})", R"({"value": 2, "relp": "GT"})"},
        {"showVideoAd", R"({"value": 1})", R"({"value": 2})"},
        {"adShowNum", R"({"value": 5, "adTypes": ["video", "interstitial", "video", "banner", "?"]})",
         R"({"value": 1})"},
        {"showAdInMins", R"({"value": 1})", R"({"value": -1, "relp": "GT"})"},
        {"interShowRate", R"({"value": 0.6, "relp": "GE"})", R"({"value": 0.6, "relp": "GT"})"},
        {"connectionRate", R"({"value": 0.8, "relp": "GE"})", R"({"value": -0.5, "relp": "GE"})"},
        {"userLevel", R"({"value": 1})", R"({"value": 2})"},
        {"interPre20AvgEcpm", R"({"value": 3})", R"({"value": 2})"},
        {"avgInterEcpm", R"({"value": 2, "count": 1})", R"({"value": 2, "count": 2})"},
        {"avgDailyFirstInterEcpm", R"({"value": 2, "day": 5})", R"({"value": 3, "day": 5})"},
        {"firstDayPlayTime", R"({"value": 20})", R"({"value": 15})"},
        {"todayPlayTime", R"({"value": 5})", R"({"value": 0})"},
        {"playTimeMins", R"({"value": 41, "coef": 1.5, "relp": "LT"})",
         R"({"value": 40, "coef": 1.5, "relp": "LT"})"},
        {"averageDailyTime", R"({"value": 15})", R"({"value": -1, "relp": "GT"})"},
        {"timeLimit", R"({"value": 72, "unit": "hour", "relp": "GT"})",
         R"({"value": 73, "unit": "hour", "relp": "GT"})"},
        {"timeLimit", R"({"value": 5770, "timeType": "UTC_INSTALL"})",
         R"({"value": 5770, "timeType": "LOCAL"})"},
        {"totalLoginDay", R"({"value": 4})", R"({"value": -1, "relp": "GT"})"},
        {"loginDayRate", R"({"value": 0.75})", R"({"value": 1})"},
        {"gtLoginCount", R"({"value": 1, "hour": 72})", R"({"value": 1, "hour": 71})"},
        {"maxLevel", R"({"value": 20})", R"({"value": 21})"},
        {"totalLevelPlayTime", R"({"value": 600, "startLevel": 20, "endLevel": 30})",
         R"({"value": 600, "startLevel": 1, "endLevel": 19})"},
        {"totalOpenLevelNum", R"({"value": 1})", R"({"value": 2})"},
        {"totalFinishDistinctNum", R"({"value": 1})", R"({"value": 2})"},
        {"customInt", R"({"pos": 3, "value": 5})", R"({"pos": 4, "value": 5})"},

        {"loginAndPlayOnce", R"({"start": 0, "end": 0})", R"({"start": 0, "end": 1})"},
        {"loginAndPlayOnce", nullptr, R"({"start": 1, "end": 0})"},
        {"loginInRange", R"({"start": 0, "end": 9, "count": 4})", R"({"start": 0, "end": 9, "count": 3})"},
        {"loginInRange", nullptr, R"({"start": 3, "end": 1, "count": 0})"},
        {"todayInRange", R"({"start": 3, "end": 3})", R"({"start": 3, "end": 3, "isUTC": false})"},
        {"todayInRange", R"({"start": 4, "end": 4, "timeType": "LOCAL"})", R"({"start": 0, "end": -1})"},
        {"todayInRange", R"({"start": 4, "end": 4, "timeType": "", "isUTC": false})",
         R"({"start": 4, "end": 4, "timeType": ""})"},
        {"todayInRange", R"({"start": 4, "end": 4, "isUTC": 1})", R"({"start": 3, "end": 3, "isUTC": 1})"},
        {"todayInRange", R"({"start": 3, "end": 3, "timeType": 1})", nullptr},
        {"todayInRange", nullptr, R"({"start": 4, "end": 9})"},
        {"todayInRange", nullptr, R"({"end": 9})"},
        {"anyDayPlayTime", R"({"start": 0, "end": 2, "value": 15, "relp": "GE", "count": 2})",
         R"({"start": 0, "end": 2, "value": 15, "relp": "GT", "count": 2})"},
        {"anyDayPlayTime", R"({"start": 0, "end": 2000000000, "value": 10, "isUTC": false})",
         R"({"start": 0, "end": 5, "value": 11, "isUTC": false})"},
        {"anyDayGTUseCount", R"({"start": 0, "end": 5, "value": 1})",
         R"({"start": 1, "end": 5, "value": 1})"},
        {"firstDayPlayTimeOver20", "{}", nullptr},
        {"specificDayMinPlayMinutes", R"({"usedConfig": "minutes"})", R"({"usedConfig": "more minutes"})"},
        {"specificDayMinPlayMinutes", R"({"usedConfig": "no days"})", R"({"usedConfig": "misspelt"})"},
        {"playTimeRatioOfDay1", R"({"usedConfig": "ratios"})", R"({"usedConfig": "none"})"},
        {"hasBeenSent", R"({"name": "an_event", "value": true})", R"({"idx": 5, "value": true})"},
        {"hasBeenSent", R"({"value": false})", R"({"value": true})"},
        {"hasBeenSent", "{}", R"({"name": "an_event"})"},
        {"hasBeenSent", R"({"value": "true"})", nullptr},
        {"hasBeenSent", R"({"name": "another", "value": false})", R"({"name": "another", "value": true})"},
        {"onlyOnceADay", "{}", nullptr},
        {"costRecovery", "{}", nullptr},
        {"countrys", R"({"include": ["DE", "US"]})", R"({"include": ["us"]})"},
        {"appType", R"({"types": ["iaa"]})", "{}"},
        {"userGroup", R"({"value": 0})", "{}"},
        {"custom", R"({"key": "a_switch"})", R"({"key": "another"})"},
        {"channelName", R"({"regex": "Google.*"})", R"({"regex": "Google"})"},
        {"subChannelName", R"({"regex": "(RIG|MIG)_\\d"})", R"({"regex": "(RIG"})"},

        {"worthInterval", R"({"key": 1, "value": 0.5})", R"({"key": 2, "value": -1, "relp": "GT"})"},
        {"worthInterval", R"({"key": 1, "value": 0, "relp": "GT"})", R"({"value": 0, "relp": "GE"})"},
        {"timeInterval", R"({"key": 1, "value": 10})", R"({"value": 0, "relp": "GE"})"},
        {"timeInterval", R"({"key": 0, "value": 0, "relp": "GT"})", R"({"key": 1, "relp": "GT"})"},
        {"timeInterval", R"({"key": 2, "value": 10, "relp": "GT"})", nullptr},
        {"eventTotalWorthRange", "{}", nullptr},
        {"no such condition", nullptr, "{}"},
    };
    data()->addSpecificDayMinPlayMinutesConfigs("minutes", {{0, 15}, {1, 30}});
    data()->addSpecificDayMinPlayMinutesConfigs("more minutes", {{0, 15}, {1, 31}});
    data()->addSpecificDayMinPlayMinutesConfigs("no days", {});
    data()->addPlayTimeRatioOfDay1Configs("ratios", {{2, 0.1F}, {3, 0.5F}});
    for (const auto& test : cases) {
        const std::string start = std::string("{\"") + test.condition + "\": ";
        if (test.holds) {
            EXPECT_TRUE(holds(start + test.holds + "}")) << test.condition << test.holds;
        }
        if (test.fails) {
            EXPECT_FALSE(holds(start + test.fails + "}")) << test.condition << test.fails;
        }
    }
}

TEST_F(AWEConditionTest, LogMisspeltWordsOnceWhenTheyAreRead) {
    const LogCapture log;
    AWECombinedCondition group(parse(R"({"or": {"loginInRange": {"relp": "ge"},
                                                "todayInRange": {"timeType": "utc"},
                                                "playTimeRatioOfDay1": {"usedConfig": "ratio"},
                                                "subChannelName": {"regex": "(RIG"},
                                                "weightWorth": {"type": {"week": "loginDays"}},
                                                "maxLevel": {"valeu": 20},
                                                "userlevel": {}}})"),
                               &keys);
    for (const char* const mistake :
         {R"(/or/loginInRange/relp: "ge")", R"(/or/todayInRange/timeType: "utc")", " ratio", " (RIG",
          R"(/or/weightWorth/type: "week")", R"(/or/weightWorth/type/week: "loginDays")",
          R"(/or/maxLevel: "valeu")", R"(/or/userlevel: "userlevel")"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
    const std::vector<std::string> lines = log.lines();
    EXPECT_FALSE(group.getResult(*event));
    EXPECT_EQ(log.lines(), lines);
}

TEST_F(AWEConditionTest, FailBeforeTheirTime) {
    settings.values["GameLoginAndPlayTimeVector"] = "[1199, 600, 0, 0]";
    EXPECT_FALSE(holds(R"({"firstDayPlayTimeOver20": {}})"));
    settings.values["isHaveEventRecordForFirstDay20Mins"] = 1;
    EXPECT_TRUE(holds(R"({"firstDayPlayTimeOver20": {}})")) << "An older version of the app has seen it.";

    for (const char* const country : {"US", "AQ"}) {
        AdWorthUtils::getInstance()->_onCountryReallyChanged(country);
        EXPECT_FALSE(holds(R"({"costRecovery": {}})")) << "No ad was shown to the player from " << country;
    }
    AdWorthUtils::getInstance()->_onCountryReallyChanged("US");
    showAd("unit", 1199);
    EXPECT_FALSE(holds(R"({"costRecovery": {}})"));
    showAd("unit", 1);
    EXPECT_TRUE(holds(R"({"costRecovery": {}})"));

    AWECombinedCondition onlyOnceADay(parse(R"({"onlyOnceADay": {}})"), &keys);
    const std::unique_ptr<AdWorthEvent> sent =
        AdWorthEvent::create(parse(R"({"conditions": {}, "sendPlatform": {}})"), 8, &keys);
    sent->sendMsgToPlatform();
    EXPECT_FALSE(onlyOnceADay.getResult(*sent));
    engine.clock().advance(12h);
    EXPECT_TRUE(onlyOnceADay.getResult(*sent)) << "It is a new UTC day.";
}

TEST_F(AWEConditionTest, CompareThroughTheirOperator) {
    struct {
        const char* parameters;
        bool holds;
    } const cases[] = {
        {R"({"value": 20, "relp": "EQ"})", true},  {R"({"value": 20, "relp": "NE"})", false},
        {R"({"value": 19, "relp": "GT"})", true},  {R"({"value": 20, "relp": "GT"})", false},
        {R"({"value": 20, "relp": "GE"})", true},  {R"({"value": 21, "relp": "GE"})", false},
        {R"({"value": 21, "relp": "LT"})", true},  {R"({"value": 20, "relp": "LT"})", false},
        {R"({"value": 20, "relp": "LE"})", true},  {R"({"value": 19, "relp": "LE"})", false},
        {R"({"value": 19, "relp": "ge"})", false}, {R"({"value": 20})", true},
    };
    for (const auto& test : cases)
        EXPECT_EQ(holds(std::string(R"({"maxLevel": )") + test.parameters + "}"), test.holds)
            << test.parameters;
}

// What is missing once read as a number that every player has reached.
TEST_F(AWEConditionTest, NeverHoldWithoutTheValueThatTheyNeed) {
    data()->initAllTimeKey({1});
    for (const std::string condition :
         {R"("maxLevel": {"relp": "GT")", R"("maxLevel": {"relp": "GE", "value": "3")",
          R"("playTimeMins": {"relp": "GE")", R"("playTimeMins": {"relp": "GE", "value": 900, "coef": "2")",
          R"("interShowRate": {"relp": "GE")", R"("worthInterval": {"key": 1, "relp": "GE")",
          R"("timeInterval": {"key": 1, "relp": "GE")",
          R"("anyDayPlayTime": {"start": 0, "end": 1, "relp": "GE")",
          R"("loginInRange": {"start": 0, "end": 1, "relp": "GE")", R"("otherEvent": {)",
          R"("worthInterval": {"relp": "GE", "value": 0)", R"("todayInRange": {"start": 0)",
          R"("customInt": {"value": 0)", R"("gtLoginCount": {"value": 0)",
          R"("totalLevelPlayTime": {"value": 0, "startLevel": 1)", R"("channelName": {)",
          R"("daySendLimit": {"timeType": "UTC", "daySendTimesLimit": [1])"}) {
        const LogCapture log;
        EXPECT_FALSE(holds("{" + condition + "}}")) << condition;
        EXPECT_EQ(log.lines().size(), 1) << condition << log.text();
    }
}

TEST_F(AWEConditionTest, FormGroups) {
    struct {
        const char* group;
        bool holds;
    } const cases[] = {
        {R"({})", true},
        {R"(5)", false},
        {R"([])", true},  // as PHP writes {}
        {R"([{"maxLevel": {"value": 20}}])", false},
        {R"({"or": {"and": []}})", true},
        {R"({"or": []})", false},
        {R"({"or": {}})", false},
        {R"({"maxLevel": {"value": 20}, "userGroup": {"value": 9}})", false},
        {R"({"or": {"maxLevel": {"value": 20}, "userGroup": {"value": 9}}})", true},
        {R"({"and1": {"maxLevel": {"value": 20}}, "and2": {"or": {"userGroup": {"value": 9}}}})", false},
        {R"({"or1": {"maxLevel": {"value": 20}}})", false},
        {R"({"or": {"or1": {}, "and": {}}})", true},
    };
    for (const auto& test : cases)
        EXPECT_EQ(holds(test.group), test.holds) << test.group;
}

TEST_F(AWEConditionTest, TheTimeInLevelsIsFinalOnceThePlayerHasPassedThem) {
    AWECombinedCondition condition(
        parse(R"({"totalLevelPlayTime": {"value": 60, "startLevel": 1, "endLevel": 20, "relp": "LT"}})"),
        &keys);
    AWECombinedCondition reachesFurther(
        parse(R"({"totalLevelPlayTime": {"value": 60, "startLevel": 1, "endLevel": 21, "relp": "LT"}})"),
        &keys);
    EXPECT_TRUE(condition.getResult(*event));
    EXPECT_TRUE(reachesFurther.getResult(*event));
    LevelActionStatistics::getInstance()->levelActionHandle(0, 5, LEVEL_STATE_START);
    engine.clock().advance(2min);
    LevelActionStatistics::getInstance()->levelActionHandle(0, 5, LEVEL_STATE_FINISH);
    EXPECT_TRUE(condition.getResult(*event));
    EXPECT_FALSE(reachesFurther.getResult(*event)) << "Level 21 was not passed yet.";
}

TEST_F(AWEConditionTest, WorthIsFilledUpFromTheBackupIfEnoughAdsWereShown) {
    AdWorthStatistic::getInstance()->insertValueToMap(
        {"inter", AdShowType::interstitial, AdType_Interstitial_Admob, "admob"});
    GameTimeDataMonitor::getInstance();
    struct {
        const char* parameters;
        bool holds;
        float worth;
    } const cases[] = {
        {R"("value": 0.6, "c1": {"s": 3, "e": 3, "v": 2}, "c2": {"s": 0, "e": 3, "v": 0.6})", false, 0.5F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3}, "c2": {"s": 0, "e": 3, "v": 0.6})", true, 0.75F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 4}, "c2": {"s": 0, "e": 3, "v": 0.6})", true, 0.5F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3}, "c2": {"s": 0, "e": 3, "v": 0.7})", true, 0.5F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3}, "c2": {"s": 0, "e": 2, "v": 0.6})", true, 0.5F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3}, "c2": {"s": 3, "e": 3, "v": 1})", true, 0.75F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3}, "c2": {"s": 4, "e": 9, "v": 1})", true, 0.5F},
        {R"("value": 0.5, "c1": {"s": 3, "e": 3, "v": 3})", false, 0.5F},
    };
    // Three of five ads are from today.
    engine.clock().setWallTime(std::chrono::seconds(now - 86400));
    for (int i = 0; i < 5; i++) {
        if (i == 2)
            engine.clock().setWallTime(std::chrono::seconds(now));
        TorvexAdStatistics::getInstance()->recordAdShow("inter", false, 1);
    }
    for (const auto& test : cases) {
        AWECombinedCondition condition(
            parse(std::string(R"({"special0": {"key": 1, "relp": "GE", )") + test.parameters + "}}"), &keys);
        earn(0.5F, 0.25F);
        EXPECT_EQ(condition.getResult(*event), test.holds) << test.parameters;
        EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), test.worth) << test.parameters;
        EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1000), 0.75F - test.worth) << test.parameters;
    }
}

TEST_F(AWEConditionTest, TheBackupOfAnEarlierDayIsLost) {
    earn(0.5F, 0.25F);
    settings.values["GDTM_LastLoginSec"] = now - secondsPerDay;
    EXPECT_TRUE(holds(R"({"special0": {"key": 1, "value": 0.5, "c1": {}, "c2": {}}})"));
    EXPECT_EQ(data()->getUnsendWorthUSD(1000), 0);
    EXPECT_EQ(keys.worth, (std::set<int>{1, 1000})) << "Both are to gather worth.";

    earn(0.5F, 0.25F);
    AWECombinedCondition(parse(R"({"special0": {"key": 1, "value": 1, "c1": {}, "c2": {}}})"), &keys);
    EXPECT_EQ(data()->getUnsendWorthUSD(1000), 0.25F) << "A hot update has brought new events.";
}

TEST_F(AWEConditionTest, WorthKey0IsNotItsOwnBackup) {
    data()->updataUnsendWorthUSD(0, 0.5F);
    EXPECT_TRUE(holds(R"({"special0": {"key": 0, "value": 0.5, "c1": {}, "c2": {}}})"));
    EXPECT_EQ(data()->getUnsendWorthUSD(0), 0.5F);
}

TEST_F(AWEConditionTest, WorthIsReplacedByTheBackupOnceThatIsActive) {
    const std::string yes = R"({"maxLevel": {"value": 20}})";
    const std::string no = R"({"maxLevel": {"value": 21}})";
    struct {
        std::string parameters;
        bool holds;
        float worth;
        float backup;
    } const cases[] = {
        {R"("condition": )" + no + R"(, "active": )" + yes, false, 0.5F, 2},
        {R"("condition": )" + yes + R"(, "active": )" + yes, true, 2, 0},
        {R"("condition": )" + yes + R"(, "active": )" + no, true, 0.5F, 1.5F},
        {R"("condition": )" + yes, true, 0.5F, 1.5F},
        {R"("active": )" + yes, false, 0.5F, 2},
    };
    for (const auto& test : cases) {
        earn(0.5F, 2);
        EXPECT_EQ(holds(R"({"replenishWorth": {"key": 1, )" + test.parameters + "}}"), test.holds)
            << test.parameters;
        EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), test.worth) << test.parameters;
        EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1000), test.backup) << test.parameters;
    }
}

// An event may ask for the conditions of another one while the events are read.
TEST_F(AWEConditionTest, WorthThatWasNotReadYetIsKept) {
    AdWorthStatistic::getInstance()->insertValueToMap(
        {"inter", AdShowType::interstitial, AdType_Interstitial_Admob, "admob"});
    settings.values["GDTM_LastLoginSec"] = now;
    showAd("inter", 1);
    const std::set<int> stored = {1, 1000};
    for (const char* const group :
         {R"({"special0": {"key": 1, "value": 0, "relp": "GE", "c1": {"s": 3, "e": 3, "v": 1},
                           "c2": {"s": 3, "e": 3, "v": 1}}})",
          R"({"replenishWorth": {"key": 1, "condition": {}, "active": {}}})"}) {
        earn(0.5F, 0.25F);
        data()->clearAllKeysWhenRestart();
        EXPECT_TRUE(holds(group)) << group;
        data()->initAllWorthKey(stored);
        EXPECT_EQ(data()->getUnsendWorthUSD(1), 0.5F) << group;
        EXPECT_EQ(data()->getUnsendWorthUSD(1000), 0.25F) << group;
    }
}

TEST_F(AWEConditionTest, WorthClimbsTheLadderStepByStep) {
    earn(1, 0);
    const std::string climbs = R"({"worthLevel": {"key": 1, "base": {"US": 150}}})";
    EXPECT_FALSE(holds(climbs)) << "The country is unknown.";
    AdWorthUtils::getInstance()->_onCountryReallyChanged("US");
    EXPECT_FALSE(holds(climbs)) << "There is no ladder.";

    for (const float level : {100, 200, 500})
        data()->addWorthLevel(level);
    EXPECT_FALSE(holds(climbs)) << "The ladder begins higher in this country.";
    earn(3, 0);
    EXPECT_FALSE(holds(R"({"worthLevel": {"key": 1, "base": {"DE": 150}}})"));
    EXPECT_TRUE(holds(climbs));
    EXPECT_EQ(data()->getV3SendedWorthLevel(1), 200);
    earn(1.8F, 0);
    EXPECT_FALSE(holds(climbs)) << "This step was taken already.";
    earn(3, 0);
    EXPECT_TRUE(holds(climbs));
    EXPECT_EQ(data()->getV3SendedWorthLevel(1), 500);
    EXPECT_FALSE(holds(climbs));
    earn(9, 0);
    EXPECT_FALSE(holds(climbs)) << "There is no step above.";
    EXPECT_EQ(keys.worth, std::set<int>{1});
}

TEST_F(AWEConditionTest, WeightsChangeWhatAKeyGathers) {
    // It is day 4 only if the days are counted as the condition says.
    data()->getWeighting().createWorthRightType("half", parse(R"({"4": 0.5})"));
    EXPECT_FALSE(holds(
        R"({"weightWorth": {"key": 1, "value": 0.1, "timeType": "LOCAL", "type": {"half": "loginDayMax"}}})"));
    EXPECT_EQ(keys.worth, std::set<int>{1});
    data()->initAllWorthKey(keys.worth);
    data()->addUserOldTotalAdWorthNum(200);
    EXPECT_TRUE(holds(R"({"weightWorth": {"key": 1, "value": 0.1, "timeType": "LOCAL"}})"));

    EXPECT_TRUE(holds(R"({"eventTotalWorthRange": {"key": 1, "lower": 0.05, "upper": 0.15}})"));
    data()->addUserOldTotalAdWorthNum(200);
    EXPECT_FLOAT_EQ(data()->getUnsendWorthUSD(1), 0.15F) << "The upper end was reached.";
}

TEST_F(AWEConditionTest, LimitTheSendsOfADay) {
    const auto sent = [&](int count) { settings.values["7"] = count; };
    const std::string once =
        R"({"daySendLimit": {"timeType": "UTC", "daySendTimesLimit": {"3": 1, "4": 1}}})";
    sent(0);
    EXPECT_TRUE(holds(once));
    sent(1);
    EXPECT_FALSE(holds(once));
    engine.clock().advance(24h);
    EXPECT_TRUE(holds(once)) << "What was sent on earlier days does not count.";
    sent(2);
    EXPECT_FALSE(holds(once));
    engine.clock().advance(24h);
    EXPECT_TRUE(holds(once)) << "This day has no limit.";

    EXPECT_FALSE(holds(R"({"daySendLimit": {"timeType": "UTC", "daySendTimesLimit": {"5": 0}}})"));
    EXPECT_FALSE(holds(R"({"daySendLimit": {"timeType": "UTC", "daySendTimesLimit": {"four": 1}}})"));
    EXPECT_FALSE(holds(R"({"daySendLimit": {"daySendTimesLimit": {}}})"));
    EXPECT_TRUE(holds(R"({"daySendLimit": {"timeType": "UTC", "daySendTimesLimit": []}})"));
}

}  // namespace
