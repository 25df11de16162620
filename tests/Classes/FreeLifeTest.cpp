/*
 * Follows a free life from the map's heart widget, a tapped level or a retry through the gift
 * pop-up and back to the map or the level's pop-up. The tests act by taps, clock changes and
 * waiting, and then read labels, the life count and the number of the scene's children. That
 * number is 1 when the map stands alone and 2 with a dialog or notice on top.
 */
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/board/level/CtlLevelData.h"
#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "tests/Classes/MapTest.h"
#include "tests/tools/FakeAds.h"

namespace {

using namespace std::chrono_literals;

class FreeLifeTest : public MapTest {
protected:
    void showMapWithLives(int lives) {
        // Progress and lives must be set before the map opens, since the tests look at what it
        // shows from its first frames.
        reach(3);
        player()->setLife(lives);
        game::_gameLunchShowed = true;
        showMap();
    }

    // Looks the widget up in the present map at each call, so no pointer outlives a map.
    static QCoreLayer* widget() { return game::_wylMapLayer->getCoreLayer("IG_MapHeart"); }
    static std::string text(const char* label) { return widget()->getLabel(label)->getString(); }

    /// Waits for the pop-up's entrance, and taps its gift twice.
    void tapGift() {
        wait(0.5f);
        ASSERT_TRUE(LyBoostHeartShow::isOpen());
        // The pop-up is the scene's last child. The cast to a reference throws if something else
        // lies on top, so the taps can't go to a wrong layer.
        const auto& popup = dynamic_cast<QCoreLayer&>(*stage.scene()->getChildren().back());
        press(&popup, "heartGiftBox");
        // The repeated tap must not give a second life; the tests that follow expect exactly one.
        press(&popup, "heartGiftBox");
    }
};

TEST_F(FreeLifeTest, TheWidgetFollowsTheLivesAndTheirCountdown) {
    showMapWithLives(4);
    EXPECT_EQ(text("lbLife"), "4");
    EXPECT_TRUE(widget()->getByName("imgPlus")->isVisible());
    // 200 of the 1800 s for a life have passed, which leaves 1600 s, or 26:40. The wait lets the
    // widget's periodic update run.
    stage.clock().advance(200s);
    wait(1.1f);
    EXPECT_EQ(text("lbLifeCD"), "26:40");

    stage.clock().advance(1600s);
    wait(1);
    EXPECT_EQ(text("lbLife"), "5");
    EXPECT_EQ(text("lbLifeCD"), "00:00");
    EXPECT_FALSE(widget()->getByName("imgPlus")->isVisible());
    EXPECT_TRUE(widget()->getByName("imgPlusFull")->isVisible());
    // With full lives the button has nothing to offer and must not open the pop-up.
    press(widget(), "btnLifeShop");
    EXPECT_FALSE(LyBoostHeartShow::isOpen());
}

TEST_F(FreeLifeTest, ThePlusButtonGivesOneLife) {
    const FakeAds ads;
    showMapWithLives(4);
    press(widget(), "btnLifeShop");
    EXPECT_THAT(ads.placements, testing::ElementsAre("Before"));
    tapGift();
    // A tap on a level while the gift is being given must not open that level; the single child at
    // the end confirms it. The life arrives only after the wait.
    stage.tap(numberOf(3));
    EXPECT_EQ(player()->getLife(), 4);
    wait(2);
    EXPECT_EQ(text("lbLife"), "5");
    EXPECT_EQ(text("lbLifeCD"), "00:00");
    EXPECT_EQ(stage.scene()->getChildrenCount(), 1u);
}

TEST_F(FreeLifeTest, WithoutANetworkThePlusButtonShowsOneNotice) {
    java.answer("Java_IsNetwork", false);
    showMapWithLives(2);
    press(widget(), "btnLifeShop");
    press(widget(), "btnLifeShop");
    EXPECT_FALSE(LyBoostHeartShow::isOpen());
    // The map and one notice, although the button was pressed twice.
    EXPECT_EQ(stage.scene()->getChildrenCount(), 2u);
    wait(2);
    EXPECT_EQ(stage.scene()->getChildrenCount(), 1u);
}

TEST_F(FreeLifeTest, ALevelTappedWithoutLivesOpensAfterTheGift) {
    showMapWithLives(0);
    stage.tap(numberOf(2));
    EXPECT_EQ(dialog(), nullptr);
    // A map that is still gliding gives the tapped button to another level.
    map()->getLevelButton(2)->initLevel(48);
    tapGift();
    wait(2);
    EXPECT_EQ(player()->getLife(), 1);
    EXPECT_FALSE(LyBoostHeartShow::isOpen());
    EXPECT_NE(dialog(), nullptr);
    // The level is remembered by its number at the time of the tap, so giving the button to level
    // 48 changes nothing.
    EXPECT_EQ(game::_lvId, 2);
}

TEST_F(FreeLifeTest, WithoutANetworkThatGiftIsRefused) {
    java.answer("Java_IsNetwork", false);
    showMapWithLives(0);
    stage.tap(numberOf(2));
    // Unlike the plus button, a level tapped without lives does open the pop-up offline. The
    // refusal comes at the gift, after which the pop-up closes and no level opens.
    tapGift();
    wait(2.3f);
    EXPECT_EQ(player()->getLife(), 0);
    EXPECT_EQ(stage.scene()->getChildrenCount(), 1u);
}

TEST_F(FreeLifeTest, ARetryGetsItsLifeAndReturnsToTheLevelsPopup) {
    reach(3);
    player()->setLife(0);
    // Selects the level that the retry belongs to; its pop-up is expected at the end, although no
    // map was open at the start.
    CtlLevelData::getInstance()->initLvMesById(2);
    game::_isFinishPreLoad = true;
    LyBoostHeartShow::showForRetry();
    LyBoostHeartShow::showForRetry();
    // The back key must not close the pop-up, since tapGift still needs it open.
    engine::Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    tapGift();
    wait(2.5f);
    EXPECT_EQ(player()->getLife(), 1);
    EXPECT_FALSE(LyBoostHeartShow::isOpen());
    EXPECT_NE(dialog(), nullptr);
    EXPECT_EQ(game::_lvId, 2);
}

TEST_F(FreeLifeTest, APopupThatCouldNeverCloseDoesNotOpen) {
    lumora::SceneBuilder box;
    // A scene with nothing but its root has no gift to tap, so the player would be stuck in front
    // of it. Instead of opening, the call makes the screen change.
    box.root("IG_HeartGiftBox");
    scenes.save("life_gift_box.lumora", box);
    LyBoostHeartShow::showForRetry();
    EXPECT_FALSE(LyBoostHeartShow::isOpen());
    EXPECT_TRUE(WylLoading::isScreenLeaving());
}

}  // namespace
