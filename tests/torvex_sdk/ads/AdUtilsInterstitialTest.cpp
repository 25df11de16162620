/*
 * Asks for interstitials by placement and checks what the caller is told, when, and how often. The
 * fixture's show() turns each result into one string and collects it in a list, which
 * takeAnswers() empties; a refusal lands there before show() returns, the end of an ad only after
 * frames have run. Reports of opening, closing and expiry come from the fake ad layer, either
 * through ads.close() or by hand through FakeAdLayer::report(). Between two shows the tests let
 * enough time pass for the gap between ads, unless the gap is what they test.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsInterstitial.h"

#include <gmock/gmock.h>

#include "engine/settings/SettingsStore.h"
#include "tests/torvex_sdk/ads/StartedAdsTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"

using testing::_;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

class AdUtilsInterstitialTest : public StartedAdsTest {
protected:
    /// Asks for an interstitial. `who` stands for the caller in the answers.
    void show(const std::string& page, const std::string& who = "") {
        // The callback keeps `this`, so the fixture must outlive a pending show. It also checks
        // for each answer that success goes with the code `closed` and no other. The string is
        // caller, code, message: "first " with code 1 and no message gives "first 1".
        interstitials->show(page, [this, who](const InterstitialShowResult& result) {
            EXPECT_EQ(result.success, result.code == AdUtilsInterstitial::closed);
            answers.push_back(who + std::to_string(result.code) + result.message);
        });
    }
    // Emptying the list while reading it makes a doubled answer visible, either as a second
    // element or in the next check.
    std::vector<std::string> takeAnswers() { return std::exchange(answers, {}); }

    AdUtilsInterstitial* const interstitials = AdUtils::shared()->getInterstitialUtils();
    std::vector<std::string> answers;
};

TEST_F(AdUtilsInterstitialTest, TheCallerIsAnsweredOnceWhenTheAdCloses) {
    show("page");
    pass(1s);
    EXPECT_EQ(ads.openAd, "inter");
    EXPECT_TRUE(AdUtils::shared()->getAdShowing());
    EXPECT_EQ(interstitials->getCurrentShowingPageName(), "page");
    EXPECT_THAT(takeAnswers(), IsEmpty());

    // The end is told twice, by a bare report and by closing the open ad. The list must still hold
    // a single answer afterwards.
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdClosed);
    ads.close();
    pass(5s);
    EXPECT_THAT(takeAnswers(), ElementsAre("1"));
    EXPECT_FALSE(AdUtils::shared()->getAdShowing());
    EXPECT_THAT(takeCalls("preload"), Contains("inter")) << "The next ad is loaded.";
}

TEST_F(AdUtilsInterstitialTest, AnAdWhoseOpeningIsReportedTwiceIsCountedOnce) {
    const int before = AdWorthDataUtils::getInstance()->getUserTotalAdShow();
    show("page");
    pass(1s);
    // The ad has already opened during the second before, so this is the second report for the
    // same show. Both totals may go up by one only.
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    EXPECT_EQ(TorvexFile::getInstance()->getTotalAdShowNum(), 1);
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdShow(), before + 1);
}

TEST_F(AdUtilsInterstitialTest, ARefusedShowIsAnsweredAtOnce) {
    show("no such page");
    EXPECT_THAT(takeAnswers(), ElementsAre("9AdPage not found"));
    show("late");
    EXPECT_THAT(takeAnswers(), ElementsAre("5AdPage is disabled"));
    // The low memory stays in force for the rest of the test. The last show() is nevertheless
    // answered with 3 and not 4, so a placement switched off by disableAdPage() is refused before
    // memory is looked at.
    ads.answer("getAvailableMemory", 100);
    show("page");
    EXPECT_THAT(takeAnswers(), ElementsAre("4Memory not safe"));
    // A refusal for lack of memory does not mark the placement as disabled; the mark comes from
    // disableAdPage().
    EXPECT_FALSE(interstitials->_isAdPageDisabled("page"));
    interstitials->disableAdPage("page");
    EXPECT_TRUE(interstitials->_isAdPageDisabled("page"));
    show("page");
    EXPECT_THAT(takeAnswers(), ElementsAre("3AdPage is disabled"));
    EXPECT_THAT(takeCalls("show"), IsEmpty());
}

TEST_F(AdUtilsInterstitialTest, WhoeverNoLongerWaitsIsNotAnswered) {
    EXPECT_THAT(interstitials->getPageNames(), ElementsAre("late", "open", "other", "page"));
    show("page");
    pass(1s);
    // Cancelling drops the callback but leaves the ad open. Its later end is told to nobody, and
    // the next show() is answered normally, so nothing of the cancellation remains.
    interstitials->cancelShowCallback();
    ads.close();
    pass(30s);
    EXPECT_THAT(takeAnswers(), IsEmpty());
    show("page");
    pass(1s);
    ads.close();
    pass(1s);
    EXPECT_THAT(takeAnswers(), ElementsAre("1"));
}

TEST_F(AdUtilsInterstitialTest, TheRulesCanForbidInterstitials) {
    assets.write("ad_rule.json", R"({"groups": [{"ruleSets": ["none"], "condition": {}}],
        "ruleSet": {"none": {"PauseShow": {"pause_show_type_normal": {"showTypes": ["INTERSTITIAL"]}}}}})");
    // The rules are written after the ads have started, so init() has to read them again. The
    // group has an empty condition and therefore applies to everyone.
    AdRule::getInstance()->init();
    show("page");
    EXPECT_THAT(takeAnswers(), ElementsAre("5AdPage is disabled"));
}

// A second caller once took the place of the first, who never heard that the ad had closed.
TEST_F(AdUtilsInterstitialTest, ARefusedCallerDoesNotReplaceTheOneWhoWaits) {
    show("page", "first ");
    show("other", "second ");
    // A null callback is allowed. This refused call has nobody to answer, and it must not clear
    // the callback of the first caller either.
    interstitials->show("other", nullptr);
    EXPECT_THAT(takeAnswers(), ElementsAre("second 5AdPage is disabled"));
    pass(1s);
    ads.close();
    pass(1s);
    EXPECT_THAT(takeAnswers(), ElementsAre("first 1"));
}

TEST_F(AdUtilsInterstitialTest, WithoutAnAdTheShowFailsAndOneIsLoaded) {
    show("page");
    pass(1s);
    // Filling stops before the ad closes, because closing loads the next one. The 30 s afterwards
    // outlast the gap between ads, so the refusal below is about loading (6) and not about the gap
    // (5).
    ads.networks["inter"].fills = false;
    ads.close();
    pass(30s);
    takeAnswers();

    show("page");
    EXPECT_THAT(takeAnswers(), ElementsAre("6No loaded"));
    ads.answer("isNetworkAvailable", false);
    show("page");
    EXPECT_THAT(takeAnswers(), ElementsAre("6No network"));
    ads.answer("isNetworkAvailable", true);
    // Nobody asks for an ad in the next 30 s, yet one is there at the end: loading is tried again
    // without a new show().
    ads.networks["inter"].fills = true;
    pass(30s);
    show("page");
    EXPECT_THAT(takeAnswers(), IsEmpty());
    pass(1s);
    EXPECT_EQ(ads.openAd, "inter");
}

TEST_F(AdUtilsInterstitialTest, SomeTimeMustPassBetweenTwoAds) {
    show("page");
    pass(15s);
    ads.close();
    // The gap counts from the end of an ad, not from its opening. At this point 34 s have passed
    // since show() but 19 s since the close, and the request is refused; at 21 s it is accepted.
    // It also holds between different placements.
    pass(19s);
    takeAnswers();
    show("other");
    EXPECT_THAT(takeAnswers(), ElementsAre("5AdPage is disabled"));
    pass(2s);
    show("other");
    EXPECT_THAT(takeAnswers(), IsEmpty());
}

// No network reports that it has failed to show an ad. The game once waited for its end for good.
TEST_F(AdUtilsInterstitialTest, AnAdThatDoesNotOpenFailsAfterTenSeconds) {
    ads.networks["inter"].shows = false;
    show("page");
    pass(9s);
    EXPECT_THAT(takeAnswers(), IsEmpty());
    pass(2s);
    EXPECT_THAT(takeAnswers(), ElementsAre("6Not opened"));
    // The failed show starts no gap: another ad may be asked for right away. Once that one has
    // opened, the ten-second limit no longer applies to it, as the 60 s below show.
    show("other");
    pass(1s);
    EXPECT_EQ(ads.openAd, "other inter");
    pass(60s);
    EXPECT_THAT(takeAnswers(), IsEmpty()) << "This one is open.";
}

TEST_F(AdUtilsInterstitialTest, AnAdThatExpiresBeforeItOpensFailsAsWell) {
    ads.networks["inter"].shows = false;
    show("page");
    pass(5s);
    // The expiry comes at 5 s, while the show is pending. It must not cancel the limit, or the
    // caller would wait for good; the answer still comes between 10 and 11 s.
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackChangeLoadedState2Failed);
    pass(6s);
    EXPECT_THAT(takeAnswers(), ElementsAre("6Not opened"));
}

// A level can start while the ad of the last one is opening. That ad was once replaced by another, which
// could then open above it.
TEST_F(AdUtilsInterstitialTest, AnAdThatIsOpeningMayOpenInTheNextLevel) {
    ads.networks["inter"].shows = false;
    show("page", "first ");
    pass(5s);
    // The level starts at 5 s and the ad opens at 8 s, still within its ten seconds. Until then no
    // other ad may be loaded in its place, and after the opening the first caller goes on waiting
    // for the close.
    AdUtils::shared()->onLevelStart();
    pass(3s);
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdShow);
    pass(15s);
    show("other", "second ");
    EXPECT_THAT(takeAnswers(), ElementsAre("second 5AdPage is disabled"));
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(takeAnswers(), ElementsAre("first 1"));
}

TEST_F(AdUtilsInterstitialTest, AnAdThatOpensLateIsKnownToBeOpen) {
    ads.networks["inter"].shows = false;
    show("page", "first ");
    pass(11s);
    EXPECT_THAT(takeAnswers(), ElementsAre("first 6Not opened"));
    // The caller has had its failure, so this opening brings no second answer, nor does the close
    // later on. What it changes is that the ad counts as open, which refuses others until it has
    // closed and the gap is over.
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdShow);
    pass(30s);
    show("other", "second ");
    EXPECT_THAT(takeAnswers(), ElementsAre("second 5AdPage is disabled"));
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdClosed);
    pass(30s);
    show("other", "third ");
    pass(1s);
    EXPECT_EQ(ads.openAd, "other inter");
    EXPECT_THAT(takeAnswers(), IsEmpty());
}

TEST_F(AdUtilsInterstitialTest, AnAdWhoseEndIsNotReportedHoldsUpNoOthersForLong) {
    show("page", "first ");
    pass(30s);
    show("other", "second ");
    EXPECT_THAT(takeAnswers(), ElementsAre("second 5AdPage is disabled"));

    AdUtils::shared()->onLevelStart();
    EXPECT_THAT(takeAnswers(), IsEmpty()) << "It may be a view above the level.";
    // One level start leaves an open ad alone; the second one ends it. The caller is then answered
    // with a failure, and the adapter is released.
    AdUtils::shared()->onLevelStart();
    EXPECT_THAT(takeAnswers(), ElementsAre("first 6No end reported"));
    EXPECT_FALSE(AdAdapterFactory::getInstance()->getAdapter("inter")->isShowing()) << "It may load again.";
    show("other", "third ");
    pass(1s);
    EXPECT_EQ(ads.openAd, "other inter");
    // This late end belongs to the unit that was given up. Reports are matched to the unit, so the
    // ad that is open now does not end with it.
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(takeAnswers(), IsEmpty()) << "That was the first ad.";
    ads.close();
    pass(1s);
    EXPECT_THAT(takeAnswers(), ElementsAre("third 1"));
}

TEST_F(AdUtilsInterstitialTest, AnAdOfTheLastLevelDoesNotFailTheOneOfThisLevel) {
    ads.networks["inter"].shows = false;
    show("page", "first ");
    pass(5s);
    FakeAdLayer::report("inter", &AdAdapter::sdkCallbackChangeLoadedState2Failed);
    AdUtils::shared()->onLevelStart();
    // The limit of the old show runs on across the level start and fails the first caller at ten
    // seconds. Nothing of it may reach the next ad, which stays open for 20 s below without an
    // answer.
    pass(6s);
    EXPECT_THAT(takeAnswers(), ElementsAre("first 6Not opened"));
    show("other", "second ");
    pass(20s);
    EXPECT_EQ(ads.openAd, "other inter");
    EXPECT_THAT(takeAnswers(), IsEmpty());
}

TEST_F(AdUtilsInterstitialTest, AnAppOpenAdHidesTheBanner) {
    AdUtilsBanner* const banner = AdUtils::shared()->getBannerAdUtils();
    // This placement hides the banner within show(), before the ad has opened. Each way in which
    // the ad can end or fail must therefore bring the banner back, and the sections below go
    // through them.
    show("open");
    EXPECT_FALSE(banner->isBannerVisible());
    pass(1s);
    ads.close();
    pass(1s);
    EXPECT_TRUE(banner->isBannerVisible());

    pass(30s);
    ads.networks["open"].shows = false;
    show("open");
    EXPECT_FALSE(banner->isBannerVisible());
    // One level start is enough here because the ad has not opened. An ad that is open is given up
    // at the second one.
    AdUtils::shared()->onLevelStart();
    EXPECT_TRUE(banner->isBannerVisible()) << "The ad has never opened.";

    pass(30s);
    show("open");
    EXPECT_FALSE(banner->isBannerVisible());
    pass(11s);
    EXPECT_TRUE(banner->isBannerVisible()) << "Nor has this one, and no level starts.";

    pass(30s);
    show("open");
    AdUtils::shared()->getVideoUtils()->showVideo("page", nullptr, nullptr);
    pass(11s);
    EXPECT_TRUE(banner->isBannerVisible()) << "The video lies above it anyway.";
}

TEST_F(AdUtilsInterstitialTest, ConversionEventsMayBeSentAtEachStep) {
    // The result is dropped. The call makes sure that the instance exists before the update is
    // announced below.
    event::AdWorthEventUtils::getInstance();
    assets.write("ad_worth_event.json", R"({"events": {
        "1": {"conditions": {}, "sendPlatform": {}, "sendingTime": ["interShouldShow"]},
        "2": {"conditions": {}, "sendPlatform": {}, "sendingTime": ["interShow"]},
        "3": {"conditions": {}, "sendPlatform": {}, "sendingTime": ["adShow"]}}})");
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.notify(
        {.success = true, .updatedPaths = {"ad_worth_event.json"}});
    pass(1s);
    // The number of times an event was sent is kept in the settings under the event's own name,
    // here "1", "2" and "3".
    const auto sendCounts = [] {
        std::vector<int> counts;
        for (const char* const name : {"1", "2", "3"})
            counts.push_back(engine::SettingsStore::getInstance()->getIntegerForKey(name));
        return counts;
    };

    show("page");
    // The first two events are sent within show(), the third when the opening is reported. Without
    // an ad just "interShouldShow" is sent again, which gives 2 and 1. The third count is left
    // open there, as other ads may have opened in the meantime.
    EXPECT_THAT(sendCounts(), ElementsAre(1, 1, 0));
    pass(1s);
    EXPECT_THAT(sendCounts(), ElementsAre(1, 1, 1));
    ads.networks["inter"].fills = false;
    ads.close();
    pass(30s);
    show("page");
    EXPECT_THAT(sendCounts(), ElementsAre(2, 1, _)) << "No interstitial was there.";
}

TEST_F(AdUtilsInterstitialTest, AClickIsValidIfThePlayerStaysAway) {
    TorvexFile* const file = TorvexFile::getInstance();
    // One round: wait out the gap, open an ad, click on it, stay away for the given time and close
    // it. 3 s count as a click but not as a valid one, 6 s count as both.
    const auto play = [&](std::chrono::seconds timeAway) {
        pass(30s);
        show("page");
        pass(1s);
        ads.click();
        pass(timeAway);
        ads.close();
        pass(1s);
    };
    play(3s);
    EXPECT_EQ(file->getTotalInterstitialAdClickNum_admob(), 1);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum(), 0);
    play(6s);
    EXPECT_EQ(file->getTotalInterstitialAdClickNum(), 2);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum(), 1);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum_admob(), 1);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum_facebook(), 0);

    // The ad is open for about as long as in the valid round, but without a click. The time alone
    // must not raise the count.
    pass(30s);
    show("page");
    pass(6s);
    ads.close();
    pass(1s);
    EXPECT_EQ(file->getTotalInterstitialAdValidClickNum(), 1) << "Nobody has clicked on this ad.";
}

TEST_F(AdUtilsInterstitialTest, ClicksAreCountedForTheLevelThatIsPlayed) {
    TorvexFile* const file = TorvexFile::getInstance();
    // The two levels differ on purpose: both clicks must be found under 4, the current level, and
    // not depend on 9, the highest.
    file->setMaxLevel(9);
    file->setCurLevel(4);
    show("page");
    pass(1s);
    ads.click();
    ads.click();
    pass(1s);
    EXPECT_EQ(file->getLevelAdClick(4), 2);
}

}  // namespace
}  // namespace ad
