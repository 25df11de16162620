/*
 * Drives the loading step between the main screen, the map and a level, and checks what the scene
 * holds once it is over. A test starts a load with WylLoading::show() or by pressing buttons,
 * steps frames until the static loading count is 0, and then looks up the child with the screen
 * tag by its type. Some tests damage scenes or sounds first, to show that the player still reaches
 * a screen. The preload flag and the effect pool are global, so the tests that depend on them set
 * them up before they start a load.
 */
#include "Classes/UI/WylLoading.h"

#include "Classes/DarvCore/ScreenLayout.h"
#include "Classes/UI/WylGameLayer.h"
#include "Classes/UI/WylMainLayer.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PreloadLists.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/events/Event.h"
#include "engine/files/FileUtils.h"

#include "tests/Classes/MapTest.h"
#include "tests/tools/FakeAds.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class WylLoadingTest : public MapTest {
protected:
    template <typename Screen>
    Screen* screen() const {
        // The cast gives null both when no child has the tag and when the tagged screen is of
        // another type, so comparing the result with null also tells which screen is up.
        return dynamic_cast<Screen*>(stage.scene()->getChildByTag(WylLoading::screenTag));
    }

    [[nodiscard]] bool waitUntilLoaded() {
        // The count is static, so it can still be read after the loading layer has left the scene.
        return stage.stepUntil([] { return WylLoading::_loadingcount == 0; });
    }

    /// Makes the level's screen unreadable, so that a load ends on the map and needs no board.
    void damageLevelScreen() { content.write("wylGameLayer.lumora", "damaged"); }
};

TEST_F(WylLoadingTest, ThePlayButtonLeadsToTheMap) {
    const FakeAds ads;
    reach(2);
    stage.scene()->addChild(WylMainLayer::Layer());
    ASSERT_TRUE(stage.stepUntil([&] { return screen<WylMainLayer>()->getByName("btnNd")->isVisible(); }));
    press(screen<WylMainLayer>(), "btnPlayGuest");
    // The press only starts the load: the main screen is still the tagged child here and is
    // replaced in a later frame.
    EXPECT_NE(screen<WylMainLayer>(), nullptr);
    ASSERT_TRUE(waitUntilLoaded());

    EXPECT_NE(screen<WylMapLayer>(), nullptr);
    // One child means that both the old screen and the loading layer are gone.
    EXPECT_EQ(stage.scene()->getChildrenCount(), 1u);
    EXPECT_FALSE(game::_isFinishPreLoad);
    EXPECT_THAT(log.text(), Not(HasSubstr("assertion")));
    EXPECT_THAT(ads.placements, testing::ElementsAre("Before"));
}

TEST_F(WylLoadingTest, APopupLeadsIntoItsLevel) {
    reach(3);
    showMap();
    stage.tap(numberOf(2));
    wait(0.5f);
    press(dialog(), "btnPlay");
    wait(0.4f);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_NE(screen<WylGameLayer>(), nullptr);
    EXPECT_EQ(map(), nullptr);
    EXPECT_EQ(CtlLevelData::getInstance()->getLvId(), 2);
    EXPECT_EQ(player()->getLife(), 4);
}

// The tap on the settings comes just before the load starts, so its dialog would open on a map
// that is about to be replaced. A second show() during the load returns null and does not change
// the target: the result is still the map with level 3 open, which makes two children, the map and
// its dialog.
TEST_F(WylLoadingTest, NothingStartsOnTheScreenThatIsLeaving) {
    reach(3);
    game::_isFinishPreLoad = true;
    showMap(2);
    const Vec2 settings = game::_wylMapLayer->getWorldPosition("btnSetting");
    stage.tap(settings);
    WylLoading::show(ResLoadType::Map)->setOpenId(3);
    EXPECT_EQ(WylLoading::show(ResLoadType::Level), nullptr);
    wait(0.3f);
    EXPECT_EQ(dialog(), nullptr);

    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    EXPECT_NE(dialog(), nullptr);
    EXPECT_EQ(game::_lvId, 3);
}

TEST_F(WylLoadingTest, TheNextScreenFillsASurfaceThatHasChangedMeanwhile) {
    const engine::Director* const director = engine::Director::getInstance();
    ScreenLayout::apply(director->getView());
    reach(3);
    showMap();
    const engine::Size before = director->getVisibleSize();
    director->getView()->setFrameSize({1080, 2340});
    // The new frame size has no effect on the visible size yet; it is taken over in the course of
    // the next load, so the leaving screen is not laid out anew.
    EXPECT_EQ(director->getVisibleSize(), before);
    WylLoading::show(ResLoadType::Map);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_GT(director->getVisibleSize().height, 1386);
    EXPECT_GT(screen<WylMapLayer>()->getWorldPosition("btnSetting").y, before.height);
}

