/*
 * Gives the reader the JSON of one ad section and inspects the result: pools, bidders, placements,
 * the order of the units and the lowest level. Reading has effects outside the returned section as
 * well, which the tests check too: the priorities of the units go to the shared AdWorthStatistic,
 * mistakes to the log, and serious gaps to dialogs. No ad system is started; where a loaded ad is
 * needed, its adapter is told so directly. The show type is passed beside the text, since it
 * decides which priorities are replaced and which special cases apply.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"

#include <gmock/gmock.h>

#include <limits>

#include "tests/tools/LogCapture.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdPage.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class AdUtilsReaderTest : public AdTest {
protected:
    AdSection read(const std::string& text, AdShowType showType = AdShowType::interstitial) {
        Json section;
        // A text that does not parse fails the test and is printed, but reading goes on, so a
        // typing error in a test is not mistaken for a fault of the reader.
        EXPECT_TRUE(parseJsonText(text, &section)) << text;
        return AdUtilsReader(showType, section).read();
    }
    /// Reads a section with the pools "ironsource" and "torvex", the bidder "ironsource", and one placement
    /// that names both.
    AdSection readSpecialPools(AdShowType showType) {
        return read(R"({
            "pools": {"ironsource": {"preload_strategy": "Static", "ad_unit_list": ["a"]},
                      "torvex": {"preload_strategy": "Static", "ad_unit_list": ["b"]}},
            "bidders": {"ironsource": {"c": 1}},
            "pages": {"page": {"ctrl": {}, "pools": ["ironsource", "torvex"]}}})",
                    showType);
    }
};

TEST_F(AdUtilsReaderTest, TheLastUnitsOfAllPoolsComeFirst) {
    const AdSection section = read(R"({"pools": {
        "unity": {"preload_strategy": "Binary", "ad_unit_list": ["u0", "u1"]},
        "admob": {"preload_strategy": "Static", "ad_unit_list": ["a0", "a1", "a2"]}}, "pages": {}})");
    std::string keys;
    for (const AdPoolItem& item : section.poolItems)
        keys += item.adKey + " ";
    // Units are ordered by their index in their own list, highest first: a2 has index 2, then a1
    // and u1 have 1, then a0 and u0. At equal index admob precedes unity, although the text names
    // unity first. The index is also the priority.
    EXPECT_EQ(keys, "a2 a1 u1 a0 u0 ");
    EXPECT_EQ(AdWorthStatistic::getInstance()->getPriority("a2"), 2);
    // Without placements the minimum keeps its starting value, the largest int.
    EXPECT_EQ(section.lowestPageLevel, std::numeric_limits<int>::max());
}

// At the start, the units are those of the configuration that the last run has chosen.
TEST_F(AdUtilsReaderTest, TheUnitsOfAnEarlierConfigurationAreForgotten) {
    // Three sections are read in turn. The second one for interstitials replaces the first, so
    // "old" is unknown and yields -1, while the banner's priority from another show type stays.
    read(R"({"bidders": {"pangle": {"banner": 1}}})", AdShowType::banner);
    read(R"({"bidders": {"pangle": {"old": 1}}})");
    read(R"({"bidders": {"pangle": {"new": 2}}})");
    const AdWorthStatistic& units = *AdWorthStatistic::getInstance();
    EXPECT_EQ(units.getPriority("old"), -1);
    EXPECT_EQ(units.getPriority("new"), 2);
    EXPECT_EQ(units.getPriority("banner"), 1);
}

TEST_F(AdUtilsReaderTest, APlacementIsServedByThePoolAndTheBiddersOfAName) {
    const AdSection section = read(R"({
        "pools": {"chartboost": {"preload_strategy": "Static", "ad_unit_list": ["pooled"]}},
        "bidders": {"chartboost": {"bidding": 7}},
        "pages": {"both": {"ctrl": {"level": 8}, "pools": ["chartboost", "unknown"]},
                  "other": {"ctrl": {"level": 5}, "pools": []}}})");
    EXPECT_EQ(section.lowestPageLevel, 5);
    EXPECT_EQ(AdWorthStatistic::getInstance()->getPriority("bidding"), 7);

    const AdPage& page = *section.pages.at("both");
    // The pool's unit is loaded and the bidder is not, so the placement that names "chartboost"
    // finds "pooled". The unknown name beside it does no harm. The placement with no pools finds
    // nothing, although an ad is loaded in the section.
    section.pools.at("chartboost")->getUnits()[0]->sdkCallbackOnAdLoaded();
    ASSERT_TRUE(page.getMaxPriceBiddable().getAdAdapter());
    EXPECT_EQ(page.getMaxPriceBiddable().getAdAdapter()->getAdKey(), "pooled");
    EXPECT_FALSE(section.pages.at("other")->getMaxPriceBiddable().getAdAdapter());
}

TEST_F(AdUtilsReaderTest, APlacementWithoutALevelMakesTheLowestZero) {
    // A placement without a level counts as level 0, so the minimum of 0 and 3 is 0 and not 3.
    EXPECT_EQ(read(R"({"pools": {}, "pages": {"a": {"ctrl": {}, "pools": []},
                                              "b": {"ctrl": {"level": 3}, "pools": []}}})")
                  .lowestPageLevel,
              0);
}

TEST_F(AdUtilsReaderTest, OneNetworkIsLeftOutWhileAnotherAppPlaysMusic) {
    EXPECT_EQ(readSpecialPools(AdShowType::video).pools.size(), 2);
    // From now on the network is left out of the pools and of the bidders. It is the sole bidder
    // in this text, hence the empty list.
    ads.answer("is3rdAppMusicPlaying", true);
    const AdSection section = readSpecialPools(AdShowType::video);
    EXPECT_FALSE(section.pools.contains("ironsource"));
    EXPECT_THAT(section.bidders, IsEmpty());
}

TEST_F(AdUtilsReaderTest, InterstitialPlacementsMayLeaveOutTheHouseAds) {
    for (const bool active : {true, false}) {
        AdUtils::shared()->setInterstitialAdActivate(active);
        const AdSection section = readSpecialPools(AdShowType::interstitial);
        // The pool is read in both rounds, or at() would throw. What changes is whether the
        // placement may draw on it. The other pool has nothing loaded, so a result can come from
        // this one alone.
        section.pools.at("torvex")->getUnits()[0]->sdkCallbackOnAdLoaded();
        EXPECT_EQ(section.pages.at("page")->getMaxPriceBiddable().getAdAdapter() != nullptr, active);
    }
}

TEST_F(AdUtilsReaderTest, APoolWithAnUnknownStrategyStaysIdle) {
    // The strategy is matched with its case: "Static" is known, "static" is not. The pool still
    // gets a preloader, whose methods can be called but start nothing.
    const AdSection section =
        read(R"({"pools": {"admob": {"preload_strategy": "static", "ad_unit_list": ["a"]}}, "pages": {}})");
    AdPoolPreloader& preloader = section.pools.at("admob")->getPreloader();
    preloader.start(0, nullptr);
    preloader.reloadModel();
    EXPECT_FALSE(preloader.isRunning());
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
}

TEST_F(AdUtilsReaderTest, AMisspeltWordIsNamed) {
    // Each row pairs a text with a part of the line that it must log: first the place in the file,
    // then the word. The rows cover unknown keys, a value of the wrong type, a placement that
    // names an unknown pool, and a pool whose name belongs to no network.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"pools": {}, "page": {}})", "ad.json/ad/interstitials: \"page\""},
        {R"({"pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["a"], "timing": ""}}})",
         "pools/admob: \"timing\""},
        {R"({"pools": {}, "pages": {"After": {"ctrl": {"lvl": 5}, "pools": []}}})", "After/ctrl: \"lvl\""},
        {R"({"pools": {}, "pages": {"After": {"ctrl": {"level": "5"}, "pools": []}}})",
         "After/ctrl: \"level\" is not a number"},
        {R"({"pools": {}, "pages": {"After": {"ctrl": {}, "pools": ["admop"]}}})",
         "\"After\" names the unknown pool \"admop\""},
        {R"({"pools": {"admop": {"preload_strategy": "Static", "ad_unit_list": ["b"]}}})",
         "\"admop\" has no ads"},
    };
    for (const auto& [text, line] : cases) {
        // A new capture for each row keeps the lines of earlier rows from satisfying a later one.
        // It must exist before the text is read.
        const LogCapture log;
        read(text);
        EXPECT_THAT(log.text(), HasSubstr(line));
    }
}

TEST_F(AdUtilsReaderTest, WhatIsBrokenIsLeftOut) {
    EXPECT_THAT(read("[]").pages, IsEmpty());
    EXPECT_THAT(dialogs(), ElementsAre("缺少配置pools"));
    // The dialogs are taken from the recorded calls, so the first one has to go before the second
    // text is read.
    ads.forgetCalls();

    const AdSection section = read(R"({
        "pools": {"admob": [], "unity": {"preload_strategy": "", "ad_unit_list": [7]}},
        "bidders": {"chartboost": 1, "pangle": []},
        "pages": {"a": 1, "b": {"pools": []}, "c": {"ctrl": {}}, "d": {"ctrl": {}, "pools": [1, null]}}})");
    // A bad pool does not stop the checks: admob is a list instead of an object and is reported
    // three times, and unity is still examined after it. Bidders that are no objects are dropped
    // without a dialog.
    EXPECT_THAT(dialogs(), ElementsAre("池admob配置错误", "池admob缺少预加载策略", "池admob缺少广告单元",
                                       "池unity缺少预加载策略", "池unity缺少广告单元"));
    EXPECT_THAT(section.poolItems, IsEmpty());
    EXPECT_THAT(section.bidders, IsEmpty());
    // Of the four placements just "d" has both an object for "ctrl" and a list for "pools". The
    // entries of that list are no names, which does not cost it its place.
    EXPECT_EQ(section.pages.size(), 1);
}

}  // namespace
