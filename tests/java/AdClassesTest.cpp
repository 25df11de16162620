// Calls every method of the ad layer's Java classes from here, and every native method from Java. The bridge
// logs a method that is missing or has another signature, or that throws because it is not bound.

#include <nlohmann/json.hpp>

#include "engine/java/JavaCall.h"
#include "tests/java/JavaTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/RecordingAdListener.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"

using ad::AdPlatformUtils;
using testing::ElementsAre;
using testing::IsEmpty;

namespace java = engine::java;

namespace {

// The Java class that holds the native methods, with slashes between the parts of its name, as JNI
// expects.
constexpr const char* natives = "com/facebook/appevents/a/AdJniHelper";

class AdClassesTest : public JavaTest {
protected:
    // Runs after each test while the log still exists, since members are destroyed after this
    // body. So a test whose calls return nothing to compare still fails if one of them did not get
    // through.
    ~AdClassesTest() override {
        EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("Java:")))
            << "A method is missing or throws.";
    }

    // Reports from Java find their receiver by the name "unit", so they must use the same one.
    static ad::AdAdapter* makeUnit(ad::AdShowType type) {
        return ad::AdAdapterFactory::getInstance()->getOrCreateAdapter(type, "unit", "admob");
    }

    /// Returns what the unit told its listener, once that is as much as `count`.
    std::vector<std::string> waitFor(size_t count) {
        // Collects over several steps, because the events may arrive in different frames. It can
        // return more than `count` events, and fewer if the wait fails.
        std::vector<std::string> heard;
        EXPECT_TRUE(engine.stepUntil([&] {
            for (std::string& event : listener.take())
                heard.push_back(std::move(event));
            return heard.size() >= count;
        }));
        return heard;
    }

    MemorySettings settings;
    LogCapture log;
    RecordingAdListener listener;
    SteppedEngine engine;
};

TEST_F(AdClassesTest, TheDesktopHasTestAds) {
    ad::AdAdapter* const unit = makeUnit(ad::AdShowType::video);
    unit->preload(&listener);
    EXPECT_THAT(waitFor(1), ElementsAre("loaded"));
    unit->showVideo(&listener);
    EXPECT_THAT(waitFor(3), ElementsAre("video shown", "reward", "video closed"));
    // The second form of preload, with one more argument, must lead to the same event.
    unit->preload(&listener, "extra");
    EXPECT_THAT(waitFor(1), ElementsAre("loaded"));
}

TEST_F(AdClassesTest, TheAdLayerTakesEveryCall) {
    AdPlatformUtils::initPlatformAdapters(1, "app");
    AdPlatformUtils::initPlatformAdapters(1, "app", "extra");
    AdPlatformUtils::visibleShowBanner("unit");
    AdPlatformUtils::visibleHideBanner("unit");
    AdPlatformUtils::bidNotifyWin("unit", 1);
    AdPlatformUtils::bidNotifyLoss("unit", 1);
    AdPlatformUtils::destructCallback("unit");
    AdPlatformUtils::initGDPRCMP("rules");
    AdPlatformUtils::autoShowPrivacyBanner(true);
    AdPlatformUtils::manualShowGDPRBanner();
    AdPlatformUtils::setMuteAd(true);
    AdPlatformUtils::setDebugMode(true);
    // There must be a unit for release to return true. The calls after it use the name of a unit
    // that has been released, and they must get through as well.
    makeUnit(ad::AdShowType::interstitial);
    EXPECT_TRUE(AdPlatformUtils::release("unit"));
    AdPlatformUtils::showWithAlpha("unit", 0.5F);
    AdPlatformUtils::nativeAdShow("unit");
    AdPlatformUtils::nativeAdClicked("unit");
    AdPlatformUtils::nativeAdClosed("unit");
    AdPlatformUtils::nativeAdChoiceClicked("unit");
    AdPlatformUtils::getNativeAdContent("unit");
    AdPlatformUtils::getFacebookAdCacheDir();
    java::callVoid(natives, "nativeUpdateGDPRConsent");
    // Lets whatever the calls have left for the next frame run before the log is checked.
    engine.step();
}

