/*
 * Checks how the main screen loads and hands over to the loading screen, with its scene absent,
 * incomplete or just sufficient. The tests build small scenes with SceneBuilder, save them under
 * the name that the screen loads, and run the screen with play(). They then read the log, the
 * state of WylLoading and the ad placements.
 */
#include "Classes/UI/WylMainLayer.h"

#include <gmock/gmock.h>

#include "Classes/UI/WylLoading.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "tests/Classes/ScreenTest.h"
#include "tests/tools/FakeAds.h"
#include "tests/tools/FreshProgress.h"

namespace {

using lumora::SceneBuilder;
using lumora::TargetType;
using testing::HasSubstr;

/// The player is past level 1, and none of the image files exist.
class WylMainLayerTest : public ScreenTest {
protected:
    WylMainLayerTest() {
        PlayerData::getInstance()->updateMaxLevel();
        // This flag is global and would otherwise carry over from a test in which the ad was
        // shown.
        game::_gameLunchShowed = false;
    }

    /// Shows the screen and steps frames until loading has finished, successfully or not.
    WylMainLayer* play() {
        WylMainLayer* const layer = WylMainLayer::Layer();
        scene->addChild(layer);
        // The level number serves as the signal: it is set to 0, and the loop runs until the
        // screen gives it another value. One more frame follows, so that what this sets off can
        // happen.
        for (game::_lvId = 0; game::_lvId == 0;)
            step();
        step();
        return layer;
    }

    FreshProgress progress;
};

TEST_F(WylMainLayerTest, LeadsOnWithoutItsScene) {
    play();
    EXPECT_THAT(log.text(), HasSubstr("wylMainLayer.lumora"));
    EXPECT_TRUE(WylLoading::isScreenLeaving());
}

// The button is in the scene but as a plain CCNode, so it is reported for its type, along with the
// names that are absent altogether.
TEST_F(WylMainLayerTest, NamesWhatItsSceneLacks) {
    SceneBuilder screen;
    screen.root("WylMainLayer").child("CCNode").member("btnPlayGuest", TargetType::DocumentRoot);
    save("wylMainLayer.lumora", screen);
    play();
    for (const char* name : {"btnPlayGuest", "btnPrivacyCheck", "sp_progress", "loadingNd", "logoAndroid"})
        EXPECT_THAT(log.text(), HasSubstr(std::string("assertion failed: ") + name));
    EXPECT_TRUE(WylLoading::isScreenLeaving());
}

TEST_F(WylMainLayerTest, TheLaunchAdComesOnceAndNotAfterAnEarlyTap) {
    SceneBuilder button;
    button.root("QCoreBtn");
    save("button.lumora", button);
    SceneBuilder screen;
    screen.root("WylMainLayer")
        .child("CCNode")
        .member("btnNd", TargetType::DocumentRoot)
        .child("ORVFile")
        .member("btnPlayGuest", TargetType::DocumentRoot)
        .set("orvFile", lumora::values::orvFile("button"));
    save("wylMainLayer.lumora", screen);

    const FakeAds ads;
    // The first screen gets its tap before the ad is due, and sixty frames later the flag is still
    // false. The second screen is left alone and asks for the ad. The single placement at the end
    // shows that the first one, which is still in the scene, has not asked as well.
    WylMainLayer* const hurried = play();
    EXPECT_TRUE(hurried->getByName("btnNd")->isVisible());
    hurried->onPlayAsGuest(nullptr, 0);
    // Without its loading screen this screen stays, and would still ask for the ad.
    scene->getChildren().back()->removeFromParent();
    step(60);
    EXPECT_FALSE(game::_gameLunchShowed);

    play();
    step(60);
    EXPECT_TRUE(game::_gameLunchShowed);
    EXPECT_THAT(ads.placements, testing::ElementsAre("Before"));
}

}  // namespace
