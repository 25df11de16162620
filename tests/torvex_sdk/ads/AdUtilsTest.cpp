/*
 * Follows the ad facade through an app's life: consent and configuration at the launch, switching
 * ads off and on, and the interstitial for players who return. The fixture writes small
 * configuration files but starts nothing, so a test can replace a file before passGDPRCheck() or
 * initGDPR() reads it. Two clocks matter: pass() runs frames, while leave() moves the time without
 * any, and reports from the networks are delivered in frames. The later fixtures add the consent
 * question, which depends on the player's country, the campaign's country and the level reached.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

#include <gmock/gmock.h>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// The file that most tests start from, some after changing one part of it. Both placements have an
// empty "ctrl", so no condition holds an ad back. "serial" is chosen because an unknown type falls
// back to parallel, which shows that the value has really been read.
constexpr const char* adFile = R"({
    "version": "10.0.0", "package": "com.brisvale.test",
    "ad": {
        "platform_ids": [{"p": 0, "aid": "app"}, {"p": 9, "aid": "social", "extra": "more"}],
        "global": {"showGap": 20, "bci": 40, "preload_type": "serial"},
        "banners": {"pools": {}, "pages": {}},
        "interstitials": {
            "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["inter"]}},
            "pages": {"OnResume": {"ctrl": {}, "pools": ["admob"]}}},
        "videos": {
            "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["video"]}},
            "pages": {"LevelFail": {"ctrl": {}, "pools": ["admob"]}}}}})";

/// An app with an interstitial for those who return, and a video.
class AdUtilsTest : public AdTest {
protected:
    AdUtilsTest() {
        assets.write("app.txt", "version = 3\n");
        assets.write("ad.json", adFile);
        assets.write("sdk_event.json", "{}");
    }

    static AdUtils& facade() { return *AdUtils::shared(); }
    /// Starts the ads and waits until some are loaded.
    void start() {
        // The placement for returning players is named before consent starts the ads. The ten
        // seconds then give the units time to load.
        facade().setOnResumePage("OnResume");
        facade().passGDPRCheck();
        pass(10s);
    }

    /// Leaves the game for some time.
    void leave(std::chrono::seconds time) {
        facade().onPause();
        // The clock jumps while no frame runs, as in an app in the background. What the return
        // sets off therefore shows only after the caller has let frames run.
        engine.clock().advance(time);
        facade().onResume();
    }

    TestAssets assets;
};

TEST_F(AdUtilsTest, ConsentStartsTheAdsOnce) {
    facade().init();
    EXPECT_FALSE(facade().isInitialized());
    facade().passGDPRCheck();
    EXPECT_TRUE(facade().isInitialized());
    // Calls after the start are ignored. If one of them started the networks again, more than two
    // calls would be counted below.
    facade().passGDPRCheck();
    facade().init();

    const auto networks = ads.callsOf("initPlatformAdapters");
    ASSERT_EQ(networks.size(), 2);
    EXPECT_THAT(networks[0].arguments, ElementsAre(FakeAdLayer::Value(0), FakeAdLayer::Value("app")));
    EXPECT_THAT(networks[1].arguments,
                ElementsAre(FakeAdLayer::Value(9), FakeAdLayer::Value("social"), FakeAdLayer::Value("more")));
    // The app ID of platform 9 is also kept here, while its "extra" text is passed on as a third
    // argument. Platform 0 has none and gets two arguments.
    EXPECT_EQ(AdConfig::_facebookAppId, "social");
    EXPECT_EQ(facade().getInterstitialShowGap(), 20);
    EXPECT_EQ(facade().getAdPreloaderType(), AdPreloaderType::serial);
}

TEST_F(AdUtilsTest, ANetworkGetsNoFurtherTextInPlaceOfANumber) {
    std::string file = adFile;
    // The six characters are the word with its quotes, so the value becomes the number 5. The
    // network is still started, but without a third argument.
    file.replace(file.find(R"("more")"), 6, "5");
    assets.write("ad.json", file);
    facade().passGDPRCheck();
    EXPECT_THAT(ads.callsOf("initPlatformAdapters").at(1).arguments,
                ElementsAre(FakeAdLayer::Value(9), FakeAdLayer::Value("social")));
}

TEST_F(AdUtilsTest, AnAppWithoutAdsNeverStartsThem) {
    assets.write("app.txt", "version = 3\n[ad]\nisUseAdSdk = no\n");
    facade().passGDPRCheck();
    EXPECT_FALSE(facade().isInitialized());
}

TEST_F(AdUtilsTest, TheFirstLaunchWaitsForTheRemoteConfiguration) {
    assets.write("app.txt", "version = 3\n[ad_init]\nuse_dy_pricing = yes\n");
    // The new app.txt has to be read before consent is given. The completed update does not start
    // the ads at once in this case; they start between 14 and 16 s later.
    AdConfig::initAdConfig();
    facade().passGDPRCheck();
    facade().remoteConfigUpdateCompleted();
    pass(14s);
    EXPECT_FALSE(facade().isInitialized());
    pass(2s);
    EXPECT_TRUE(facade().isInitialized());
}

TEST_F(AdUtilsTest, AnIncompleteFileEndsTheApp) {
    // Each round gets a facade of its own instead of the shared one, so nothing is carried over
    // from the round before.
    struct Facade : AdUtils {};
    const std::pair<const char*, const char*> parts[] = {
        {"/version", "ad.json 配置文件version低于最低版本号"},
        {"/ad", "没有platform配置"},
        {"/ad/platform_ids", "没有platform配置"},
        {"/ad/global", "没有全局配置信息"},
        {"/ad/global/showGap", "没有插屏展示间隔配置"},
        {"/ad/global/bci", "没有banner刷新间隔配置"},
        {"/ad/banners", "没有Banner配置"},
        {"/ad/videos", "没有奖励视频配置"},
    };
    for (const auto& [missing, message] : parts) {
        Json file;
        ASSERT_TRUE(parseJsonText(adFile, &file));
        // The part is set to null and not removed, and null counts as not there. Exactly one
        // dialog is expected, so checking ends at the first gap: a null "/ad" gives the message
        // about the platforms and no more.
        file[Json::json_pointer(missing)] = nullptr;
        assets.write("ad.json", compactJsonText(file));
        ads.forgetCalls();

        Facade facade;
        facade.passGDPRCheck();
        EXPECT_FALSE(facade.isInitialized()) << missing;
        EXPECT_THAT(dialogs(), ElementsAre(message)) << missing;
    }
}

TEST_F(AdUtilsTest, MistakesInTheGlobalSettingsAreNamed) {
    Json file;
    ASSERT_TRUE(parseJsonText(adFile, &file));
    file["ad"]["platform_ids"][1]["p"] = "9";
    file["ad"]["global"]["showGap"] = "20";
    file["ad"]["global"]["preload_type"] = "Serial";
    assets.write("ad.json", compactJsonText(file));
    const LogCapture log;
    facade().passGDPRCheck();
    // The names of the types are matched with their case, and an unknown one falls back to
    // parallel. All three mistakes are logged, so the first does not end the reading.
    EXPECT_EQ(facade().getAdPreloaderType(), AdPreloaderType::parallel);
    for (const char* const mistake : {"ad.json/ad/platform_ids/1: \"p\" is not a number",
                                      "ad.json/ad/global: \"showGap\" is not a number",
                                      "ad.json/ad/global/preload_type: \"Serial\" is unknown"})
        EXPECT_THAT(log.text(), HasSubstr(mistake));
}

TEST_F(AdUtilsTest, TheLogTellsWhichConditionKeepsAnAdFromBeingShown) {
    Json file;
    ASSERT_TRUE(parseJsonText(adFile, &file));
    // Nobody asks for the banner below: starting the ads is enough to have its condition checked.
    // The other two are checked when they are asked for.
    file["ad"]["banners"]["pages"]["banner"] = {{"ctrl", {{"d", 2}}}, {"pools", Json::array()}};
    file["ad"]["interstitials"]["pages"]["OnResume"]["ctrl"] = {{"level", 5}};
    file["ad"]["videos"]["pages"]["LevelFail"]["ctrl"] = {{"level", 7}};
    assets.write("ad.json", compactJsonText(file));

    // The capture begins before the start, as the line about the banner is not tied to a later
    // request. No time passes before the two shows, so the conditions are judged without waiting
    // for a loaded ad.
    const LogCapture log;
    facade().passGDPRCheck();
    facade().getInterstitialUtils()->show("OnResume", nullptr);
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, nullptr);
    for (const char* const reason : {R"(at "banner": the condition "d": 2 does not hold)",
                                     R"(at "OnResume": the condition "level": 5 does not hold)",
                                     R"(at "LevelFail": the condition "level": 7 does not hold)"})
        EXPECT_THAT(log.text(), HasSubstr(reason));
}

TEST_F(AdUtilsTest, AVersionIsComparedNumberByNumber) {
    for (const char* const enough : {"10.0.0", "10", "10.0.0.1", "10.1", "11.0", "010.0.0", "10.0.0.0", ""})
        EXPECT_TRUE(AdUtils::compareWithMinVersion(enough, "10.0.0")) << enough;
    // "9.9.9" fails at its first number, as 9 is less than 10, although it would come later as
    // text. "10" passes above because further numbers are compared only as far as they matter:
    // absent ones do not make it lower. "x" and ".10" have no usable first number and count as too
    // low.
    for (const char* const tooLow : {"9.9.9", "9", "x", ".10", "10.-1"})
        EXPECT_FALSE(AdUtils::compareWithMinVersion(tooLow, "10.0.0")) << tooLow;
}

TEST_F(AdUtilsTest, WhileAdsAreOffEveryoneIsAnsweredAtOnce) {
    start();
    // Without this the refusals below would prove nothing: a video is loaded, and switching off is
    // what hides it.
    ASSERT_TRUE(facade().getVideoUtils()->hasVideo("LevelFail"));
    // The argument tells whether the choice is kept in the settings. Here it is saved, whereas
    // enableAdSystem(false) below switches ads on for this run and leaves the saved value at
    // false.
    facade().disableAdSystem(true);
    EXPECT_EQ(std::get<bool>(settings.values["adutils_isase_2938"]), false);

    EXPECT_FALSE(facade().getVideoUtils()->hasVideo("LevelFail"));
    std::vector<std::string> heard;
    facade().getVideoUtils()->showVideo(
        "LevelFail", [&heard] { heard.emplace_back("reward"); }, [&heard] { heard.emplace_back("closed"); });
    facade().getInterstitialUtils()->show("OnResume", [&heard](const InterstitialShowResult& result) {
        heard.push_back(std::to_string(result.code) + result.message);
    });
    // Both answers are there before any frame has run. The video's caller hears that it is closed
    // but gets no reward, and the interstitial's caller gets a code of its own, 10.
    EXPECT_THAT(heard, ElementsAre("closed", "10AdUtilsDisabledProxy"));
    EXPECT_FALSE(facade().getBannerAdUtils()->isBannerVisible());
    EXPECT_EQ(facade().getCurrentMaxReadyPrice(AdShowType::video, "LevelFail"), -1);
    leave(1s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty());

    facade().enableAdSystem(false);
    // The video is available again at once, with no time for loading, so switching off has not
    // thrown it away.
    EXPECT_TRUE(facade().getVideoUtils()->hasVideo("LevelFail"));
    EXPECT_EQ(std::get<bool>(settings.values["adutils_isase_2938"]), false);
}

TEST_F(AdUtilsTest, AdsThatWereOffSinceTheLaunchStartWhenTheyAreEnabled) {
    // The setting is written before the facade is first used in this test. Consent is then taken
    // note of but starts nothing, and enabling later needs no second consent.
    settings.values["adutils_isase_2938"] = false;
    facade().passGDPRCheck();
    EXPECT_FALSE(facade().isInitialized());
    facade().getHouseAd().onAsked();
    OrvAdLayerController::getInstance()->showInterstitial();
    facade().enableAdSystem(true);
    EXPECT_TRUE(facade().isInitialized());
    EXPECT_EQ(std::get<bool>(settings.values["adutils_isase_2938"]), true);
    EXPECT_FALSE(facade().getBannerAdUtils()->isBannerVisible()) << "It would lie above the house ad.";
    OrvAdLayerController::getInstance()->closeInterstitial();
    EXPECT_TRUE(facade().getBannerAdUtils()->isBannerVisible());
}

TEST_F(AdUtilsTest, WhoeverReturnsSeesAnInterstitial) {
    leave(1s);  // Nothing is there yet.
    start();
    ads.forgetCalls();

    facade().onResume();
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty()) << "Nobody had left.";

    // This marks the next absence as caused by the SDK. The mark does not last: the final absence
    // in this test does lead to an interstitial.
    AdConditionGameResume::shared()->pauseBySDK();
    leave(60s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty()) << "The SDK had opened something else.";

    leave(60s);
    // The clock jumps after the return but before a frame has run, which looks like a further
    // absence. The pending interstitial is dropped.
    engine.clock().advance(5s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty()) << "The player was away again.";

    leave(60s);
    // The first frame after the return shows nothing yet; the interstitial follows within the next
    // second. That delay leaves room for reports that tell why the player was away.
    engine.step();
    EXPECT_THAT(takeCalls("show"), IsEmpty());
    pass(1s);
    EXPECT_THAT(takeCalls("show"), ElementsAre("inter"));
}

// The network's reports wait until frames run again, which is after the return.
TEST_F(AdUtilsTest, NoInterstitialFollowsAVideo) {
    start();
    ads.networks["video"].shows = false;
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, nullptr);
    ads.forgetCalls();
    leave(60s);
    // Both reports are made after the return and handled in the first frame. They still show that
    // the absence was spent on a video, so this return brings no interstitial and the next one
    // does.
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdShow);
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty());
    leave(60s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), ElementsAre("inter"));
}

// Some dialogs go on only when an ad has ended.
TEST_F(AdUtilsTest, AnAdWhoseEndIsNotReportedEndsFiveSecondsAfterTheReturn) {
    start();
    std::string answer;
    facade().getInterstitialUtils()->show(
        "OnResume", [&answer](const InterstitialShowResult& result) { answer = result.message; });
    pass(30s);
    ads.forgetCalls();
    // Each return starts the five seconds anew. After the first one 4 s pass, then the player
    // leaves again, and after the second another 4 s are still too few. The 5 s below complete the
    // wait.
    for (int i = 0; i < 2; i++) {
        leave(60s);
        pass(4s);
        EXPECT_EQ(answer, "");
        EXPECT_THAT(takeCalls("show"), IsEmpty());
    }
    pass(5s);
    EXPECT_EQ(answer, "No end reported");
    leave(60s);
    // The new ad is open for more than five seconds by now. The rule applies to ads that were open
    // at the return, not to ones that open after it.
    pass(6s);
    EXPECT_THAT(takeCalls("show"), ElementsAre("inter"));
    EXPECT_TRUE(facade().getAdShowing()) << "This one has opened since the return.";
}

// Such an ad was once given up after the same time, while the player watched it.
TEST_F(AdUtilsTest, AnAdThatOpensAfterTheReturnStaysUntilItCloses) {
    start();
    ads.networks["video"].shows = false;
    std::vector<std::string> heard;
    facade().getVideoUtils()->showVideo(
        "LevelFail", [&heard] { heard.emplace_back("reward"); }, [&heard] { heard.emplace_back("closed"); });
    leave(60s);
    // This frame has to run before the report is made. The opening then counts as one after the
    // return, so the five-second rule does not apply.
    engine.step();
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdShow);
    pass(20s);
    // A single level start leaves an open ad alone as well. The reward is told before the close,
    // in the order of the reports.
    facade().onLevelStart();
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_TRUE(facade().hasOpenAd());
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdClosed);
    pass(1s);
    EXPECT_THAT(heard, ElementsAre("reward", "closed"));
    EXPECT_FALSE(facade().hasOpenAd());
}

// The report of the opening is delivered in the first frame after the return.
TEST_F(AdUtilsTest, AnAdThatHasOpenedWhileThePlayerWasAwayMayBeOver) {
    start();
    ads.networks["video"].shows = false;
    bool isOver = false;
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, [&isOver] { isOver = true; });
    facade().onPause();
    // The report is made between leaving and returning but handled in a frame after the return.
    // The video must count as opened during the absence, so it is given up between 4 and 6 s after
    // the return and its caller is told that it has closed.
    FakeAdLayer::report("video", &AdAdapter::sdkCallbackOnAdShow);
    facade().onResume();
    pass(4s);
    EXPECT_FALSE(isOver);
    pass(2s);
    EXPECT_TRUE(isOver);
    EXPECT_FALSE(facade().hasOpenAd());
}

// The player can decline the revive while its video is opening. The next dialog asks for an interstitial.
TEST_F(AdUtilsTest, NoInterstitialOpensAboveAVideo) {
    start();
    ads.networks["video"].shows = false;
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, nullptr);
    ads.forgetCalls();
    facade().getInterstitialUtils()->show("OnResume", nullptr);
    EXPECT_THAT(takeCalls("show"), IsEmpty());
    // The pending video blocks interstitials during its ten seconds. Afterwards it may never open,
    // and the block ends.
    pass(11s);
    facade().getInterstitialUtils()->show("OnResume", nullptr);
    EXPECT_THAT(takeCalls("show"), ElementsAre("inter")) << "The video may never open.";
}

TEST_F(AdUtilsTest, NoInterstitialFollowsAVideoThatOpensAfterAReturn) {
    start();
    ads.networks["video"].shows = false;
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, nullptr);
    ads.forgetCalls();
    // The video reports no opening, so it may have been what the player saw in either absence.
    // Both returns stay without an interstitial.
    for (int i = 0; i < 2; i++) {
        leave(60s);
        pass(1s);
        EXPECT_THAT(takeCalls("show"), IsEmpty());
    }
}

// No frames run while an ad covers the game, so it cannot be known yet whether this one has opened.
TEST_F(AdUtilsTest, NoInterstitialFollowsAnAdThatMayHaveOpenedLate) {
    start();
    ads.networks["video"].shows = false;
    facade().getVideoUtils()->showVideo("LevelFail", nullptr, nullptr);
    // The time for opening has run out before the player leaves. The doubt about a late opening
    // covers one return; after the next one the interstitial comes again.
    pass(11s);
    ads.forgetCalls();
    leave(60s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), IsEmpty());
    leave(60s);
    pass(1s);
    EXPECT_THAT(takeCalls("show"), ElementsAre("inter"));
}

TEST_F(AdUtilsTest, TheGameCanReplaceThatInterstitial) {
    start();
    std::string page;
    // The function gets the name of the placement and replaces the show entirely. Waiting and the
    // checks on the return stay the same.
    facade().setCustomOnResume([&page](const std::string& name) { page = name; });
    leave(60s);
    pass(1s);
    EXPECT_EQ(page, "OnResume");
    EXPECT_THAT(takeCalls("show"), IsEmpty());
}

TEST_F(AdUtilsTest, WhatReplacesItMayWithdrawItself) {
    start();
    const auto owned = std::make_shared<int>();
    long owners = 0;
    facade().setCustomOnResume([owned, &owners](const std::string&) {
        // The function removes itself while it runs. If it were destroyed on the spot, what it has
        // captured would be gone before the next line uses it. The count of 2 is the test's own
        // pointer plus the copy in the function; 1 afterwards shows that the function has been
        // released.
        facade().setCustomOnResume(nullptr);
        owners = owned.use_count();
    });
    leave(60s);
    pass(1s);
    EXPECT_EQ(owners, 2) << "The function that runs is still there.";
    EXPECT_EQ(owned.use_count(), 1);
}

TEST_F(AdUtilsTest, ANewModelIsTakenOver) {
    start();
    auto* const strategy = StrategyConfigUtils::getInstance();
    AdConfig::_isDynamic = true;
    const FakeDevice device;
    device.write("device/dynamic_ad/rc_config.zip", "");
    strategy->setModelConfigVersion(3);
    // The downloaded version is 3 in both cases. The first algorithm leaves the current version at
    // 0, and after the change the same call takes over 3.
    AdConfig::_dyPricingAlgorithm = AdConfig::dataCollectionPricing;
    facade().remoteConfigUpdateCompleted();
    EXPECT_EQ(strategy->getModelCurVersion(), 0) << "This algorithm needs no model.";
    AdConfig::_dyPricingAlgorithm = AdConfig::modelPricing;
    facade().remoteConfigUpdateCompleted();
    EXPECT_EQ(strategy->getModelCurVersion(), 3);
}

// ---- Consent

class AdConsentTest : public AdUtilsTest {
protected:
    AdConsentTest() {
        // This replaces the file of the base fixture, so it has to be written before initGDPR()
        // reads it.
        assets.write("app.txt", "version = 3\n[GDPR]\nruleset_id = rules\n");
        AdConfig::initGDPR();
    }

    /// Lets the country service have told a country.
    void findCountry(const std::string& country) {
        // The setting holds the country that the service has told, and the call below reports a
        // country as a campaign would. Setting both makes them agree; findCampaignCountry() alone
        // makes them differ.
        settings.values["awu_2oi2_ci1"] = country;
        findCampaignCountry(country);
    }
    static void findCampaignCountry(const std::string& country) {
        AdWorthUtils::getInstance()->_onCountryReallyChanged(country);
    }
    size_t countQuestions() const { return ads.callsOf("nativeAutoShowGDPR").size(); }
};

TEST_F(AdConsentTest, ElsewhereAdsStartAtOnce) {
    findCountry("US");
    // The argument is the level reached. In a country without the question the ads start within
    // this call, even at level 0.
    AdConfig::autoCheckPrivacyBanner(0);
    EXPECT_TRUE(facade().isInitialized());
    EXPECT_EQ(countQuestions(), 0);
    EXPECT_FALSE(AdConfig::shouldShowGDPR());
}

TEST_F(AdConsentTest, InEuropeThePlayerIsAskedOnceAfterTheFirstLevel) {
    findCountry("DE");
    AdConfig::autoCheckPrivacyBanner(0);
    EXPECT_EQ(countQuestions(), 0);
    AdConfig::autoCheckPrivacyBanner(1);
    // The question is still unanswered, but asking once is enough. The ads wait for the callback
    // and not for a further level.
    AdConfig::autoCheckPrivacyBanner(2);
    EXPECT_EQ(countQuestions(), 1);
    EXPECT_FALSE(facade().isInitialized());
    AdConfig::updateGDPRConsentCallBack();
    EXPECT_TRUE(facade().isInitialized());
    AdConfig::autoCheckPrivacyBanner(3);
    EXPECT_EQ(countQuestions(), 1);
    // This tells whether the rules apply in the player's country, not whether a question is still
    // due, so it stays true after the answer.
    EXPECT_TRUE(AdConfig::shouldShowGDPR());
}

TEST_F(AdConsentTest, AdsWaitThreeMinutesForAnAnswer) {
    findCountry("GB");
    AdConfig::autoCheckPrivacyBanner(1);
    pass(179s);
    EXPECT_FALSE(facade().isInitialized());
    pass(2s);
    EXPECT_TRUE(facade().isInitialized());
}

TEST_F(AdConsentTest, TheCountryMayBeFoundALittleLater) {
    AdConfig::autoCheckPrivacyBanner(1);
    pass(9s);
    // The check at level 1 has asked nothing, for want of a country, but it is remembered: the
    // question comes as soon as the country is known. From then on the ten-second wait no longer
    // starts the ads, as the check at 11 s shows.
    findCountry("FR");
    EXPECT_EQ(countQuestions(), 1);
    pass(2s);
    EXPECT_FALSE(facade().isInitialized());
}

// An ad for the players of one country reaches those next door, too.
TEST_F(AdConsentTest, ACampaignsCountryAndThePlayersOwnBothCount) {
    findCountry("DE");
    findCampaignCountry("US");
    // One of the two countries is enough. Here it is the player's own, DE; further down the
    // campaign's, CZ, while the player's is US.
    EXPECT_TRUE(AdConfig::shouldShowGDPR());
    findCountry("US");
    EXPECT_FALSE(AdConfig::shouldShowGDPR());
    findCampaignCountry("CZ");
    EXPECT_TRUE(AdConfig::shouldShowGDPR());
}

TEST_F(AdConsentTest, AnUnknownCountryDelaysAdsForTenSeconds) {
    AdConfig::autoCheckPrivacyBanner(1);
    pass(9s);
    EXPECT_FALSE(facade().isInitialized());
    pass(2s);
    EXPECT_TRUE(facade().isInitialized());
    // The ads have started without an answer by now, and a country that turns up later leads to no
    // question.
    findCountry("FR");
    EXPECT_EQ(countQuestions(), 0);
}

TEST_F(AdUtilsTest, ThePlayerIsAskedAlsoIfTheCountryServiceFailsAtFirst) {
    HttpServer server;
    server.answer({.status = 503});
    assets.write("app.txt", "version = 3\n[server]\ncountry = " + server.url());
    // For the game, no time passes until the answer is there.
    const auto awaitAnswer = [this](const std::function<bool()>& isThere) {
        // The server answers in real time, so the wait is limited by a real clock while the game
        // stands still at zero seconds per frame. Otherwise a slow answer could use up the ten
        // seconds after which ads start anyway. If the minute runs out, the checks that follow
        // fail.
        const auto end = std::chrono::steady_clock::now() + 1min;
        while (!isThere() && std::chrono::steady_clock::now() < end)
            engine.step(1, 0);
    };
    AdConfig::initGDPR();
    AdConfig::autoCheckPrivacyBanner(1);
    awaitAnswer([] { return AdWorthUtils::getInstance()->hasCountryServiceFailed(); });
    server.answer({.body = "DE"});
    // Enough for another request after the failure, and still short of the ten seconds.
    pass(6s);
    awaitAnswer([] { return AdWorthUtils::getServiceCountry() == "DE"; });
    EXPECT_THAT(ads.callsOf("nativeAutoShowGDPR"), SizeIs(1));
    EXPECT_FALSE(facade().isInitialized());
}

TEST_F(AdUtilsTest, AnAppWithoutAdsAsksOnlyOnce) {
    HttpServer server;
    server.answer({.body = "FR"});
    assets.write("app.txt", "version = 3\n[ad]\nisUseAdSdk = false\n[server]\ncountry = " + server.url());
    AdConfig::initGDPR();
    AdConfig::autoCheckPrivacyBanner(1);
    // The question does not depend on the ads being in use. As they never start here, their start
    // cannot be what keeps the question from being repeated.
    EXPECT_TRUE(engine.stepUntil([this] { return !ads.callsOf("nativeAutoShowGDPR").empty(); }));
    EXPECT_THAT(ads.callsOf("nativeAutoShowGDPR"), SizeIs(1));
}

// ---- A campaign for another continent has brought the player, who is not yet as far as the question.

struct CountryService {
    // Becomes the last part of the test's name, so it must be unique and made of letters and
    // digits.
    const char* name;
    HttpServer::Answer answer;
    // Tells whether the service's answer leads to the question, whatever the campaign's country
    // is.
    bool isInEurope = false;
    // If false, app.txt names no address, and the answer above is not used.
    bool exists = true;
};

class CampaignConsentTest : public AdUtilsTest, public testing::WithParamInterface<CountryService> {
protected:
    CampaignConsentTest() {
        // The answer and the campaign's country must be in place before initGDPR(), which may act
        // on both. The level for the question is raised to 5, so that level 1 is too early for it.
        server.answer(GetParam().answer);
        assets.write("app.txt", "version = 3\n[GDPR]\nmin_banner_show_level = 5\n[server]\n" +
                                    (GetParam().exists ? "country = " + server.url() : ""));
        adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
            {.fromType = adsource::FROM_FACEBOOK_API, .channel = "facebook", .country = "US"});
        AdConfig::initGDPR();
    }

    HttpServer server;
};

TEST_P(CampaignConsentTest, AdsWaitOnlyUntilTheCountryServiceHasAnsweredOrFailed) {
    AdConfig::autoCheckPrivacyBanner(1);
    EXPECT_FALSE(facade().isInitialized()) << "An ad for one country reaches those next door, too.";
    // An answer outside Europe, an error, a text that is no country and a service that is not
    // there all lead to the same end: the ads start without a question.
    if (!GetParam().isInEurope) {
        EXPECT_TRUE(engine.stepUntil([] { return facade().isInitialized(); }));
        return;
    }
    ASSERT_TRUE(engine.stepUntil([] { return AdConfig::shouldShowGDPR(); }));
    // The country is known, but level 1 is below the minimum of 5. Nothing is asked and the ads go
    // on waiting; at level 5 the question comes once.
    EXPECT_THAT(ads.callsOf("nativeAutoShowGDPR"), IsEmpty());
    AdConfig::autoCheckPrivacyBanner(5);
    EXPECT_THAT(ads.callsOf("nativeAutoShowGDPR"), SizeIs(1));
    EXPECT_FALSE(facade().isInitialized());
}

INSTANTIATE_TEST_SUITE_P(Services, CampaignConsentTest,
                         testing::Values(CountryService{"Agrees", {.body = "US"}},
                                         CountryService{"Disagrees", {.body = "FR"}, true},
                                         CountryService{"IsDown", {.status = 503}},
                                         CountryService{"TellsNoCountry", {.body = "?"}},
                                         CountryService{"DoesNotExist", {}, false, false}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