TEST_F(AdClassesTest, ReportsReachTheUnitInTheNextFrame) {
    ad::AdAdapter* const unit = makeUnit(ad::AdShowType::interstitial);
    unit->preload(&listener);
    unit->show(&listener);
    waitFor(2);  // The test ad has been shown and closed.

    // For the native methods that take nothing but the name of the unit.
    const auto report = [](const char* method) { java::callVoid(natives, method, {"unit"}); };
    report("nativeOnAdStartLoading");
    report("nativeOnAdLoaded");
    // The reports have been made but not delivered: the listener hears of them when the next frame
    // runs, and not inside the call from Java.
    EXPECT_THAT(listener.take(), IsEmpty());
    engine.step();
    EXPECT_THAT(listener.take(), ElementsAre("loaded"));
    EXPECT_TRUE(unit->isReady());

    report("nativeOnChangeLoadedState2Failed");
    engine.step();
    EXPECT_FALSE(unit->isReady());

    // This one also takes a flag and a text. The kinds of the arguments must match the Java
    // signature, or the call fails.
    java::callVoid(natives, "nativeOnAdLoadError", {"unit", true, "no fill"});
    report("onSdkAdContinue");
    report("nativeOnAdShow");
    java::callVoid(natives, "nativeOnAdmobPaidEvent", {"unit", 0.5F});
    report("nativeOnAdClicked");
    report("nativeOnVideoAdRewardGot");
    report("nativeOnAdClosed");
    engine.step();
    // "expired" stems from the change to failed further up, whose event was not taken there.
    // Continuing, the paid event and the reward cause no event for this interstitial. The others
    // keep the order in which they were reported.
    EXPECT_THAT(listener.take(), ElementsAre("expired", "failed", "shown", "clicked", "closed"));
}

TEST_F(AdClassesTest, PricesReachTheBidder) {
    ad::AdBidder* const bidder =
        ad::AdBidderFactory::getInstance()->getOrCreateAdapter(ad::AdShowType::video, "unity", "bidder");
    int answers = 0;
    bidder->requestPrice([&] { answers++; });
    ASSERT_TRUE(engine.stepUntil([&] { return answers > 0; }));
    EXPECT_EQ(bidder->getRawPrice(), 1) << "the price of the desktop's test ads";

    // The reports name the bidder by the last argument it was created with, and its values change
    // after a step.
    java::callVoid(natives, "nativeCallbackOnPriceReady", {"bidder", 0.5F});
    engine.step();
    EXPECT_EQ(bidder->getRawPrice(), 0.5F);
    java::callVoid(natives, "nativeCallbackOnGotEncryptCPM", {"bidder", "secret"});
    engine.step();
    EXPECT_EQ(bidder->getEncryptedCpm(), "secret");
    // An error takes back the price of 0.5 that was known before.
    java::callVoid(natives, "nativeCallbackOnPriceError", {"bidder", "why"});
    engine.step();
    EXPECT_EQ(bidder->getRawPrice(), 0);
}

TEST_F(AdClassesTest, TokensForTheBiddingServiceReachTheBidder) {
    // All bidders of this network are server bidders.
    auto* const bidder =
        static_cast<ad::AdServerBidder*>(ad::AdBidderFactory::getInstance()->getOrCreateAdapter(
            ad::AdShowType::interstitial, "amazon", "bidder"));
    int answers = 0;
    // Counts the answers, so the test can tell that each request gets one.
    const auto ask = [&] { bidder->generateBidToken(ad::RequestTiming::timer, [&] { answers++; }); };
    ask();
    ASSERT_TRUE(engine.stepUntil([&] { return answers == 1; }));
    EXPECT_EQ(bidder->takePoint(false)["encoded_price_points"], "test");

    ask();
    // The failure is reported before any frame has run since the request. It has to answer the
    // request too, or the one who asked would wait forever.
    java::callVoid(natives, "nativeOnGotQueryInfoFailed", {"bidder"});
    engine.step();
    EXPECT_EQ(answers, 2);
    // After the failure there is no point, and the one from the first request is not handed out
    // again.
    EXPECT_TRUE(bidder->takePoint(false).is_null());
}

TEST_F(AdClassesTest, AnAdThatPausesTheGameIsNotFollowedByAnother) {
    EXPECT_TRUE(ad::AdConditionGameResume::shared()->isResumeCanShow());
    // Takes effect immediately, without a step, unlike the reports to units and bidders.
    java::callVoid(natives, "nativeOnPauseGameByAd");
    EXPECT_FALSE(ad::AdConditionGameResume::shared()->isResumeCanShow());
}

}  // namespace