TEST_F(WylLoadingTest, EffectsArePreloadedAgainOnceAHotUpdateHasReplacedFiles) {
    const auto isPreloaded = [] {
        return CtlGamePool::getInstance()->getEfx("efxCrush_S_Bomb.lumora", true) != nullptr;
    };
    reach(3);
    CtlGamePool::getInstance()->dropReplaced();
    // With the flag set, the first load takes the preloading as done and leaves the pool without
    // the effect. The test does not reset the flag later, so it is the added search path that
    // makes the second load fill the pool again.
    game::_isFinishPreLoad = true;
    WylLoading::show(ResLoadType::Map);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_FALSE(isPreloaded());

    engine::FileUtils::getInstance()->addSearchPath(content.makeFolder("patch"), true);
    WylLoading::show(ResLoadType::Level);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_TRUE(isPreloaded());
}

TEST_F(WylLoadingTest, SwallowsTouchesAndTheBackKey) {
    struct Listener : QCoreLayer {
        // The count is above 0 after the increment, so this also returns true and claims the
        // touch.
        bool onTouchBegan(engine::Touch*, engine::Event*) override { return ++inputs; }
        void onKeyBack() override { ++inputs; }
        int inputs = 0;
    };
    auto* const below = engine::create<Listener>();
    below->setTouchEnabled(true);
    below->setKeyboardEnabled(true);
    stage.scene()->addChild(below);
    const auto tapAndGoBack = [&] {
        stage.tap({320, 100});
        engine::Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    };
    tapAndGoBack();
    // One touch and one key make 2. The count must stay there while the loading layer is up.
    ASSERT_EQ(below->inputs, 2);
    WylLoading::show(ResLoadType::Map);
    tapAndGoBack();
    EXPECT_EQ(below->inputs, 2);
}

TEST_F(WylLoadingTest, DamagedSoundsAndADamagedLevelScreenDoNotHoldThePlayerUp) {
    reach(2);
    damageLevelScreen();
    // Sounds that cannot be read still count as dealt with, or the load would wait for them and
    // the flag would stay false.
    for (const char* sound : PRELOAD_EFFECT)
        content.write(sound, "damaged");
    WylLoading::show(ResLoadType::Level);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_TRUE(game::_isFinishPreLoad);
    EXPECT_NE(screen<WylMapLayer>(), nullptr);
}

TEST_F(WylLoadingTest, SoundsMayFinishAfterTheScreenHasGone) {
    reach(2);
    WylLoading* const loading = WylLoading::show(ResLoadType::Level);
    // Once the old screen has left, the layer is removed by hand while sounds may still be
    // loading. Their callbacks then arrive without it and must not mark the preloading as
    // finished.
    while (WylLoading::isScreenLeaving())
        stage.step();
    loading->removeFromParent();
    // Sounds are loaded in order, so this one comes last.
    bool finished = false;
    CtlAudioMgr::getInstance()->preLoadEffect("sound_game_musicIn.mp3", [&](bool) { finished = true; });
    ASSERT_TRUE(stage.stepUntil([&] { return finished; }));
    EXPECT_FALSE(game::_isFinishPreLoad);
}

TEST_F(WylLoadingTest, TheFirstLevelLoadsItsSoundsOnceAndLeavesTheRestForLater) {
    damageLevelScreen();
    // The first pass empties the list of first-level sounds. The second pass runs with the empty
    // list and must end as well, still without setting the flag for the full preload.
    for (int attempt = 0; attempt < 2; attempt++) {
        WylLoading::show(ResLoadType::Level);
        ASSERT_TRUE(waitUntilLoaded());
        EXPECT_TRUE(PRELOAD_EFFECT_1.empty());
        EXPECT_FALSE(game::_isFinishPreLoad);
    }
}

TEST_F(WylLoadingTest, LeadsOnWithoutItsScene) {
    content.write("lyGameLoading.lumora", "damaged");
    WylLoading::show(ResLoadType::Map);
    ASSERT_TRUE(waitUntilLoaded());
    EXPECT_NE(screen<WylMapLayer>(), nullptr);
}

}  // namespace
