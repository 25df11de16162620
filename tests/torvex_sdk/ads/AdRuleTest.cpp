/*
 * Checks how AdRule turns ad_rule.json into decisions: whether a unit may load, what it must be
 * worth and whether a show type is paused. A test writes the file into the fake device and has it
 * read by init(), by the first getInstance() or by a hot update. The conditions then pick one
 * group, whose rule sets are merged, and that choice stands until updateGroup() or a new file. The
 * figures behind conditions and bounds come from singletons for levels, shown ads and playing
 * time, which tests fill through their own methods or the stored settings.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"

#include <gmock/gmock.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

constexpr AdShowType interstitial = AdShowType::interstitial;

// The engine is the last member, so it is built after the fake device, settings and Java side and
// destroyed before them.
class AdRuleTest : public testing::Test {
protected:
    // Changes the file alone. The rules in use stay as they are until something makes the engine
    // read it.
    void write(const std::string& rules) { device.write("package/ad_rule.json", rules); }

    /// Writes a file with one group for everybody, and lets the engine read it.
    AdRule* load(const std::string& ruleSet, const std::string& pool = "[]") {
        write(R"({"version": "7", "groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
                  "global_config": {"bidding_pool": )" +
              pool + R"(}, "ruleSet": {"set": )" + ruleSet + "}}");
        AdRule::getInstance()->init();
        return AdRule::getInstance();
    }

    // Reads the name from the settings, where the chosen group is kept as well as in AdRule.
    static std::string storedGroup() {
        return engine::SettingsStore::getInstance()->getStringForKey("ad_rule_group");
    }

    // Parses and evaluates the condition anew at each call, so a test can repeat a question after
    // it has changed the clock or a figure.
    bool holds(const std::string& condition) {
        Json json;
        EXPECT_TRUE(parseJsonText(condition, &json)) << condition;
        return parseConfig(json)->evaluate();
    }

    FakeDevice device;
    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
};

TEST_F(AdRuleTest, WithoutAFileEverythingIsAllowed) {
    AdRule* const rule = AdRule::getInstance();
    // A bound of 0 means that no lowest price is set.
    EXPECT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Admob, "x"), 0);
    EXPECT_FALSE(rule->stopPreload(interstitial, AdType_Interstitial_Admob, "x"));
    EXPECT_FALSE(rule->adShowTypeStopShow(interstitial));
}

// The conditions of all groups may have to ask the database before an ad is shown, and one group's bounds.
TEST_F(AdRuleTest, AFileWithThousandsOfConditionsForOnePlayerIsRefused) {
    // Gives each file its own version and takes that as the sign of success: a refused file leaves
    // the old version in place. Both rule sets get the full number of bounds, so the accepted file
    // holds 4000 of them in all; the limit is not one for the whole file.
    const auto isRead = [this](int conditions, int bounds) {
        const auto listOf = [](int count) {
            // The empty entry comes first so that each further one can begin with a comma. The
            // list therefore has count + 1 entries.
            std::string list = "{}";
            for (int i = 0; i < count; i++)
                list += R"(,{"type": "inter_show_count"})";
            return "[" + list + "]";
        };
        const std::string version = std::to_string(conditions) + " " + std::to_string(bounds);
        const std::string ruleSet = R"({"BoundPrice": )" + listOf(bounds) + "}";
        write(R"({"version": ")" + version + R"(", "groups": [{"condition": {"type": "and", "conditions": )" +
              listOf(conditions) + R"(}}], "ruleSet": {"a": )" + ruleSet + R"(, "b": )" + ruleSet + "}}");
        AdRule::getInstance()->init();
        return AdRule::getInstance()->getVersion() == version;
    };
    // The limit lies between 1999 and 2000 conditions inside the outer "and", and between 2000 and
    // 2001 bounds in a rule set.
    EXPECT_TRUE(isRead(1999, 2000));
    EXPECT_FALSE(isRead(2000, 0));
    EXPECT_FALSE(isRead(0, 2001));
}

TEST_F(AdRuleTest, ConditionsCompareFiguresAboutThePlayer) {
    TorvexFile::getInstance()->setMaxLevel(20);
    // The level is 20, so GE and GT show on which side of the limit equality falls. "gt" is not
    // read as GT: for 20 against 20 GT fails and "gt" holds. An unknown figure does not count as
    // 0, since even EQ 0 fails. An "or" without conditions holds, though no part of it does.
    struct {
        const char* condition;
        bool holds;
    } const cases[] = {
        {R"({})", true},
        {R"({"type": "max_level_id", "operator": "GE", "value": 20})", true},
        {R"({"type": "max_level_id", "operator": "GT", "value": 20})", false},
        {R"({"type": "max_level_id", "operator": "NE", "value": 19})", true},
        {R"({"type": "max_level_id", "operator": "IN", "value": 20})", false},
        {R"({"type": "max_level_id", "operator": "gt", "value": 20})", true},
        {R"({"type": "is_new_user", "value": true})", true},
        {R"({"type": "is_new_user"})", false},
        {R"({"type": "no_such_figure", "operator": "EQ", "value": 0})", false},
        {R"({"type": "or"})", true},
        {R"({"type": "or", "conditions": [{"type": "max_level_id", "operator": "LT", "value": 5}, {}]})",
         true},
        {R"({"type": "and", "conditions": [{"type": "max_level_id", "operator": "LT", "value": 5}, {}]})",
         false},
    };
    for (const auto& test : cases)
        EXPECT_EQ(holds(test.condition), test.holds) << test.condition;
}

TEST_F(AdRuleTest, ConditionsKnowManyFigures) {
    // The first launch is put three days before the start of the fake clock. With the two minutes
    // that pass below, "time_limit" comes to 3 * 86400 + 120 seconds.
    constexpr int firstLaunch = FakeClock::start.count() - 3 * 86400;
    TorvexFile* const file = TorvexFile::getInstance();
    file->setFirstLaunchSec(firstLaunch);
    file->setFirstLaunchMin(firstLaunch / 60);
    file->setMaxLevel(20);
    file->addGameTotalTimeSec(3600);
    file->addLoginGameNum();
    file->addLoginGameNum();
    // This must be stored before the next line creates the monitor.
    settings.values["GameLoginAndSessionNum"] = "[4, 1, 0, 0]";
    GameTimeDataMonitor::getInstance();  // begins a session
    TorvexTool::getInstance()->setStartTime("GameTotalTime");
    engine.clock().advance(1min);
    // The two timers start a minute apart. At the end, two minutes after the first, the launch is
    // 60 seconds old while 120 seconds of play are added to the stored 3600.
    TorvexTool::getInstance()->setStartTime("LaunchTime");

    // Tells the statistics which show type and ad type a key belongs to, so that the shows
    // recorded below under the keys alone can be counted by type.
    AdWorthStatistic::getInstance()->insertValueToMap(
        {"inter", interstitial, AdType_Interstitial_Admob, "admob"});
    AdWorthStatistic::getInstance()->insertValueToMap(
        {"video", AdShowType::video, AdType_Video_Admob, "admob"});
    // The maximum of the first three is 3. The 9 comes fourth and must not count for
    // "inter_first_max" with a showCount of 3, though it does count as a show.
    for (const float worth : {1, 3, 2, 9})
        TorvexAdStatistics::getInstance()->recordAdShow("inter", false, worth);
    TorvexAdStatistics::getInstance()->recordAdShow("video", false, 1);
    LevelActionStatistics::getInstance()->levelActionHandle(0, 5, LEVEL_STATE_START);
    engine.clock().advance(1min);
    // A level that ends in failure still counts for "session_complete_level_count", which is 1
    // below.
    LevelActionStatistics::getInstance()->levelActionHandle(0, 5, LEVEL_STATE_FAIL);

    // "adShowType" is case-sensitive: "VIDEO" finds the one video, while "video" is not recognised
    // and gives the 4 interstitials.
    struct {
        const char* condition;
        int figure;
    } const cases[] = {
        {R"("type": "inter_show_count")", 4},
        {R"("type": "inter_first_max", "showCount": 3)", 3},
        {R"("type": "max_level_id")", 20},
        {R"("type": "today_ad_show_count", "adShowType": "VIDEO")", 1},
        {R"("type": "today_ad_show_count", "adShowType": "video")", 4},
        {R"("type": "session_complete_level_count")", 1},
        {R"("type": "active_day_count")", 1},
        {R"("type": "login_day")", 3},
        {R"("type": "session_count")", 6},
        {R"("type": "last_session_day_interval")", 2},
        {R"("type": "time_limit")", 3 * 86400 + 120},
        {R"("type": "launch_time_interval")", 60},
        {R"("type": "play_time_sec")", 3600 + 120},
        {R"("type": "total_login_count")", 2},
    };
    for (const auto& test : cases) {
        const std::string start = std::string("{") + test.condition + R"(, "operator": "EQ", "value": )";
        EXPECT_TRUE(holds(start + std::to_string(test.figure) + "}")) << test.condition;
        // The next higher value must fail, or a condition that holds for everything would pass the
        // test.
        EXPECT_FALSE(holds(start + std::to_string(test.figure + 1) + "}")) << test.condition;
    }
}

TEST_F(AdRuleTest, TheGapSinceAnInterstitialExistsOnlyAfterOne) {
    // Before the first interstitial there is no gap to compare, so both conditions fail. A gap
    // taken as 0 would fail here too, but a very long one would satisfy both.
    const std::string longAgo = R"({"type": "inter_show_gap", "operator": "GE", "value": 60})";
    const std::string notNow = R"({"type": "inter_show_gap", "operator": "NE", "value": 0})";
    EXPECT_FALSE(holds(longAgo));
    EXPECT_FALSE(holds(notNow));
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    engine.clock().advance(59s);
    EXPECT_FALSE(holds(longAgo));
    engine.clock().advance(1s);
    EXPECT_TRUE(holds(longAgo));
}

TEST_F(AdRuleTest, TheFirstGroupThatHoldsIsChosenAndReportedOnce) {
    device.write("package/sdk_event.json", R"({"activated": {"UpdateAdRuleGroup": null}})");
    // Counts the reports since the start of the test, so a later result of 2 means that one more
    // was sent.
    const auto reports = [this] {
        int count = 0;
        for (const auto& call : java.callsOf("SendGoogleAnalyticsEventLog"))
            count += std::get<std::string>(call.arguments[0]) == "UpdateAdRuleGroup";
        return count;
    };
    write(R"({"groups": [
        {"name": "veterans", "ruleSets": ["b"], "condition":
            {"type": "max_level_id", "operator": "GE", "value": 20}},
        {"name": "others", "ruleSets": ["a", "missing", "b"], "condition": {}},
        {"name": "never reached", "ruleSets": [], "condition": {}}],
        "ruleSet": {
            "a": {"StopPreload": {"adId": ["x"]}, "PauseShow": {"pause_show_type_normal": {}}},
            "b": {"StopPreload": {"adId": ["y"]}}}})");
    // The file is read here without init(), as AdRule is created by this first call.
    AdRule* const rule = AdRule::getInstance();
    EXPECT_EQ(rule->getGroupName(), "others");
    // A name without a rule set stays in the list and adds nothing. The sets are merged in this
    // order, section by section: the StopPreload of b replaces that of a as a whole, so "x" is
    // free again.
    EXPECT_EQ(rule->getRuleSetNameStr(), "a,missing,b,");
    EXPECT_FALSE(rule->stopPreload(interstitial, AdType_Interstitial_Admob, "x")) << "b overrides a.";
    EXPECT_TRUE(rule->stopPreload(interstitial, AdType_Interstitial_Admob, "y"));
    EXPECT_TRUE(rule->adShowTypeStopShow(AdShowType::video)) << "a still has the only pause.";
    EXPECT_EQ(storedGroup(), "others");

    TorvexFile::getInstance()->setMaxLevel(20);
    EXPECT_EQ(rule->getGroupName(), "others") << "The choice stays until it is made again.";
    EXPECT_EQ(reports(), 1);
    // The second call finds the same group again and must not report it a second time.
    for (int i = 0; i < 2; i++)
        rule->updateGroup();
    EXPECT_EQ(rule->getGroupName(), "veterans");
    EXPECT_EQ(storedGroup(), "veterans");
    EXPECT_EQ(reports(), 2);
    EXPECT_FALSE(rule->adShowTypeStopShow(AdShowType::video)) << "The pause belonged to the other group.";
}

TEST_F(AdRuleTest, OnlyTheUnitOfTheBiddingPoolThatFitsIsAllowed) {
    const std::string pool = R"([{"adType": "AdType_Interstitial_Facebook_Bid",
                                  "pool": {"A": 1.0, "B": 2.0, "C": 4.0}}])";
    // The bound of 2.5 picks the most expensive unit of the pool that costs no more, which is B at
    // 2.0. A is too cheap and C too expensive, so both are stopped. The second entry allows X by
    // name, without a look at the pool.
    const AdRule* const rule = load(R"({"BiddingPool": {"AdType_Interstitial_Facebook_Bid": [
        {"level": 1, "adid_type": "biddingpool", "bound":
            {"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": 2.5}]}},
        {"level": 1, "adid_type": "fixed", "adid": "X"}], "AdType_Interstitial_Admob_Bid": []}})",
                                    pool);
    const auto stopped = [&](const char* adId) {
        return rule->stopPreload(interstitial, AdType_Interstitial_Facebook_Bid, adId);
    };
    EXPECT_TRUE(stopped("A"));
    EXPECT_FALSE(stopped("B"));
    EXPECT_TRUE(stopped("C"));
    EXPECT_FALSE(stopped("X"));
    for (const AdType type : {AdType_Interstitial_Admob, AdType_Interstitial_Admob_Bid})
        EXPECT_FALSE(rule->stopPreload(interstitial, type, "A")) << "Its type has no levels.";
    // The bound of an allowed unit is that of its level, 2.5, and not its price in the pool, 2.0.
    EXPECT_FLOAT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Facebook_Bid, "B"), 2.5f);
    EXPECT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Facebook_Bid, "C"), 0);
    // Even A, the cheapest unit at 1.0, costs more than 0.5, so no unit fits.
    EXPECT_EQ(rule->getBiddingPoolAdId(AdType_Interstitial_Facebook_Bid, 0.5f), "");
}

TEST_F(AdRuleTest, TheAllowedUnitBecomesMoreExpensiveWithTheDaysOfPlay) {
    const AdRule* const rule =
        load(R"({"BiddingPool": {"AdType_Interstitial_Facebook_Bid": [
        {"level": 1, "adid_type": "biddingpool", "bound": {"type": "ActiveDayFix", "value":
            [{"activeDay": 0, "bound": 1}, {"activeDay": 1, "bound": 4}, {"activeDay": 2, "bound": 9}]}}]}})",
             R"([{"adType": "AdType_Interstitial_Facebook_Bid", "pool": {"A": 1, "B": 4}}])");
    const auto bound = [rule](const char* adId) {
        return rule->getBoundPrice(interstitial, AdType_Interstitial_Facebook_Bid, adId);
    };
    // On day 0 the bound is 1, and a price equal to the bound fits, so A is the unit.
    EXPECT_EQ(bound("A"), 1);
    EXPECT_EQ(bound("B"), 0);

    // Ten minutes of play make a day count.
    engine.clock().advance(10min);
    engine.step(120, 5);
    AdRule::getInstance()->updateGroup();
    EXPECT_EQ(bound("A"), 0);
    // A bound of 4 shows that the entry for day 1 is in use: that for day 2 would pick B too, but
    // with 9.
    EXPECT_EQ(bound("B"), 4);
}

TEST_F(AdRuleTest, TheBoundOfAUnitBeatsThatOfItsType) {
    const AdRule* const rule = load(R"({"BoundPrice": [
        {"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": 0.4}, {"activeDay": 3, "bound": 9}],
         "target": {"adShowType": "INTERSTITIAL"}},
        {"type": "ActiveDayFix", "value": [{"activeDay": 1, "bound": 5}], "target": {"adId": "cheap"}},
        {"type": "no such method", "target": {"adType": "AdType_Interstitial_Admob"}}]})");
    // This is active day 0, and the bound for "cheap" begins on day 1. The rule for the unit still
    // takes precedence, so the result is 0 and not the 0.4 of the show type.
    EXPECT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Admob, "cheap"), 0);
    // The rule for the ad type has an unknown method and is passed over, which leaves the bound of
    // the show type.
    EXPECT_FLOAT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Admob, "other"), 0.4f);
    EXPECT_EQ(rule->getBoundPrice(AdShowType::video, AdType_Video_Admob, "other"), 0);
}

TEST_F(AdRuleTest, BoundsMayFollowThePricesOfTheFirstAds) {
    AdWorthStatistic::getInstance()->insertValueToMap(
        {"inter", interstitial, AdType_Interstitial_Admob, "admob"});
    const auto show = [](std::initializer_list<float> worths) {
        for (const float worth : worths)
            TorvexAdStatistics::getInstance()->recordAdShow("inter", false, worth);
    };
    show({1, 5, 9});
    engine.clock().advance(24h);
    show({0, 2, 4, 9});
    const AdRule* const rule = load(R"({"BoundPrice": [
        {"type": "first_max_ratio", "ad_show_type": "INTERSTITIAL", "show_count": 2, "ratio": 0.8,
         "target": {"adId": "first"}},
        {"type": "active_day_ratio", "ad_show_type": "INTERSTITIAL", "show_count": 2,
         "value": [{"activeDay": 0, "ratio": 0.5}], "target": {"adType": "AdType_Interstitial_Admob"}}]})");
    // The first two ads ever shown were worth 1 and 5, so the bound is 5 * 0.8 = 4. The 9 came
    // third and does not count.
    EXPECT_FLOAT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Admob, "first"), 4);
    // With a ratio of 0.5 this comes from a figure of 3, so the method does not use the maximum of
    // 5 as the one above does.
    EXPECT_FLOAT_EQ(rule->getBoundPrice(interstitial, AdType_Interstitial_Admob, "other"), 1.5f);
}

TEST_F(AdRuleTest, InterstitialsPauseForSomeTimeAfterTheLastOne) {
    // The fraction of the duration is cut off: the pause of 60.9 seconds is over after 60.
    const AdRule* const rule = load(
        R"({"PauseShow": {"pause_show_type_fix_time": {"showTypes": ["INTERSTITIAL"], "duration_seconds": 60.9}}})");
    EXPECT_FALSE(rule->adShowTypeStopShow(interstitial));
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    engine.clock().advance(59s);
    EXPECT_TRUE(rule->adShowTypeStopShow(interstitial));
    EXPECT_FALSE(rule->adShowTypeStopShow(AdShowType::video));
    engine.clock().advance(1s);
    EXPECT_FALSE(rule->adShowTypeStopShow(interstitial));
}

TEST_F(AdRuleTest, MisspeltWordsAreLoggedWithTheirPlace) {
    // The capture must begin before getInstance(), since the mistakes are logged while the file is
    // being read.
    const LogCapture log;
    write(
        R"({"groups": [{"name": "a", "ruleSets": ["set", "sett"], "condition": {"type": "and", "conditions": [
                  {"type": "max_level_id", "operator": "lt", "value": 20},
                  {"type": "max_level", "operator": "LT", "value": 20},
                  {"type": "login_day", "operator": "LT", "valeu": "7"}]}, "ruleset": []}, {"condition": [{}]}],
              "global_config": {"bidding_pool": [{"adType": "Facebook", "pool": {}}]},
              "ruleSet": {"set": {
                  "PauseShow": {"pause_show_type_fix_time": {"showTypes": ["Interstitial"]}},
                  "StopPreload": {"adType": ["AdType_Admob"], "adShowType": ["video"]},
                  "BiddingPool": {"AdType_Facebook": [],
                                  "AdType_Interstitial_Admob": [{"adid_type": "pool"}]},
                  "BoundPrice": [{"type": "first_max", "target": {"adShowtype": "VIDEO"}}],
                  "PauseLoad": {}}},
              "groupes": []})");
    AdRule::getInstance();
    // Each text is the path to the mistake, with indexes for list entries, and then the wrong
    // word. An unknown key is named after the object that holds it. "valeu" leads to two messages,
    // one for the unknown key and one for the missing "value". One mistake does not end the
    // search, so the whole list must be found in a single reading.
    for (const std::string mistake :
         {R"(groups/0/ruleSets/1: "sett")", R"(groups/0/condition/conditions/0/operator: "lt")",
          R"(groups/0/condition/conditions/1/type: "max_level")",
          R"(groups/0/condition/conditions/2: "value" is missing)",
          R"(groups/0/condition/conditions/2: "valeu")", R"(groups/0: "ruleset")",
          "groups/1/condition: this is not a condition", R"(global_config/bidding_pool/0/adType: "Facebook")",
          R"(set/PauseShow/pause_show_type_fix_time/showTypes/0: "Interstitial")",
          R"(set/StopPreload/adType/0: "AdType_Admob")", R"(set/StopPreload/adShowType/0: "video")",
          R"(set/BiddingPool: "AdType_Facebook")",
          R"(set/BiddingPool/AdType_Interstitial_Admob/0/adid_type: "pool")",
          R"(set/BoundPrice/0/type: "first_max")", R"(set/BoundPrice/0/target: "adShowtype")",
          R"(ruleSet/set: "PauseLoad")", R"(ad_rule.json: "groupes")"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
    EXPECT_THAT(log.text(), HasSubstr("ad_rule.json/ruleSet/set"));
}

// The rules were once emptied before the new ones were read.
TEST_F(AdRuleTest, ADamagedHotUpdateLeavesTheRulesAsTheyAre) {
    const AdRule* const rule = load(R"({"StopPreload": {"adShowType": ["VIDEO"]}})");
    const LogCapture log;
    // The comma before the closing brace makes this invalid JSON.
    write(R"({"version": "8",})");
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.notify(
        {.success = true, .updatedPaths = {"ad_rule.json"}});
    // The file is looked at in a step of the engine after the notification, so the checks would
    // prove nothing without it.
    engine.step();
    EXPECT_EQ(rule->getVersion(), "7");
    EXPECT_EQ(rule->getGroupName(), "all");
    EXPECT_TRUE(rule->stopPreload(AdShowType::video, AdType_Video_Admob, ""));
    EXPECT_THAT(log.text(), HasSubstr("ad_rule.json"));
}

TEST_F(AdRuleTest, AHotUpdateBringsNewRules) {
    const AdRule* const rule = load(R"({"StopPreload": {"adShowType": ["VIDEO"]}})");
    // A file without groups and rule sets is valid. Once it is read, the old ban on videos must be
    // gone.
    write(R"({"version": "8"})");
    const auto& observers = TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers;
    // Neither notification may lead to a reading: the first does not list the rule file, and the
    // second reports a failed update. The new file is already in place, so a needless reading
    // would show up as version "8".
    observers.notify({.success = true, .updatedPaths = {"level.bin"}});
    observers.notify({.success = false, .updatedPaths = {"ad_rule.json"}});
    engine.step();
    EXPECT_EQ(rule->getVersion(), "7");
    observers.notify({.success = true, .updatedPaths = {"level.bin", "ad_rule.json"}});
    engine.step();
    EXPECT_EQ(rule->getVersion(), "8");
    EXPECT_FALSE(rule->stopPreload(AdShowType::video, AdType_Video_Admob, ""));
}

}  // namespace
