/*
 * Checks when a page may show an ad and which unit it then picks. The first tests feed JSON
 * settings to AdCheckChain and move the fake clock or the stored level to both sides of a limit.
 * The last one builds an AdPage from a chain, a pool and a bidder, and follows its choice as units
 * load and the rules change. Level, launch time, last interstitial and rules live in singletons,
 * so a test must store them before the check that depends on them.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdPage.h"

#include <gtest/gtest.h>

#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace std::chrono_literals;

namespace ad {
namespace {

class AdPageTest : public AdTest {
protected:
    // The 60 is the gap in seconds between interstitials that applies when the text has no "msg".
    static bool check(const std::string& ctrl, AdShowType showType = AdShowType::interstitial) {
        Json json;
        EXPECT_TRUE(parseJsonText(ctrl, &json)) << ctrl;
        return AdCheckChain(showType, json, 60).check();
    }
};

TEST_F(AdPageTest, ThePlayerMustHaveComeFarEnough) {
    TorvexFile::getInstance()->saveCurTimeToFirstLaunchSec();
    TorvexFile::getInstance()->setMaxLevel(4);
    EXPECT_TRUE(check("{}"));
    EXPECT_TRUE(check(R"({"level": 4, "d": 1})"));
    EXPECT_FALSE(check(R"({"level": 5})"));
    EXPECT_FALSE(check(R"({"level": 4, "d": 2})"));
    // The day of the first launch is day 1, so "d": 2 holds after 24 hours and not before.
    engine.clock().advance(24h);
    EXPECT_TRUE(check(R"({"level": 4, "d": 2})"));
}

TEST_F(AdPageTest, InterstitialsKeepADistance) {
    EXPECT_TRUE(check("{}")) << "There was none yet.";
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    engine.clock().advance(59s);
    EXPECT_FALSE(check("{}"));
    // "msg" replaces the default gap, and a gap that is just reached is enough: 59 of 59 seconds
    // pass, 59 of 60 do not.
    EXPECT_TRUE(check(R"({"msg": 59})"));
    EXPECT_TRUE(check(R"({"msg": 600})", AdShowType::video));
    engine.clock().advance(1s);
    EXPECT_TRUE(check("{}"));

    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    EXPECT_FALSE(check("{}"));
    // The last interstitial now lies in the future. If that blocked, none could be shown for a
    // whole day.
    engine.clock().setWallTime(FakeClock::start - 24h);
    EXPECT_TRUE(check("{}")) << "The player has set the clock back.";
}

TEST_F(AdPageTest, TheConditionThatDoesNotHoldIsNamed) {
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    // Several conditions fail at once, and the first in the order level, day, gap is named. The
    // gap fails in each case, as an interstitial was shown just now.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"level": 5, "d": 2})", R"("level": 5)"},
        {R"({"level": 0, "d": 2})", R"("d": 2)"},
        {R"({"d": 1, "msg": 9})", R"("msg": 9)"},
        {"{}", R"("showGap": 60)"},
    };
    for (const auto& [ctrl, name] : cases) {
        Json json;
        ASSERT_TRUE(parseJsonText(ctrl, &json));
        const AdCheckChain checks(AdShowType::interstitial, json, 60);
        ASSERT_TRUE(checks.findUnmet()) << ctrl;
        EXPECT_EQ(*checks.findUnmet(), name);
    }
}

TEST_F(AdPageTest, TheGameMayAddConditions) {
    bool holds = true;
    AdCheckChain checks;
    checks.addChecker(nullptr);
    EXPECT_TRUE(checks.check());
    checks.addChecker([&holds] { return holds; });
    EXPECT_TRUE(checks.check());
    // The checker is called again at each check(); a stored result would still be true.
    holds = false;
    EXPECT_FALSE(checks.check());
}

TEST_F(AdPageTest, ALoadedBidderGoesBeforeThePoolsAndHasNoFloor) {
    const auto pool = std::make_shared<AdPool>(AdShowType::interstitial, "unity",
                                               std::vector<std::string>{"pooled"}, "Static", "");
    AdBidder* const bidder =
        AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::interstitial, "chartboost", "bidding");
    const AdPage page(AdCheckChain(AdShowType::interstitial, {}, 0), {{"unity", pool}}, {bidder});
    const auto best = [&page] {
        const AdAdapter* const unit = page.getMaxPriceBiddable().getAdAdapter();
        return unit ? unit->getAdKey() : "";
    };
    EXPECT_EQ(best(), "");
    pool->getUnits()[0]->sdkCallbackOnAdLoaded();
    EXPECT_EQ(best(), "pooled");
    EXPECT_TRUE(page.isReady());

    const TestAssets assets;
    assets.write("ad_rule.json", R"({"groups": [{"ruleSets": ["high"], "condition": {}}],
        "ruleSet": {"high": {"BoundPrice": [{"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": 9}],
                                             "target": {"adShowType": "INTERSTITIAL"}}]}}})");
    AdRule::getInstance()->init();
    EXPECT_EQ(best(), "") << "It is not worth enough.";
    EXPECT_FALSE(page.isReady());

    AdPreloadListener listener;
    bidder->preloadAd(&listener);
    pass(1s);
    // The bound of 9 that ruled out the pooled unit is still in force, but it does not apply to
    // the bidder.
    EXPECT_EQ(best(), "bidding");
    EXPECT_TRUE(page.isReady());
    EXPECT_FALSE(page.isReadyToShowOnlyPlayWithinLevelAd());
    bidder->setRefreshable(false);
    EXPECT_TRUE(page.isReadyToShowOnlyPlayWithinLevelAd());
}

}  // namespace
}  // namespace ad
