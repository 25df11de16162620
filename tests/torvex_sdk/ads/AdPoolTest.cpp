/*
 * Drives the preloader of an AdPool through whole runs and checks which units are asked, in what
 * order, and how often the end is reported. A run begins with start(), which takes a callback;
 * pass() then moves the time on so that the fake ad layer can answer, and the strategy picks the
 * next unit from each result. The fixture counts the ends in finishedRuns and reads the outcome
 * for each unit through results(). The last tests cover how a pool treats the names of its
 * strategy and its timing.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"

#include <gmock/gmock.h>

#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

constexpr AdShowType interstitial = AdShowType::interstitial;

/// The strategy "Static" tries the units in the middle of the pool first: "c", then "d" and "e" if it has an
/// ad, or else "b" and "a".
class AdPoolTest : public AdTest {
protected:
    AdPoolTest() { AdFlowLogHandle::setAdRequestLogMode(true); }

    // The callback counts runs that have ended, not calls of start(), so a start that is dropped
    // leaves finishedRuns as it is.
    void start() {
        pool.getPreloader().start(0, [this](const std::vector<AdAdapter*>& units) {
            finishedRuns++;
            loadedUnits = units.size();
        });
    }

    /// Returns "1" for each unit of the last run that has an ad, and "0" for each that has none.
    static std::string results() {
        return AdFlowLogHandle::share(interstitial)->getAdPlatformRequestInfo("unity").strategy;
    }

    TestAssets assets;
    AdPool pool{interstitial, "unity", {"a", "b", "c", "d", "e"}, "Static", "Auto"};
    int finishedRuns = 0;
    size_t loadedUnits = 0;  ///< by the last run
};

TEST_F(AdPoolTest, ARunGoesOnAsItsStrategySays) {
    ads.networks["e"].fills = false;
    FakeAdLayer::report("c", &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    start();
    // A start during a run is dropped together with its callback, which is why one end is counted
    // below.
    start();
    pass(10s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("d", "e")) << "c has an ad already.";
    EXPECT_EQ(finishedRuns, 1);
    // c and d have ads and e has none, hence "110". The callback gets one unit all the same,
    // because c had its ad before the run.
    EXPECT_EQ(results(), "110");
    EXPECT_EQ(loadedUnits, 1);
    EXPECT_TRUE(pool.getUnits()[3]->isReady());

    pool.resestAdapterState();
    start();
    pass(10s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("c", "d", "e"));
    EXPECT_EQ(finishedRuns, 2);
    EXPECT_EQ(results(), "110");
}

// A second report during the moment before the end was once taken for that of another unit, and the run ended
// twice.
TEST_F(AdPoolTest, OnlyTheFirstReportAboutAUnitCounts) {
    for (const char* key : {"a", "b", "c"})
        ads.networks[key].answers = false;
    start();
    // c and b must each run out of time before a is asked, so time passes until a has a request
    // start.
    while (!pool.getUnits()[0]->getRequestStartTime())
        pass(1s);
    // This answer comes after the time of c is up and must not turn its "0" into a "1".
    FakeAdLayer::report("c", &AdAdapter::sdkCallbackOnAdLoaded);
    for (int i = 0; i < 3; i++)
        FakeAdLayer::report("a", &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    EXPECT_EQ(results(), "001") << "The first two took too long.";
    EXPECT_EQ(finishedRuns, 1);
}

// The first pool once never loaded again.
TEST_F(AdPoolTest, TheNextRunMayStartWhenTheLastOneEnds) {
    size_t unitsOfFirst = 0;
    pool.getPreloader().start(0, [&](const std::vector<AdAdapter*>& units) {
        // The callback itself starts the next run, so the pool must count as idle before it calls
        // back, or this start would be dropped. The list is read afterwards and must still hold
        // the three units of the first run.
        start();
        unitsOfFirst = units.size();
    });
    pass(10s);
    EXPECT_EQ(unitsOfFirst, 3);
    EXPECT_EQ(finishedRuns, 1);
}

TEST_F(AdPoolTest, TwoPoolsMayShareAUnit) {
    AdPool other(interstitial, "other", {"c"}, "Static", "");
    ads.networks["c"].seconds = 5;
    start();
    other.getPreloader().start(0, [this](const auto&) { finishedRuns++; });
    pass(10s);
    EXPECT_FALSE(other.getPreloader().isRunning());
    pass(310s);
    EXPECT_FALSE(pool.getPreloader().isRunning());
    EXPECT_EQ(finishedRuns, 2);
}

TEST_F(AdPoolTest, AUnitThatTheRulesStopCountsAsOneThatCannotLoad) {
    assets.write("ad_rule.json", R"({"groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}],
        "ruleSet": {"set": {"StopPreload": {"adId": ["c"]}}}})");
    start();
    pass(10s);
    // c fails without being asked, b is next and gets an ad, and the run ends before a: "01"
    // stands for c, then b.
    EXPECT_THAT(takeCalls("preload"), ElementsAre("b"));
    EXPECT_EQ(results(), "01");
}

TEST_F(AdPoolTest, AStrategyMayThinkOnAnotherThread) {
    assets.write("dynamic_ad/config_channel_idx.json", R"({"admob": {"x": 1, "y": 2}})");
    StrategyConfigUtils::getInstance()->initConfigFile();
    AdPool dynamic(interstitial, "admob", {"x", "y"}, "Dynamic", "Auto");
    bool finished = false;
    dynamic.getPreloader().start(0, [&finished](const auto&) { finished = true; });
    EXPECT_TRUE(dynamic.getPreloader().isRunning());
    EXPECT_TRUE(engine.stepUntil([&finished] { return finished; }));
}

TEST_F(AdPoolTest, WithoutAKnownStrategyNothingIsLoaded) {
    LogCapture log;
    AdPool unknown(interstitial, "unity", {"a"}, "static", "");
    EXPECT_THAT(log.take(), HasSubstr("The ad pool \"unity\" (inter) loads nothing: \"static\" is no"));
    // Names of strategies are case-sensitive. Such a pool does not call back, so nobody may wait
    // for the end of its run.
    unknown.getPreloader().start(0, [this](const auto&) { finishedRuns++; });
    unknown.getPreloader().reloadModel();
    pass(10s);
    EXPECT_FALSE(unknown.getPreloader().isRunning());
    EXPECT_EQ(finishedRuns, 0);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
}

TEST_F(AdPoolTest, TheConfigurationSaysWhenAPoolIsStarted) {
    const auto isStarted = [](const char* timing) {
        return AdPool(interstitial, "unity", {}, "Static", timing).isStartedByPasses();
    };
    EXPECT_TRUE(isStarted("Auto"));
    EXPECT_TRUE(isStarted(""));
    LogCapture log;
    // An unknown word is logged and then treated like "Auto".
    EXPECT_TRUE(isStarted("manual"));
    EXPECT_THAT(log.take(), HasSubstr("\"manual\" is no preload_timing"));
    EXPECT_FALSE(isStarted("Manual"));
    EXPECT_FALSE(isStarted("ADMOB_SPECIAL_BIND"));
    AdConfig::_useSpecialBind = true;
    EXPECT_TRUE(isStarted("ADMOB_SPECIAL_BIND"));
    // take() has emptied the log, so this shows that the words after "manual" raised no complaint.
    EXPECT_EQ(log.text(), "");
}

}  // namespace
}  // namespace ad
