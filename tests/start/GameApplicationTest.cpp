/*
 * Launches the game inside the test process and checks what the engine's shared instances report
 * about view, scene, language, files and sound. The fixture redirects the writable path and starts
 * the application. A test then launches it with launchOn(), or lets the platform's
 * surfaceChanged() do so as on a phone. Later events, such as a turned screen or a trip to the
 * background, act on the same instances.
 */
#include "Classes/GameApplication.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>

#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/app/View.h"
#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "engine/scene/Scene.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/tools/RecordingBridge.h"
#include "tests/tools/TemporaryFolder.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

namespace {

using engine::Application;
using engine::Director;
using engine::Size;

// Collects the texts depth first: a label's own text comes before those of its children, and nodes
// that are no labels only pass on what lies below them.
std::vector<std::string> textsBelow(const engine::Node* node) {
    std::vector<std::string> texts;
    if (const auto* const label = dynamic_cast<const engine::Label*>(node))
        texts.push_back(label->getString());
    for (const engine::Node* const child : node->getChildren())
        std::ranges::copy(textsBelow(child), std::back_inserter(texts));
    return texts;
}

/// Launches the game without any assets, on a screen that the test chooses.
class GameApplicationTest : public testing::Test {
protected:
    // The members are initialised before this body, so the file utilities are at hand. The path is
    // set before the start so that the game's files go to the temporary folder from the beginning.
    GameApplicationTest() {
        files->setOriginWritablePath(folder.path());
        GameApplication::start();
    }

    // May be called again within a test. Each call sets a new view and repeats the launch.
    void launchOn(const Size& screen) {
        director->setView(engine::View::create(screen));
        EXPECT_TRUE(Application::getInstance()->applicationDidFinishLaunching());
    }

    const TemporaryFolder folder;
    engine::FileUtils* const files = engine::FileUtils::getInstance();
    Director* const director = Director::getInstance();
};

TEST_F(GameApplicationTest, EveryScreenShowsTheWholeDesign) {
    // The design of 640 x 1136 must fit, and one side may grow to match the screen. A screen of
    // 1080 x 2340 keeps the width of 640 and gets a height of 640 * 2340 / 1080 = 1386.7. One of
    // 768 x 1024 keeps the height and gets a width of 1136 * 768 / 1024 = 852. The width ends
    // there: 2340 x 1080 would need about 2461 but also gets 852.
    const struct {
        Size screen;
        Size visible;
    } cases[] = {
        {{640, 1136}, {640, 1136}},     {{768, 1024}, {852, 1136}},  {{1080, 1920}, {640, 1137.8f}},
        {{1080, 2340}, {640, 1386.7f}}, {{2340, 1080}, {852, 1136}},
    };
    for (const auto& [screen, visible] : cases) {
        launchOn(screen);
        EXPECT_NEAR(visible.width, director->getVisibleSize().width, 0.1f);
        EXPECT_NEAR(visible.height, director->getVisibleSize().height, 0.1f);
    }
}

// The start screen once kept the shape that the first surface had, and filled a fifth of the later one.
TEST_F(GameApplicationTest, APhoneMayTurnWhileTheGameOpens) {
    // A surface without an area is accepted but must not open a scene yet.
    EXPECT_TRUE(engine::Platform::surfaceChanged(0, 0));
    EXPECT_EQ(director->getRunningScene(), nullptr);
    EXPECT_TRUE(engine::Platform::surfaceChanged(2340, 1080));
    EXPECT_TRUE(engine::Platform::surfaceChanged(1080, 2340));
    EXPECT_NEAR(director->getVisibleSize().height, 1386.7f, 0.1f);

    // The count of one shows that a replaced start screen does not stay behind the new one.
    const auto startScreen = [this] {
        EXPECT_EQ(director->getRunningScene()->getChildrenCount(), 1u);
        return director->getRunningScene()->getChildren().front();
    };
    const engine::Node* const screen = startScreen();
    EXPECT_EQ(screen->getContentSize(), director->getVisibleSize());
    // The surface vanishes and returns in the same size. The comparison of pointers below proves
    // that the screen was kept and not built anew.
    EXPECT_TRUE(engine::Platform::surfaceChanged(0, 0));
    EXPECT_TRUE(engine::Platform::surfaceChanged(1080, 2340));
    EXPECT_EQ(startScreen(), screen) << "It still fits.";
}

// The sample scenes have German for all regions. Others may have some for Austria alone.
TEST_F(GameApplicationTest, ScenesSpeakTheLanguageOfAPhoneWithARegion) {
    RecordingBridge phone;
    // The answer has to be in place before the launch, which settles the language.
    phone.answer("getCurrentLanguageFullCode", std::string("de-AT"));
    files->addSearchPath(BRISVALE_CONTENT_FOLDER);
    launchOn({640, 1136});
    // The texts fall back from de-AT to the general German, while the language code keeps its
    // region.
    EXPECT_THAT(textsBelow(director->getRunningScene()), testing::Contains("Spielen"));
    EXPECT_EQ(LocalizationMgrV2::getInstance()->getCurrentLanguageCode(), "de-AT");
}

TEST_F(GameApplicationTest, LaunchPreparesWhatScreensReadAndRemovesOldFolders) {
    launchOn({640, 1136});
    // The folder is made after one launch, so its absence below is the work of the next.
    const std::string old = files->getWritablePath() + "Bubble_quellorn_5";
    files->createDirectory(old + "/cache");
    launchOn({640, 1136});
    EXPECT_FALSE(files->isDirectoryExist(old));
    EXPECT_TRUE(EngineConfig::getIgnoreCCBPath());
    EXPECT_EQ(PlayerData::getInstance()->getLevelTypeAndroid(), game::_levelType);
    // The comparison above would also hold if both values were still zero.
    EXPECT_GT(game::_levelType, 0);
}

TEST_F(GameApplicationTest, StandsStillInTheBackground) {
    launchOn({640, 1136});
    Application::getInstance()->enterBackground();
    EXPECT_FALSE(director->isAnimating());
    Application::getInstance()->enterForeground();
    EXPECT_TRUE(director->isAnimating());
}

TEST_F(GameApplicationTest, TheMusicWaitsUntilAHouseAdIsClosed) {
    const std::string sound = BRISVALE_CONTENT_FOLDER "/sound_game_buttonclick.mp3";
    launchOn({640, 1136});
    // Sounds are numbered in sequence, so the next one to play gets this number plus one. No other
    // sound may start between this line and playMusic().
    const int music = engine::AudioEngine::play2d(sound) + 1;
    CtlAudioMgr::getInstance()->playMusic(sound);
    EXPECT_TRUE(engine::AudioEngine::isPlaying(music));

    // A click on the ad leads to the store, and the player comes back to the ad.
    ad::AdUtils::shared()->getHouseAd().onAsked();
    OrvAdLayerController::getInstance()->showInterstitial();
    Application::getInstance()->enterBackground();
    Application::getInstance()->enterForeground();
    // The return to the foreground alone must not resume the music while the ad is open.
    EXPECT_FALSE(engine::AudioEngine::isPlaying(music));
    OrvAdLayerController::getInstance()->closeInterstitial();
    EXPECT_TRUE(engine::AudioEngine::isPlaying(music));
}

}  // namespace
