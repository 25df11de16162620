/*
 * Plays rewarded videos on fake ad networks and checks what the caller, the game's music, the log,
 * the click counter and the bidding service notice. A test asks for a video with show(), reports
 * an opening, a reward or an end in the network's place, lets time go by with pass(), and then
 * compares what has arrived. The callbacks write into `events`, and takeEvents() empties it, so an
 * expectation covers only what came since the last look. The code under test sits behind shared
 * instances such as AdUtils::shared(), so the order of the steps within a test matters.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsVideo.h"

#include <gmock/gmock.h>
#include <spdlog/common.h>

#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/torvex_sdk/ads/GameMusic.h"
#include "tests/torvex_sdk/ads/StartedAdsTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/LogManager.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using namespace std::chrono_literals;

namespace ad {
namespace {

class AdUtilsVideoTest : public StartedAdsTest {
protected:
    /// Asks for a video. `who` stands for the caller in the events.
    void show(const std::string& page, const std::string& who = "") {
        // Both callbacks keep their own copy of `who`, because they can run long after show() has
        // returned and its temporary string is gone. With "first " the list receives "first
        // reward" and "first closed".
        videos->showVideo(
            page, [this, who] { events.push_back(who + "reward"); },
            [this, who] { events.push_back(who + "closed"); });
    }
    // Leaves the list empty, so an event that is told twice turns up as an unexpected entry in the
    // next look.
    std::vector<std::string> takeEvents() { return std::exchange(events, {}); }

    AdUtilsVideo* const videos = AdUtils::shared()->getVideoUtils();
    std::vector<std::string> events;
};

TEST_F(AdUtilsVideoTest, TheRewardAndTheEndAreToldOnce) {
    EXPECT_TRUE(videos->hasVideo("page"));
    show("page");
    pass(1s);
    EXPECT_EQ(ads.openAd, "video");
    EXPECT_TRUE(AdUtils::shared()->getAdShowingVideo());
    EXPECT_THAT(takeEvents(), IsEmpty());
    // Both reports arrive before any time passes, and still only one "reward" may come out of
    // them.
    for (int i = 0; i < 2; i++)
        ads.reward();
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("reward"));
    for (int i = 0; i < 2; i++)
        FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(5s);
    EXPECT_THAT(takeEvents(), ElementsAre("closed"));
    EXPECT_FALSE(AdUtils::shared()->getAdShowingVideo());
    EXPECT_TRUE(videos->hasVideo("page")) << "The next one is loaded.";
}

TEST_F(AdUtilsVideoTest, TheGamesMusicPausesUntilItCloses) {
    const GameMusic music;
    show("page");
    pass(1s);
    ads.click();
    ads.reward();
    pass(1s);
    EXPECT_FALSE(music.isPlaying);
    EXPECT_TRUE(music.isCovered);
    ads.close();
    pass(1s);
    EXPECT_TRUE(music.isPlaying);
    EXPECT_FALSE(music.isCovered);

    show("other");
    pass(1s);
    EXPECT_FALSE(music.isPlaying);
    EXPECT_TRUE(music.isCovered);
    AdUtils::shared()->onLevelStart();
    EXPECT_FALSE(music.isPlaying) << "It may be a view above the level.";
    // No end is reported for this video. One start of a level proves nothing yet, but the second
    // one has to end the wait, or the game would stay silent.
    AdUtils::shared()->onLevelStart();
    EXPECT_TRUE(music.isPlaying) << "The end was not reported.";
    EXPECT_FALSE(music.isCovered);

    pass(15s);
    show("page");
    pass(1s);
    ads.reward();
    pass(1s);
    ads.networks["other video"].shows = false;
    // No time passes before the check, so the request itself must give the music back.
    show("other");
    EXPECT_TRUE(music.isPlaying) << "The end of the first one was not reported, and the next does not open.";
}

// A player can tap the icon of a house ad while the ad of a network is opening.
TEST_F(AdUtilsVideoTest, TheGamesMusicWaitsForTheLastOfTwoAds) {
    const GameMusic music;
    OrvAdLayerController& houseAds = *OrvAdLayerController::getInstance();
    // Both orders are tried. With true, the network's ad closes first and the house ad second;
    // with false it is the other way round. The music may return only after the second close.
    for (const bool isHouseAdLast : {true, false}) {
        show("page");
        pass(1s);
        AdUtils::shared()->getHouseAd().onAsked();
        houseAds.showInterstitial();
        const auto close = [&](bool isHouseAd) {
            if (isHouseAd)
                houseAds.closeInterstitial();
            else
                ads.close();
            pass(15s);
        };
        close(!isHouseAdLast);
        EXPECT_FALSE(music.isPlaying);
        EXPECT_TRUE(music.isCovered);
        close(isHouseAdLast);
        EXPECT_TRUE(music.isPlaying);
        EXPECT_FALSE(music.isCovered);
    }
}

TEST_F(AdUtilsVideoTest, AVideoThatIsOpenWhenAdsAreSwitchedOffEndsAsAnyOther) {
    show("page");
    pass(1s);
    AdUtils::shared()->disableAdSystem(false);
    ads.reward();
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("reward"));
    // Leaving the app and coming back is the only sign of the end that this test gives. The caller
    // must hear "closed" within the six seconds that follow.
    AdUtils::shared()->onPause();
    AdUtils::shared()->onResume();
    pass(6s);
    EXPECT_THAT(takeEvents(), ElementsAre("closed")) << "The end was not reported.";
}

TEST_F(AdUtilsVideoTest, AClickIsCountedOnceAlthoughTheRewardAndTheEndFollow) {
    show("page");
    pass(1s);
    ads.click();
    pass(6s);
    ads.reward();
    pass(1s);
    ads.close();
    pass(1s);
    // The click on a video goes into the total of the interstitial ads. The reward and the close
    // must not add to it, although six seconds lie between the click and the reward.
    EXPECT_EQ(TorvexFile::getInstance()->getTotalInterstitialAdValidClickNum(), 1);
}

TEST_F(AdUtilsVideoTest, WhoeverClosesItTooEarlyGetsNoReward) {
    show("page");
    pass(1s);
    ads.close();
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("closed"));
}

TEST_F(AdUtilsVideoTest, TheLogTellsWhatHasBecomeOfTheReward) {
    constexpr const char* ad = "the unit \"video\" of admob at \"page\"";
    LogCapture log;
    show("page");
    pass(1s);
    ads.reward();
    ads.close();
    pass(15s);
    for (const char* const end : {" has opened.", " gives its reward.", " has closed."})
        EXPECT_THAT(log.text(), HasSubstr(ad + std::string(end)));

    // From here on only errors are logged, so the exact matches below also prove that a missing
    // reward is logged as an error, and as a single line.
    torvex::LogManager::getInstance()->setAllLogMode(spdlog::level::err);
    log.take();
    show("page");
    pass(1s);
    ads.close();
    pass(15s);
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr(ad + std::string(" has closed without a reward."))));
    log.take();
    show("page");
    pass(1s);
    videos->cancelVideoCallback();
    ads.reward();
    pass(1s);
    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("Nobody waits for the reward of " + std::string(ad))));
}

TEST_F(AdUtilsVideoTest, WhoeverNoLongerWaitsHearsNothing) {
    show("page");
    pass(1s);
    videos->cancelVideoCallback();
    ads.reward();
    ads.close();
    pass(1s);
    EXPECT_THAT(takeEvents(), IsEmpty());
}

TEST_F(AdUtilsVideoTest, WhatCannotBeShownEndsAtOnce) {
    for (const char* const page : {"no such page", "late"}) {
        EXPECT_FALSE(videos->hasVideo(page)) << page;
        // The list is read without letting time pass, so "closed" must be told before show()
        // returns. Callers have to cope with a callback that runs during their own call.
        show(page);
        EXPECT_THAT(takeEvents(), ElementsAre("closed")) << page;
    }
    EXPECT_THAT(takeCalls("show"), IsEmpty());
}

TEST_F(AdUtilsVideoTest, AskingForAVideoLoadsOne) {
    // Set before the close, so that the replacement which is loaded afterwards fails and the page
    // is left without a video.
    ads.networks["video"].fills = false;
    show("page");
    pass(1s);
    ads.close();
    pass(30s);
    takeEvents();

    show("page");
    EXPECT_THAT(takeEvents(), ElementsAre("closed"));
    pass(30s);
    // Nothing is loaded at the moment the network has ads again. The video must arrive within the
    // next 30 seconds without another call of show().
    ads.networks["video"].fills = true;
    EXPECT_FALSE(videos->hasVideo("page"));
    pass(30s);
    EXPECT_TRUE(videos->hasVideo("page"));
}

TEST_F(AdUtilsVideoTest, AVideoForLaterIsLoadedOnlyIfOneIsMissingThatMayBeShown) {
    EXPECT_FALSE(videos->loadVideo("page"));
    EXPECT_FALSE(videos->loadVideo("late"));
    EXPECT_FALSE(videos->loadVideo("no such page"));
    show("page");
    pass(1s);
    EXPECT_FALSE(videos->loadVideo("page")) << "The next one is loaded once this has closed.";
    ads.networks["video"].fills = false;
    ads.close();
    pass(15s);
    ads.networks["video"].fills = true;
    // Forgets the failed attempts to replace the video, so that the "preload" found below can only
    // come from loadVideo().
    ads.forgetCalls();
    ads.answer("isNetworkAvailable", false);
    EXPECT_FALSE(videos->loadVideo("page")) << "Nobody was asked.";
    ads.answer("isNetworkAvailable", true);
    EXPECT_TRUE(videos->loadVideo("page"));
    pass(15s);
    EXPECT_THAT(takeCalls("preload"), testing::Contains("video"));
    EXPECT_FALSE(videos->loadVideo("page"));
}

TEST_F(AdUtilsVideoTest, TheBiddingServiceHearsOfAMissingVideoOnlyWhenOneIsWanted) {
    const HttpServer service;
    // The address must be in the file before reload(), and both must come before startRequest(),
    // for the bids to be asked of the test's own server.
    assets.write("app.txt", "version = 3\n[s2s_bidding]\norv_server_host = " + service.url() + "\n");
    TorvexAppConfig::getInstance()->reload();
    ads.networks["bidder"].token = "token";
    AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::video, "amazon", "bidder");
    AdServerBidPreloader& bids = *AdServerBidPreloader::getInstance();
    bids.startRequest();
    // Waits until the flag is down. Otherwise the last expectation would hold without hasVideo()
    // having done anything.
    ASSERT_TRUE(engine.stepUntil([&] { return !bids.isFirstSendAfterShowAd(AdShowType::video); }));

    engine.clock().advance(24h);  // The videos expire.
    ASSERT_TRUE(videos->loadVideo("page"));
    EXPECT_FALSE(bids.isFirstSendAfterShowAd(AdShowType::video));
    // This is more than a question: the answer that no video is there raises the flag, which
    // loadVideo() has left alone.
    ASSERT_FALSE(videos->hasVideo("page"));
    EXPECT_TRUE(bids.isFirstSendAfterShowAd(AdShowType::video));
}

TEST_F(AdUtilsVideoTest, AVideoWhoseEndIsNotReportedHoldsUpNoOthersForLong) {
    show("page", "first ");
    pass(15s);
    // This request is dropped while the first video counts as open. The second caller hears
    // nothing at all, not even "closed".
    show("other", "second ");
    EXPECT_EQ(ads.openAd, "video");
    EXPECT_THAT(takeEvents(), IsEmpty());

    AdUtils::shared()->onLevelStart();
    EXPECT_THAT(takeEvents(), IsEmpty());
    AdUtils::shared()->onLevelStart();
    EXPECT_THAT(takeEvents(), ElementsAre("first closed"));
    show("other", "third ");
    pass(1s);
    // These late reports belong to the first video, while the third caller's is open. The reward
    // still reaches the first caller, the end is not told again, and the third caller must not be
    // given either.
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("first reward"));
    ads.reward();
    ads.close();
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("third reward", "third closed"));
}

// It was once chosen again and again, until it would have been too old.
TEST_F(AdUtilsVideoTest, AVideoThatDoesNotOpenClosesAfterTenSecondsAndIsReplaced) {
    ads.networks["video"].shows = false;
    show("page");
    pass(9s);
    EXPECT_THAT(takeEvents(), IsEmpty());
    EXPECT_THAT(takeCalls("preload"), IsEmpty());
    // Nineteen seconds have now passed since the request. The limit lies between the two looks,
    // and exactly one new video is asked for.
    pass(10s);
    EXPECT_THAT(takeEvents(), ElementsAre("closed"));
    EXPECT_THAT(takeCalls("preload"), ElementsAre("video"));
    EXPECT_TRUE(videos->hasVideo("page"));
}

TEST_F(AdUtilsVideoTest, AVideoThatOpensLateStillGivesItsReward) {
    ads.networks["video"].shows = false;
    show("page", "first ");
    pass(11s);
    EXPECT_THAT(takeEvents(), ElementsAre("first closed"));
    EXPECT_TRUE(videos->getOpenAd().isOverdue());
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdShow);
    pass(1s);
    show("other", "second ");
    EXPECT_THAT(takeCalls("show"), ElementsAre("video")) << "The first one covers the game.";
    // The caller gets the reward after the end, the reverse of the usual order. The real close
    // adds nothing, since "first closed" was already told when the video was overdue.
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(takeEvents(), ElementsAre("first reward"));
}

}  // namespace
}  // namespace ad
