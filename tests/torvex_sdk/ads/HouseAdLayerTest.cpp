/*
 * Drives full-screen house ads from end to end: a server offers archives, the placement downloads
 * and unpacks them, a layer shows one, and taps or keys lead on from there. The tests then look at
 * pixels, calls to the Java side, reports on the server and events of the ad unit. promote() has
 * to come before open(), since it sets up the position "0" and waits for its files. An app takes
 * two neighbouring places in the list, so with red and green the indices 0 and 1 are red, 2 and 3
 * green. The numbers given to stage.step() decide whether an animation is running or over when a
 * check is made.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/WeakPtr.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/files/FileUtils.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"
#include "engine/ui/Control.h"
#include "engine/ui/TableView.h"
#include "lumora/tools/SceneBuilder.h"
#include "services/HouseAd.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/FindNodes.h"
#include "tests/tools/HouseAdServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Picture.h"
#include "tests/tools/RecordingAdListener.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/GameMusic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvInterstitialAdLayer.h"

namespace {

using namespace lumora::values;
using engine::Color3B;
using engine::Vec2;
using lumora::SceneBuilder;
using lumora::TargetType;
using testing::ElementsAre;

constexpr Vec2 closeButton = HouseAd::closeButton;
constexpr Vec2 downloadButton = HouseAd::downloadButton;
constexpr float cellSize = HouseAd::cellSize;

/// An app that the maker promotes. Its ad and its icon show a picture of one plain colour.
struct App {
    std::string name;
    engine::Color4B color;
};
const App red{"red", engine::red};
const App green{"green", engine::green};
const App blue{"blue", engine::blue};

// The picture takes a detour through a temporary folder, because the result has to be the bytes of
// an encoded file and not its pixels.
std::string paint(engine::Color4B color) {
    const TestAssets folder;
    folder.paint("a.png", 50, 50, [color](int, int) { return color; });
    return folder.read("a.png");
}

// One picture serves as both background and icon, so a single pixel tells which app is seen at a
// place on the screen.
std::string archive(const App& app) {
    const HouseAd::Picture picture{paint(app.color), 50, 50};
    return HouseAd{app.name, picture, picture}.makeArchive();
}

/// A phone with house ads that it gets from a real server.
class HouseAdLayerTest : public testing::Test {
protected:
    HouseAdLayerTest() {
        // The settings lead the SDK to this server, so they are written before a test touches a
        // controller.
        device.write("package/app.txt", server.settings());
        // The flag is global to the engine, so the destructor turns it off again for the tests
        // that follow.
        EngineConfig::setIgnoreCCBPath(true);
    }
    ~HouseAdLayerTest() override { EngineConfig::setIgnoreCCBPath(false); }

    /// Offers the apps, and waits until the placement of the position "0" has their files.
    void promote(const std::vector<App>& apps) {
        // For red this gives the package "com.red", the ad id "red" and the address of red.zip.
        // Reports name the id, while the store is opened with the package.
        std::vector<HouseAdServer::App> offered;
        for (const App& app : apps)
            offered.push_back(
                {"com." + app.name, app.name, server.addArchive(app.name + ".zip", {.body = archive(app)})});
        server.offer(offered);
        TorvexAdController& controller = *TorvexAdController::getInstance();
        controller.addAdInit("0", "50");
        controller.firstRequestAdMap("phone 7");
        ad = controller.getTorvexInterstitialAd("0");
        // The icon array holds one entry for an app, although the list names it twice, so it is
        // compared with the number of apps. A failed assertion leaves promote() but not the test
        // that called it.
        ASSERT_TRUE(stage.stepUntil([&] {
            ad->updateIconCcbiPathArray();
            return ad->getIconCcbiPathArray().size() == apps.size();
        }));
    }

    // Forty steps are enough for the strip of icons to slide in: it is still moving after 8 and
    // rests after 28, as ATapInTheStripOpensAnotherAd shows.
    void open() {
        OrvAdLayerController::getInstance()->openCallbackAdLayer("0");
        stage.step(40);
    }
    // The unit id "0" is the position that promote() fills, so the unit shows the same ads as
    // open() does, but reports to a listener.
    static ad::AdAdapter* makeUnit() {
        return ad::AdAdapterFactory::getInstance()->getOrCreateAdapter(ad::AdShowType::interstitial, "0",
                                                                       "torvex");
    }
    /// Returns the packages whose store pages were opened.
    std::vector<std::string> openedStores() const {
        std::vector<std::string> packages;
        for (const FakeJavaSide::Call& call : java.callsOf("showMarketForTorvex"))
            packages.push_back(std::get<std::string>(call.arguments[0]));
        return packages;
    }
    // The result is null when the scene holds no ad, which the tests take as the sign that it has
    // closed.
    OrvInterstitialAdLayer* layer() const { return findNode<OrvInterstitialAdLayer>(stage.scene().get()); }

    // Members are destroyed in reverse order, so the engine goes before the listener, the server,
    // the settings and the device that it works with.
    FakeDevice device;
    FakeJavaSide java;
    MemorySettings settings;
    HouseAdServer server;
    RecordingAdListener listener;
    SteppedEngine stage;
    // Null until promote() has run, and so in a test that offers nothing.
    TorvexInterstitialAd* ad = nullptr;
};

TEST_F(HouseAdLayerTest, AnAdIsDownloadedShownClickedAndClosed) {
    Picture picture{stage};
    promote({red, green, blue});
    engine::TextureCache& textures = *engine::Director::getInstance()->getTextureCache();
    const std::vector<std::string> pictures{device.writablePath() + "houseAds/red/a.png",
                                            device.writablePath() + "houseAds/red/b.jpg"};
    // Two more pictures join the downloaded files. The scene does not need them, so they show that
    // an ad loads the pictures of its folder when it opens and lets go of them when it closes.
    device.write("device/houseAds/red/a.png", paint(engine::red));
    device.write("device/houseAds/red/b.jpg", paint(engine::red));
    // This path starts with the same characters as the ad's folder but is a different one. Closing
    // the ad must take away its own search path and leave this one.
    engine::FileUtils::getInstance()->addSearchPath(device.writablePath() + "houseAds/red_patch");
    const auto searchPaths = engine::FileUtils::getInstance()->getSearchPaths();
    // Together with open() this asks twice in a row for an ad. There must still be one layer and
    // one impression, and a single tap must close it.
    OrvAdLayerController::getInstance()->openCallbackAdLayer("0");
    open();
    ASSERT_TRUE(layer());
    picture.take();
    EXPECT_EQ(picture.color(2, 1134), (Color3B{255, 0, 0})) << "the background covers the window";
    // The strip starts with the app that follows the one on show and wraps round: green in the
    // first cell, blue in the second, red in the third.
    EXPECT_EQ(picture.color(2, 2), (Color3B{0, 255, 0})) << "the icon of the second app";
    EXPECT_EQ(picture.color(cellSize + 2, cellSize - 2), (Color3B{0, 0, 255}));
    EXPECT_EQ(picture.color(2 * cellSize + 2, 2), (Color3B{255, 0, 0}));
    EXPECT_TRUE(ad::AdUtils::shared()->isReturnFromAd());
    for (const std::string& picture : pictures)
        EXPECT_TRUE(textures.getTextureForKey(picture)) << picture;

    // The ad was opened without an ad unit, so the flag is set by hand. Otherwise the check after
    // the closing could not tell whether the layer clears it.
    ad::AdUtils::shared()->setAdShowing(true);
    stage.tap(downloadButton);
    stage.tap(closeButton);
    // After 5 steps the closing animation still runs, and the Java side must not be told yet.
    // After 15 the layer is gone and exactly one call has been made.
    stage.step(5);
    EXPECT_TRUE(layer()) << "it has a closing animation";
    EXPECT_THAT(java.callsOf("setCanShowAdXall"), testing::IsEmpty());
    stage.step(10);
    EXPECT_FALSE(layer());
    EXPECT_THAT(java.callsOf("setCanShowAdXall"), testing::SizeIs(1));
    EXPECT_FALSE(ad::AdUtils::shared()->isReturnFromAd());
    EXPECT_FALSE(ad::AdUtils::shared()->getAdShowing());
    for (const std::string& picture : pictures)
        EXPECT_FALSE(textures.getTextureForKey(picture)) << picture;
    // Closing moves on by one place. Red stands at 0 and 1, so red would be shown once more.
    EXPECT_EQ(ad->getCurShowAdIndex(), 1);
    EXPECT_EQ(engine::FileUtils::getInstance()->getSearchPaths(), searchPaths);
    // The ad's sheet brought a frame of this name, which has to leave the shared cache with the
    // ad.
    EXPECT_FALSE(engine::SpriteFrameCache::getInstance()->findSpriteFrameByName("bg.png"));

    // Reports travel over the network, so the test waits for both and then accepts them in either
    // order.
    ASSERT_TRUE(stage.stepUntil([&] { return server.payloads("105").size() == 2; }));
    std::vector<std::string> reports;
    for (const Json& report : server.payloads("105"))
        reports.push_back(report.at("cmd").get<std::string>() + " " + report.at("adsId").get<std::string>());
    EXPECT_THAT(reports, testing::UnorderedElementsAre("Impressions red", "Click red"));
    EXPECT_EQ(java.callsOf("showMarketForTorvex").size(), 1);
}

// Old and new phones, tablets, and a phone with a camera at the top.
TEST_F(HouseAdLayerTest, AnAdCoversEveryScreenAndCanBeClosed) {
    promote({red});
    struct {
        int width, height;
        float camera;
        // The ad measures 640 x 1136 and is centred. At a width of 852 it moves right by (852 -
        // 640) / 2 = 106, so the button goes from 600 to 706. At a height of 1400 it moves up by
        // 132, from 1100 to 1232. A camera of 100 leaves 1300, which makes the shift 82 and the
        // button's height 1182.
        Vec2 closeButton;
    } const screens[] = {
        {640, 1136, 0, {600, 1100}},
        {852, 1136, 0, {706, 1100}},
        {640, 1400, 0, {600, 1232}},
        {640, 1400, 100, {600, 1182}},
    };
    for (const auto& screen : screens) {
        SCOPED_TRACE(testing::Message() << screen.width << " x " << screen.height << ", " << screen.camera);
        Picture picture{stage, screen.width, screen.height};
        engine::Platform::setSafeAreaInsets({.top = screen.camera});
        open();
        picture.take();
        // Two opposite corners have the background's colour, so it reaches beyond the 640 x 1136
        // of the ad and also under the camera.
        EXPECT_EQ(picture.color(1, 1), (Color3B{255, 0, 0}));
        EXPECT_EQ(picture.color(screen.width - 2, screen.height - 2), (Color3B{255, 0, 0}));
        stage.tap(screen.closeButton);
        stage.step(20);
        EXPECT_FALSE(layer());
    }
    // The insets belong to the platform and not to the fixture, so they would otherwise reach the
    // next test.
    engine::Platform::setSafeAreaInsets({});
}

TEST_F(HouseAdLayerTest, EachAdOfARunOpensItsOwnApp) {
    promote({red, green});
    // The list is red, red, green, green. Three ads in a row therefore lead to red twice and then
    // to green.
    for (int i = 0; i < 3; i++) {
        open();
        stage.tap(downloadButton);
        stage.tap(closeButton);
        stage.step(20);
    }
    EXPECT_THAT(openedStores(), ElementsAre("com.red", "com.red", "com.green"));
}

// Each launch gets a new list, perhaps when the first ad is open already.
TEST_F(HouseAdLayerTest, AnAdAndItsStripStayWhatTheyAreIfANewListArrives) {
    promote({red, green, blue});
    open();
    // The new list takes effect while red is still open: promote() returns once the placement has
    // the two new icons.
    promote({blue, green});
    stage.tap(downloadButton);
    // One and a half cells from the left lies the middle of the second cell. Beside red the old
    // list put green, blue, red there, so this is blue. The next tap on the download button has to
    // open blue's store.
    stage.tap({cellSize * 1.5f, 10});
    stage.step(10);
    stage.tap(downloadButton);
    EXPECT_THAT(openedStores(), ElementsAre("com.red", "com.blue"));
}

TEST_F(HouseAdLayerTest, ATapInTheStripOpensAnotherAd) {
    promote({red, green, blue});
    OrvAdLayerController::getInstance()->openCallbackAdLayer("0");
    // Eight steps catch the strip while it slides in, when its content is still shifted by more
    // than one cell.
    stage.step(8);
    const auto* const table = findNode<engine::TableView>(layer());
    ASSERT_TRUE(table);
    EXPECT_LT(table->getContentOffset().x, -cellSize);
    stage.step(20);
    EXPECT_EQ(table->getContentOffset().x, 0);

    // A weak pointer does not keep the layer alive, so its becoming empty proves that the first ad
    // was destroyed and not merely covered.
    const engine::WeakPtr<OrvInterstitialAdLayer> first = layer();
    stage.tap({cellSize * 1.5f, 10});
    stage.step(10);
    EXPECT_FALSE(first);
    ASSERT_TRUE(layer());
    // Red has the indices 0 and 1, green 2 and 3, so 4 is the first place of blue.
    EXPECT_EQ(OrvAdLayerController::getInstance()->getCurAdIndex(), 4);
    ASSERT_TRUE(stage.stepUntil([&] { return server.payloads("105").size() == 2; }));

    stage.tap(closeButton);
    stage.step(20);
    EXPECT_FALSE(layer());
}

TEST_F(HouseAdLayerTest, TheGameBelowGetsNeitherTouchesNorTheBackKey) {
    promote({red});
    int events = 0;
    auto* const touches = engine::EventListenerTouchOneByOne::create();
    // The lambda counts the touch and claims it as well, because the counter is above 0 after it
    // has been raised.
    touches->onTouchBegan = [&](engine::Touch*, engine::Event*) { return ++events > 0; };
    auto* const keys = engine::EventListenerKeyboard::create();
    keys->onKeyReleased = [&](int, engine::Event*) { ++events; };
    engine::EventDispatcher& dispatcher = *engine::Director::getInstance()->getEventDispatcher();
    // Both listeners hang on the scene, of which the ad is a part, so it is up to the ad to stop
    // the events before they get here.
    dispatcher.addEventListenerWithSceneGraphPriority(touches, stage.scene().get());
    dispatcher.addEventListenerWithSceneGraphPriority(keys, stage.scene().get());
    const auto play = [&] {
        stage.tap({320, 600});
        dispatcher.dispatchKeyReleased(engine::KeyCode::back);
        dispatcher.dispatchKeyReleased(engine::KeyCode::menu);
    };
    play();
    // The first round proves that the listeners work: one touch and two keys make 3. With an ad
    // open the number must stay the same.
    EXPECT_EQ(events, 3);
    open();
    play();
    EXPECT_EQ(events, 3);
    // The back key that play() sent is swallowed too, without closing the ad.
    EXPECT_TRUE(layer());
}

TEST_F(HouseAdLayerTest, TheAdUnitIsNotifiedInPlaceOfTheGame) {
    promote({red, green});
    ad::AdAdapter* const unit = makeUnit();
    unit->preload(&listener);
    // An hour passes between the loading and the show, and the unit must still count as ready.
    stage.clock().advance(std::chrono::hours(1));
    EXPECT_FALSE(unit->isExpired());
    EXPECT_TRUE(unit->isReady());
    unit->show(&listener);
    // From show() on the unit is not ready and the ad for a return to the game is held back, even
    // before a step has been made.
    EXPECT_FALSE(unit->isReady());
    EXPECT_FALSE(ad::AdConditionGameResume::shared()->isResumeCanShow());
    stage.step(40);
    stage.tap(downloadButton);
    stage.tap(closeButton);
    stage.step(20);
    EXPECT_THAT(listener.take(), ElementsAre("loaded", "shown", "clicked", "closed"));
}

// The map's icon takes taps even while it is hidden or an ad covers it. The game goes on only when the ad
// unit reports the end.
TEST_F(HouseAdLayerTest, TheAdUnitIsNotifiedOfTheEndIfTheMapsIconIsTapped) {
    promote({red, green});
    TorvexIconAdController& icons = *TorvexIconAdController::getInstance();
    // Opens the unit's ad, then the one of the map's icon, and taps the close button once. The
    // result is what the unit's listener heard meanwhile.
    const auto tapIconThenClose = [&] {
        makeUnit()->show(&listener);
        stage.step(40);
        OrvAdLayerController::getInstance()->openIconAdLayer();
        stage.step(40);
        stage.tap(closeButton);
        stage.step(20);
        return listener.take();
    };
    icons.init("46");
    EXPECT_THAT(tapIconThenClose(), ElementsAre("shown", "closed")) << "the icon has no ad yet";
    // Asking for the next icon also makes it the current one, which the second round needs so that
    // the icon has an ad to open.
    ASSERT_TRUE(stage.stepUntil([&] { return icons.getNextIconPath().index != IconCcbiPathData::noIndex; }));
    // The icon's ad counts as another opening for the same unit, but the end is reported once.
    EXPECT_THAT(tapIconThenClose(), ElementsAre("shown", "shown", "closed"));
}

TEST_F(HouseAdLayerTest, TheNextAdMayFollowAtOnce) {
    promote({red, green});
    listener.onEvent = [](const std::string& event, ad::AdAdapter*) {
        if (event != "closed")
            return;
        // The flag is set from within the notification. The first ad must have finished its own
        // cleaning up by then, or it would clear the flag of the second.
        ad::AdUtils::shared()->setAdShowing(true);
        OrvAdLayerController::getInstance()->openCallbackAdLayer("0");
    };
    makeUnit()->show(&listener);
    stage.step(40);
    stage.tap(closeButton);
    stage.step(40);
    // The second ad was opened past the unit, so it adds no event of its own.
    EXPECT_THAT(listener.take(), ElementsAre("shown", "closed"));
    EXPECT_TRUE(layer());
    EXPECT_TRUE(ad::AdUtils::shared()->getAdShowing());
}

// The game waits for the end of an ad, which therefore has to come whatever is in the file.
TEST_F(HouseAdLayerTest, AnAdThatIsDamagedOrCannotBeClosedFailsAtOnceAndAnotherIsNext) {
    promote({red, green});
    // A valid scene with a size and nothing else: it could be shown, but the player would find no
    // button to close it.
    SceneBuilder withoutButton;
    withoutButton.root("OrvInterstitialAd").set("contentSize", size(640, 1136));
    for (const std::string& scene : {std::string("damaged"), withoutButton.ccbiBytes()}) {
        // Red stands at 0 and 1, so both rounds meet the replaced file, and the index goes from 0
        // to 1 and from 1 to 2.
        const int index = ad->getCurShowAdIndex();
        device.write("device/houseAds/red/OrvInterstitialAd.ccbi", scene);
        makeUnit()->show(&listener);
        stage.step(40);
        EXPECT_FALSE(layer());
        // The failure is the one event: neither "shown" nor "closed" may come with it.
        EXPECT_THAT(listener.take(), ElementsAre("Torvex cannot be opened"));
        EXPECT_TRUE(ad::AdConditionGameResume::shared()->isResumeCanShow());
        EXPECT_EQ(ad->getCurShowAdIndex(), index + 1);
    }
}

TEST_F(HouseAdLayerTest, TheMusicPausesForAnAdAndComesBackEvenIfTheNextCannotBeOpened) {
    promote({red});
    const GameMusic music;
    open();
    EXPECT_FALSE(music.isPlaying);
    stage.tap(closeButton);
    stage.step(20);
    EXPECT_TRUE(music.isPlaying);

    // The ad of a network closes while this one is about to open.
    device.write("device/houseAds/red/OrvInterstitialAd.ccbi", "damaged");
    // From here on the pause belongs to the other network's ad, which is still open when the house
    // ad is requested.
    ad::AdUtils::pauseGame();
    makeUnit()->show(&listener);
    // The other ad ends, but the house ad is on its way, so the music stays off. When the damaged
    // scene then fails, that failure has to bring the music back.
    ad::AdUtils::shared()->resumeGame();
    EXPECT_FALSE(music.isPlaying);
    stage.step(40);
    EXPECT_TRUE(music.isPlaying);
}

TEST_F(HouseAdLayerTest, NoMoreThanTenSoundsAreDecodedWhenAnAdOpens) {
    promote({red});
    // Eleven files are one more than the limit. None holds a sound, so an attempt to decode one
    // leaves a line in the log, and counting the lines counts the attempts.
    for (int i = 0; i < 11; i++)
        device.write("device/houseAds/red/" + std::to_string(i) + ".mp3", "no sound");
    // With the ending "ogg" its own failure does not match the text that is counted below.
    device.write("device/last.ogg", "no sound");
    LogCapture log;
    open();
    // Sounds are decoded in order, so this one comes after those of the ad.
    bool isLastLoaded = false;
    engine::AudioEngine::preload(device.writablePath() + "last.ogg", [&](bool) { isLastLoaded = true; });
    ASSERT_TRUE(stage.stepUntil([&] { return isLastLoaded; }));
    const auto lines = log.lines();
    EXPECT_EQ(std::count_if(lines.begin(), lines.end(),
                            [](const std::string& line) { return line.find("mp3 cannot be") != line.npos; }),
              10);
}

// Levels are exchanged below the ad, which is a layer of the same scene.
TEST_F(HouseAdLayerTest, ALevelMayStartBelowAnAd) {
    promote({red});
    ad::AdUtils& ads = *ad::AdUtils::shared();
    open();
    // open() goes past the ad unit, so the flag that a unit's ad would have is set by hand. The
    // start of a level must leave it set and must not bring up a banner over the ad.
    ads.setAdShowing(true);
    ads.onLevelStart();
    EXPECT_TRUE(ads.getAdShowing());
    EXPECT_FALSE(ads.getBannerAdUtils()->isBannerVisible());
    // The layer leaves the scene without going through its closing steps.
    layer()->removeFromParent();
    EXPECT_FALSE(ads.isReturnFromAd()) << "Nothing covers the game, although the ad was not closed.";
}

TEST_F(HouseAdLayerTest, AnAdStaysOpenWhileThePlayerIsAway) {
    promote({red});
    // The page "page" draws on the pool "torvex", whose one unit "0" is the position that
    // promote() has filled.
    device.write("package/ad.json", R"({
        "version": "10.0.0", "package": "com.brisvale.test",
        "ad": {"platform_ids": [], "global": {"showGap": 20, "bci": 30},
               "banners": {"pools": {}, "pages": {}}, "videos": {"pools": {}, "pages": {}},
               "interstitials": {
                   "pools": {"torvex": {"preload_strategy": "Static", "ad_unit_list": ["0"]}},
                   "pages": {"page": {"ctrl": {}, "pools": ["torvex"]}}}}})");
    ad::AdUtils& ads = *ad::AdUtils::shared();
    ads.passGDPRCheck();
    stage.step(20, 1);  // The ad loads.
    // A counter and not a flag, so that a second call at the end would be noticed as well.
    int ends = 0;
    ads.getInterstitialUtils()->show("page", [&ends](const ad::InterstitialShowResult&) { ends++; });
    stage.step(40);
    ASSERT_TRUE(layer());
    // Leaving and coming back does not mean that the ad has ended. The callback has to wait for
    // the tap on the close button.
    ads.onPause();
    ads.onResume();
    stage.step(10, 1);
    EXPECT_EQ(ends, 0);
    stage.tap(closeButton);
    stage.step(20);
    EXPECT_EQ(ends, 1);
}

// Its button is off the screen, and its closing animation lasts a year.
TEST_F(HouseAdLayerTest, ThePlayerCanLeaveAnAdThatWantsToStay) {
    promote({red, green});
    SceneBuilder scene;
    scene.sequence("close", 365 * 86400);
    scene.root("OrvInterstitialAd")
        .set("contentSize", size(640, 1136))
        .child("CCControlButton")
        .set("preferedSize", size(60, 60))
        .set("position", position(-1000, 0))
        .set("ccControl",
             blockControl("onCloseClick", TargetType::DocumentRoot, engine::ControlEvent::touchUpInside));
    device.write("device/houseAds/red/OrvInterstitialAd.ccbi", scene.ccbiBytes());
    const auto pressBack = [] {
        engine::Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    };
    makeUnit()->show(&listener);
    stage.step(40);
    pressBack();
    // Were the first press accepted, the ad would be gone by now, since a closing takes at most 21
    // such steps, as the end of this test shows.
    stage.step(40, 0.1f);
    EXPECT_TRUE(layer()) << "A key that is pressed at once may have been meant for the game.";
    stage.step(11, 0.1f);
    // Now 51 steps of 0.1 lie between the first press and this one, and the key counts. It starts
    // the endless animation.
    pressBack();
    stage.step(10, 0.1f);
    // Another press during the closing does not end the ad at once. The closing is cut short
    // somewhere between 10 and 21 steps of 0.1 after the press that began it.
    pressBack();
    EXPECT_TRUE(layer());
    stage.step(11, 0.1f);
    EXPECT_FALSE(layer());
    EXPECT_THAT(listener.take(), ElementsAre("shown", "closed"));
}

TEST_F(HouseAdLayerTest, AnAdUnitWithoutAdsSaysSo) {
    // Nothing was offered, and no step is made before the check: both failures have to be reported
    // from within preload() and show().
    ad::AdAdapter* const unit = makeUnit();
    unit->preload(&listener);
    EXPECT_FALSE(unit->isReady());
    unit->show(&listener);
    EXPECT_THAT(listener.take(), ElementsAre("failed", "Torvex No Fill"));
    EXPECT_TRUE(ad::AdConditionGameResume::shared()->isResumeCanShow());
}

TEST_F(HouseAdLayerTest, AnAdWithoutAClosingAnimationCloses) {
    promote({red});
    SceneBuilder scene;
    scene.root("OrvInterstitialAd")
        .set("contentSize", size(640, 1136))
        .child("CCControlButton")
        .set("preferedSize", size(60, 60))
        .set("position", position(closeButton.x, closeButton.y))
        .set("ccControl",
             blockControl("onCloseClick", TargetType::DocumentRoot, engine::ControlEvent::touchUpInside));
    device.write("device/houseAds/red/OrvInterstitialAd.ccbi", scene.ccbiBytes());
    open();
    ASSERT_TRUE(layer());
    // The scene has no sequence "close" to wait for, so the layer is gone without a further step.
    stage.tap(closeButton);
    EXPECT_FALSE(layer());
}

TEST_F(HouseAdLayerTest, OfAClosedAdOnlyTheIconsStayInMemory) {
    promote({red, green});
    // The letters are loaded by the label and not as one of the ad's listed pictures alone, so
    // they need a font file that names their picture.
    device.write("device/houseAds/red/letters.png", paint(engine::red));
    device.write("device/houseAds/red/letters.fnt",
                 "common lineHeight=8 base=8\npage id=0 file=\"letters.png\"\n"
                 "char id=65 x=0 y=0 width=4 height=4 xoffset=0 yoffset=0 xadvance=4 page=0\n");
    SceneBuilder scene;
    const auto root = scene.root("OrvInterstitialAd").set("contentSize", size(640, 1136));
    root.child("CCLabelBMFont").set("fntFile", fntFile("letters.fnt")).set("string", string("A"));
    root.child("CCControlButton")
        .set("preferedSize", size(60, 60))
        .set("position", position(closeButton.x, closeButton.y))
        .set("ccControl",
             blockControl("onCloseClick", TargetType::DocumentRoot, engine::ControlEvent::touchUpInside));
    root.child("CCNode").member("nodeTableView", TargetType::DocumentRoot);
    device.write("device/houseAds/red/OrvInterstitialAd.ccbi", scene.ccbiBytes());

    open();
    // Looks a texture up by its full path and holds it weakly, so that the search itself keeps
    // nothing in memory.
    const auto find = [this](const std::string& file) {
        const std::string path = device.writablePath() + "houseAds/" + file;
        return engine::WeakPtr<engine::Texture>(
            engine::Director::getInstance()->getTextureCache()->getTextureForKey(path));
    };
    const auto background = find("red/orvAdPng.png"), letters = find("red/letters.png");
    // Both must be loaded while the ad is open, or their absence afterwards would prove nothing.
    ASSERT_TRUE(background && letters);
    stage.tap(closeButton);
    stage.step(20);
    EXPECT_FALSE(layer());
    EXPECT_FALSE(background);
    EXPECT_FALSE(letters);
    EXPECT_TRUE(find("green/green_adIcon.png"));
}

// Phones may take the GL context while the player is away.
TEST_F(HouseAdLayerTest, AnAdWithoutAnIconIsStillThereInANewContext) {
    std::optional<Picture> picture(std::in_place, stage);
    promote({red, green, blue});
    // The removal succeeds only if the file was there, so the test notices when the icon's sheet
    // gets another name.
    ASSERT_TRUE(std::filesystem::remove(device.writablePath() + "houseAds/red/red_adIcon.plist"));
    open();
    // Destroying the picture before another is made gives the engine a new context, in which the
    // ad's textures have to be built again.
    picture.reset();
    picture.emplace(stage).take();
    EXPECT_EQ(picture->color(2, 1134), (Color3B{255, 0, 0}));
    EXPECT_EQ(picture->color(2, 2), (Color3B{0, 255, 0})) << "the icon of the second app";
}

TEST_F(HouseAdLayerTest, TheGamesOwnPicturesStayLoaded) {
    Picture picture{stage};
    promote({red});
    // The game's own sheet has a frame with the same name as the ad's background, but it is blue.
    device.write("package/ad.plist", HouseAd::makeSheet("bg.png", "game.png", 50, 50));
    device.write("package/game.png", paint(engine::blue));
    engine::SpriteFrameCache& frames = *engine::SpriteFrameCache::getInstance();
    frames.addSpriteFramesWithFile("ad.plist");
    const engine::SpriteFrame* const own = frames.findSpriteFrameByName("bg.png");
    ASSERT_TRUE(own);
    open();
    picture.take();
    EXPECT_EQ(picture.color(2, 1134), (Color3B{255, 0, 0})) << "the ad's own one";
    stage.tap(closeButton);
    stage.step(20);
    EXPECT_FALSE(layer());
    // Comparing the pointers shows that the game's frame itself is back or was kept, and not a
    // fresh one under the same name.
    EXPECT_EQ(frames.findSpriteFrameByName("bg.png"), own);
}

}  // namespace
