/*
 * Takes ad units through loading, showing, closing, time limits and expiry, then checks the
 * factory that owns their keys and the queue their calls leave through. A unit's call reaches the
 * fake ad layer, whose reports come back to the unit and on to the listener while the engine
 * steps. So the cases call, let time pass, and then take the events heard, which also empties the
 * listener's list. The fake's behaviour is set for each key in its networks, and must be set
 * before the call it is meant for.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <spdlog/common.h>

#include "tests/tools/LogCapture.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/GBidRequestIdentifierGenerator.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/tools/LogManager.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

class AdUnitTest : public AdTest {
protected:
    // The key is the same each time, so further calls within a case return the first unit, and the
    // settings in ads.networks["unit"] apply to it.
    static AdAdapter* makeUnit(AdShowType type, const std::string& platform = "unity") {
        return AdAdapterFactory::getInstance()->getOrCreateAdapter(type, "unit", platform);
    }
};

TEST_F(AdUnitTest, AnInterstitialIsLoadedShownAndClosed) {
    AdAdapter* const unit = makeUnit(AdShowType::interstitial);
    unit->preload(&listener);
    EXPECT_FALSE(unit->isReady());
    pass(2s);
    EXPECT_THAT(listener.take(), ElementsAre("loaded"));
    EXPECT_TRUE(unit->isReady());

    unit->show(&listener);
    pass(1s);
    EXPECT_EQ(ads.openAd, "unit");
    // Showing uses up the loaded ad; another load is needed before the unit is ready again.
    EXPECT_FALSE(unit->isReady());
    ads.click();
    ads.close();
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("shown", "clicked", "closed"));
}

TEST_F(AdUnitTest, AnAdWhoseEndIsReportedBeforeItsOpeningIsNotOnTheScreen) {
    AdAdapter* const unit = makeUnit(AdShowType::interstitial);
    unit->preload(&listener);
    pass(2s);
    // Keeps the fake from opening the ad itself, so that the two reports below are the only ones
    // and arrive in the wrong order.
    ads.networks["unit"].shows = false;
    unit->show(&listener);
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdClosed);
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    // The listener gets the events in the order of their arrival, but the late opening does not
    // mark the ad as showing.
    EXPECT_THAT(listener.take(), ElementsAre("loaded", "closed", "shown"));
    EXPECT_FALSE(unit->isShowing()) << "It would load no ad that it wins on the server.";
}

TEST_F(AdUnitTest, AVideoGivesItsRewardBeforeItCloses) {
    AdAdapter* const unit = makeUnit(AdShowType::video);
    // No preload comes first, and the listener hears of no load.
    unit->showVideo(&listener);
    pass(1s);
    ads.click();
    ads.reward();
    ads.close();
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("video shown", "video clicked", "reward", "video closed"));
}

TEST_F(AdUnitTest, ALoadEndsAfter45SecondsAtTheLatest) {
    AdAdapter* const unit = makeUnit(AdShowType::interstitial);
    ads.networks["unit"].answers = false;
    unit->preload(&listener);
    pass(30s);
    // Restarts the limit: 74 s after the first load but only 44 s after this one, nothing has
    // timed out. The 2 s that follow pass the 45.
    unit->preload(&listener);
    pass(44s);
    EXPECT_THAT(listener.take(), IsEmpty()) << "The time begins anew with each load.";
    EXPECT_EQ(unit->getRequestTime(), 44);
    pass(2s);
    EXPECT_THAT(listener.take(), ElementsAre("timed out"));

    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("loaded"));
    EXPECT_TRUE(unit->isReady()) << "An ad that comes late is as good as any.";
}

TEST_F(AdUnitTest, FunctionsCanWaitForLoads) {
    AdAdapter* const unit = makeUnit(AdShowType::interstitial);
    std::string heard;
    const auto note = [&heard](const char* text) { return [&heard, text] { heard += text; }; };
    unit->registOnAdStartLoad("a", note("start "));
    // Registered before "a" but heard after it: the functions run in the order of their names. A
    // second function under a taken name is ignored, and a function stays registered after it has
    // run.
    unit->registOnAdLoaded("b", note("2 "));
    unit->registOnAdLoaded("a", note("1 "));
    unit->registOnAdLoaded("a", note("this name is taken "));
    unit->registOnAdLoadFailed("a", note("failed "));
    unit->registOnRequestDelayed("a", note("delayed "));
    unit->registOnRequestTimeout("a", note("timed out"));
    unit->preload(&listener);
    pass(2s);
    unit->unregistOnAdLoaded("a");
    // A load without a listener keeps the earlier one, which hears "loaded" a second time.
    unit->preload();
    pass(2s);
    EXPECT_EQ(heard, "start 1 2 start 2 ");
    EXPECT_THAT(listener.take(), ElementsAre("loaded", "loaded"));

    heard.clear();
    ads.networks["unit"].answers = false;
    unit->preload();
    // The delay is noticed within 11 s, yet the load goes on, and its limit still ends it within
    // the 51 s in all. A timeout does not count as a failure, so "failed " is never heard.
    unit->scheduleRequestDelayChecker();
    pass(11s);
    EXPECT_EQ(unit->getStateString(), "LoadingDelayed");
    pass(40s);
    EXPECT_EQ(heard, "start delayed timed out");
    EXPECT_THAT(listener.take(), ElementsAre("delayed", "timed out"));
}

TEST_F(AdUnitTest, FunctionsCanWaitForAVideo) {
    AdAdapter* const unit = makeUnit(AdShowType::video);
    std::string heard;
    unit->registOnAdClosed([&heard] { heard += "closed "; });
    const auto show = [&] {
        unit->showVideo([&heard] { heard += "reward "; }, [&heard] { heard += "end "; });
        pass(1s);
    };
    show();
    ads.reward();
    ads.close();
    pass(1s);
    // The function for closing runs at the reward as well as at the end, each time before the
    // function given to showVideo.
    EXPECT_EQ(heard, "closed reward closed end ");

    heard.clear();
    ads.networks["unit"].shows = false;
    show();
    pass(10s);
    // The end function also runs when the video does not open, so a caller that waits for it is
    // not left hanging. The function for closing stays silent then.
    EXPECT_EQ(heard, "end ") << "It could not be opened.";

    heard.clear();
    ads.networks["unit"].shows = true;
    unit->showVideo(&listener);
    pass(1s);
    ads.reward();
    pass(1s);
    EXPECT_EQ(heard, "closed ") << "The reward of the video before was never earned.";
}

TEST_F(AdUnitTest, ANetworkMayTakeMoreTime) {
    ads.networks["unit"].answers = false;
    makeUnit(AdShowType::interstitial)->preload(&listener);
    // Lifts the limit of the running load, so it has to come after preload. Without it, the 60 s
    // below would bring "timed out".
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnSdkAdContinue);
    pass(60s);
    EXPECT_THAT(listener.take(), IsEmpty());
}

// The next load once lost its time limit, and its pool then never loaded again.
TEST_F(AdUnitTest, AListenerMayLoadAgainAtOnce) {
    for (const bool fills : {true, false}) {
        listener.onEvent = [&](const std::string&, AdAdapter* unit) {
            listener.onEvent = nullptr;
            ads.networks["unit"].answers = false;
            // This load starts while the unit is still reporting the end of the last one. It must
            // keep its own limit, which runs out within the 60 s.
            unit->preload(&listener);
        };
        ads.networks["unit"].answers = true;
        ads.networks["unit"].fills = fills;
        makeUnit(AdShowType::interstitial)->preload(&listener);
        pass(60s);
        EXPECT_THAT(listener.take(), ElementsAre(fills ? "loaded" : "failed", "timed out"));
    }
}

TEST_F(AdUnitTest, ALoadedAdExpiresAfter20Minutes) {
    for (const AdShowType showType : {AdShowType::interstitial, AdShowType::banner}) {
        // Each show type needs a key of its own, since a known key would return the unit of the
        // round before.
        AdAdapter* const unit = AdAdapterFactory::getInstance()->getOrCreateAdapter(
            showType, getAdshowTypeString(showType), "admob");
        EXPECT_FALSE(unit->isExpired());
        unit->preload(&listener);
        pass(2s);
        // Only the clock moves here and the engine does not step, so it is the question itself
        // that finds the ad too old.
        engine.clock().advance(19min);
        EXPECT_TRUE(unit->isReady());
        engine.clock().advance(1min);
        EXPECT_FALSE(unit->isReady());
        EXPECT_EQ(unit->getStateString(), "Expired");
        EXPECT_THAT(listener.take(), ElementsAre("loaded")) << "A question notifies nobody.";
        unit->preload(&listener);
        pass(2s);
        EXPECT_TRUE(unit->isReady());
        EXPECT_THAT(listener.take(), ElementsAre("loaded"));
        engine.clock().setWallTime(FakeClock::start - 24h);
        EXPECT_TRUE(unit->isReady());
        // 20 minutes are enough although the clock was set back; an age taken from the load's wall
        // time alone would still be negative in the first round.
        engine.clock().advance(20min);
        EXPECT_FALSE(unit->isReady()) << "An ad also becomes old after the clock was set back.";
    }
}

TEST_F(AdUnitTest, TheNextBannerWaitsWhileOneStandsOnTheScreen) {
    AdAdapter* const unit = makeUnit(AdShowType::banner, "admob");
    unit->preload(&listener);
    pass(2s);
    unit->showBanner(&listener);
    pass(1s);
    EXPECT_THAT(listener.take(), ElementsAre("loaded", "banner shown"));
    // The ad on the screen no longer counts as ready; the one loaded below does, once the first is
    // reported closed.
    EXPECT_FALSE(unit->isReady());

    unit->preload(&listener);
    pass(2s);
    FakeAdLayer::report("unit", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    unit->visibleHide();
    // Taking these calls also forgets the showBanner from the first show, so the next check sees
    // only the one made by visibleShow.
    EXPECT_THAT(takeCalls("hideBanner"), ElementsAre("unit"));
    unit->visibleShow();
    EXPECT_THAT(takeCalls("showBanner"), ElementsAre("unit"));
    EXPECT_TRUE(unit->isReady());
    unit->releaseRes();
    EXPECT_FALSE(unit->isReady());

    listener.take();
    ads.networks["unit"].answers = false;
    unit->preload();
    // Releasing the banner does not end the unit's use; it can load again.
    EXPECT_EQ(unit->getStateString(), "Loading");
    pass(60s);
    EXPECT_THAT(listener.take(), IsEmpty()) << "This load has no time limit.";
}

TEST_F(AdUnitTest, ReportsAboutUnknownUnitsAreDropped) {
    LogCapture log;
    FakeAdLayer::report("nobody", &AdAdapter::sdkCallbackOnAdLoaded);
    pass(1s);
    EXPECT_THAT(log.take(), HasSubstr("\"nobody\""));
}

// From the game's launch on, only errors get through.
TEST_F(AdUnitTest, ANetworksRefusalIsLoggedOnceWithItsMessage) {
    // Lets the check below prove that the refusal is logged as an error, since lesser messages are
    // dropped.
    torvex::LogManager::getInstance()->setAllLogMode(spdlog::level::err);
    ads.networks["unit"].fills = false;
    const LogCapture log;
    for (int i = 0; i < 2; i++) {
        makeUnit(AdShowType::video)->preload(&listener);
        pass(2s);
    }
    EXPECT_THAT(
        log.lines(),
        ElementsAre(HasSubstr("Ads: The ad of the unit \"unit\" of unity cannot be loaded: no fill")));
}

TEST_F(AdUnitTest, LoadsLeaveOneByOneButAShowDoesNotWait) {
    for (const char* key : {"a", "b", "c"})
        AdPlatformUtils::preload(key);
    AdPlatformUtils::bidQueryPrice("d");
    AdPlatformUtils::show("e");
    // Sent at once, without a step of the engine and ahead of the four calls made before it.
    EXPECT_THAT(takeCalls("show"), ElementsAre("e"));
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("a"));
    pass(1s);
    EXPECT_THAT(takeCalls("preload"), ElementsAre("b", "c"));
    pass(1s);
    // The price query waits in the same queue as the loads. Had it left together with "b" and "c",
    // the check before would have forgotten it.
    EXPECT_THAT(takeCalls("bidQueryPrice"), ElementsAre("d"));
}

TEST_F(AdUnitTest, OnlyTheUnitsBoundToBidsLoadUnderABidsIdentifier) {
    const auto identifierOfNextLoad = [&](const char* platform) {
        // Makes the load below the first call on record. It leaves only after some steps, and
        // carries a second argument only when it has an identifier.
        ads.forgetCalls();
        AdAdapterFactory::getInstance()
            ->getOrCreateAdapter(AdShowType::video, platform, platform)
            ->preload(&listener);
        pass(1s);
        const auto arguments = ads.callsOf("preload").at(0).arguments;
        return arguments.size() > 1 ? std::get<std::string>(arguments[1]) : "";
    };
    AdConfig::_useSpecialBind = true;
    const std::string identifier = GBidRequestIdentifierGenerator::generateIdentifier(AdShowType::video);
    // The identifier is not spent by a unit that is not bound to bids, so the next load can still
    // take it.
    EXPECT_EQ(identifierOfNextLoad("admob"), "");
    EXPECT_EQ(identifierOfNextLoad("admob_bidding_bind"), identifier);
    EXPECT_EQ(identifierOfNextLoad("admob_bidding_bind"), "") << "It serves only once.";

    // Swaps the roles: now the plain "admob" unit takes the identifier and the bound one goes
    // without.
    AdConfig::_useSpecialBind = false;
    const std::string next = GBidRequestIdentifierGenerator::generateIdentifier(AdShowType::video);
    EXPECT_EQ(identifierOfNextLoad("admob_bidding_bind"), "");
    EXPECT_EQ(identifierOfNextLoad("admob"), next);
}

TEST_F(AdUnitTest, AKeyNamesOneUnitWhateverIsAskedFor) {
    AdAdapterFactory* const factory = AdAdapterFactory::getInstance();
    EXPECT_EQ(factory->getAdapter("unit"), nullptr);
    AdAdapter* const unit = makeUnit(AdShowType::video, "admob");
    // The key alone decides. The type and platform asked for later are ignored, and the unit is
    // not initialised again.
    EXPECT_EQ(makeUnit(AdShowType::interstitial, "unity"), unit);
    EXPECT_EQ(factory->getOrCreateBidderAdapter(AdType_Banner_Pangle_Bid, "unit", "pangle"), unit);
    EXPECT_EQ(factory->getAdapter("unit"), unit);
    EXPECT_THAT(takeCalls("init"), ElementsAre("unit"));
}

TEST_F(AdUnitTest, ThePoolDecidesTheTypeOfItsUnits) {
    constexpr auto typeOf = &AdAdapterFactory::adTypeForPlatform;
    EXPECT_EQ(typeOf(AdShowType::interstitial, "torvex"), 206);
    EXPECT_EQ(typeOf(AdShowType::interstitial, "admob_open"), 500);
    EXPECT_EQ(typeOf(AdShowType::banner, "smaato"), 405);
    EXPECT_EQ(typeOf(AdShowType::video, "pangle"), 310);
    LogCapture log;
    // A platform may have a type for one show type and none for another: "smaato" gives 405 as a
    // banner but 999 here.
    EXPECT_EQ(typeOf(AdShowType::interstitial, "smaato"), 999);
    EXPECT_EQ(typeOf(AdShowType::unknown, "admob"), 999);
    EXPECT_EQ(typeOf(AdShowType::video, "nobody"), 999);
    EXPECT_THAT(log.take(), HasSubstr("\"nobody\""));
}

TEST_F(AdUnitTest, SomeNetworksNeedAPriceForTheirAds) {
    EXPECT_TRUE(makeUnit(AdShowType::banner, "admob")->isCanLoad());
    AdAdapter pangle(AdType_Video_Pangle, "other", "pangle");
    AdWorthUtils::getInstance()->setEcpmForAdKey("other", 1);
    // A price of 1 is not enough until the country is known. It may be set before the country and
    // counts from then on, while a price of 0 blocks the load again.
    EXPECT_FALSE(pangle.isCanLoad()) << "The price depends on the country.";
    AdWorthUtils::getInstance()->_onCountryReallyChanged("DE");
    EXPECT_TRUE(pangle.isCanLoad());
    AdWorthUtils::getInstance()->setEcpmForAdKey("other", 0);
    EXPECT_FALSE(pangle.isCanLoad());
}

}  // namespace
}  // namespace ad
