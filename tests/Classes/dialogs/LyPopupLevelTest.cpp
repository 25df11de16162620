/*
 * Drives the level pop-up by touch and reads back its labels, timelines and hand pointers to check
 * when it opens, starts its level or gives its gift. Progress, ad behaviour and network answers
 * are set up first, then the fixture writes level files and opens the pop-up. The gift takes the
 * longest path: a tap may ask for an ad, the end of the ad grants the gift, and that end can come
 * after the pop-up has closed.
 */
#include "Classes/UI/dialogs/LyPopupLevel.h"

#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/IG_BoostGiftBox.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/LevelEncoder.h"
#include "content/levels/LevelText.h"
#include "engine/sprite/Sprite.h"
#include "tests/Classes/dialogs/DialogTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class LyPopupLevelTest : public DialogTest {
protected:
    /// Opens the pop-up in place of any other, for a player who has come at least as far as that level. The
    /// level's files are new ones, as after a hot update.
    void openPopup(int level, const std::string& goals = "5 red") {
        // The stage has to be emptied first, since openLevelPopup() does not replace a pop-up that
        // is already shown.
        stage.clear();
        reach(level);
        LevelBlobs blobs;
        for (int number = 1; number <= level; number++) {
            // Levels 1 up to the requested one get the same goals, so openPopup(3, "7 red") writes
            // three levels of 7 red each and level 3 can be found in the index.
            blobs.append(content::parseLevel("level: " + std::to_string(number) + "; goals: " + goals +
                                             "; refill: none; r r b b"));
        }
        content.write("levels_1630_v5.png", std::string(blobs.data.begin(), blobs.data.end()));
        content.write("levelsIndex_1630_v5.png", std::string(blobs.index.begin(), blobs.index.end()));
        openLevelPopup(level);
        wait();
    }

    static LyPopupLevel* popup() { return game::_lyPopupLevel.get(); }
    static CellGoal* goal(const char* member) { return popup()->getMember<CellGoal>(member); }
    IG_BoostGiftBox* box() const { return find<IG_BoostGiftBox>(); }
    size_t giftsShown() const { return box()->getByName("boostNd1")->getChildren().size(); }
    static std::string eggTimeline() { return timelineOf(popup()->getByName("egg")); }
};

TEST_F(LyPopupLevelTest, ShowsTheGoalsInTheMiddle) {
    openPopup(3, "12 blue, 7 green, 30 red");
    EXPECT_EQ(textOf(popup(), "lbLevel"), "3");
    EXPECT_EQ(textOf(goal("lyGoal2"), "lbGoal"), "7");
    EXPECT_NEAR(popup()->getWorldPosition("lyGoal2").x, 320, 0.01);
    EXPECT_TRUE(shows(popup(), "lyGoal3"));
    EXPECT_FALSE(shows(popup(), "lyGoal4"));

    openLevelPopup(2);
    EXPECT_EQ(findAll<LyPopupLevel>().size(), 1u);
    EXPECT_EQ(game::_lvId, 3);
}

TEST_F(LyPopupLevelTest, ReadsTheLevelThatItShowsEvenIfThatIsLoaded) {
    // Level 2 comes twice with different counts, so code that skipped loading because the number
    // already matched would still show 6 instead of 7.
    for (const auto& [number, count] : {std::pair(3, "5"), std::pair(2, "6"), std::pair(2, "7")}) {
        openPopup(number, std::string(count) + " red");
        EXPECT_EQ(CtlLevelData::getInstance()->getLvId(), number);
        EXPECT_EQ(textOf(goal("lyGoal1"), "lbGoal"), count);
    }
}

TEST_F(LyPopupLevelTest, ALevelThatCannotBeReadDoesNotOpen) {
    content.write("levels_1630_v5.png", "");
    // The second try catches a failed read that leaves the level marked as loaded, which could let
    // the next request open a pop-up without data.
    for (int taps = 0; taps < 2; taps++) {
        openLevelPopup(3);
        EXPECT_FALSE(popup());
    }
}

TEST_F(LyPopupLevelTest, AGoalShowsOneTickWhileItIsMet) {
    openPopup(3, "2 blue");
    CellGoal* const cell = goal("lyGoal1");
    const auto ticks = [&] { return findNodes<engine::Sprite>(cell->getByName("lbroot")).size(); };
    cell->raiseConditionNum(3);
    cell->raiseConditionNum(-1);
    EXPECT_EQ(textOf(cell, "lbGoal"), "4");

    // The count goes on below zero: 4 - 9 + 3 = -2, so the goal is still met, whereas a count
    // stopped at 0 would now show 3. Being met by several calls in a row still leaves a single
    // tick.
    cell->raiseConditionNum(-9);
    cell->showCollected(0);
    cell->raiseConditionNum(3);
    EXPECT_FALSE(shows(cell, "lbGoal"));
    EXPECT_EQ(ticks(), 1u);

    cell->updateConditionNum(2);
    EXPECT_TRUE(shows(cell, "lbGoal"));
    EXPECT_EQ(ticks(), 0u);
}

TEST_F(LyPopupLevelTest, PlayStartsTheLevelWhateverElseIsPressedAfterIt) {
    openPopup(9);
    tap(popup(), "btnPlay");
    // One step lets the first tap on play take effect, and from then on neither the other buttons
    // nor the back key may change the outcome.
    stage.step();
    tap(popup(), "btnPlay");
    tap(popup(), "btnX");
    tap(box(), "btnOpenGift");
    wait(0.15f);
    pressBack();
    wait(0.3f);
    EXPECT_EQ(popup(), nullptr);
    EXPECT_THAT(ads.placements, IsEmpty());
    waitForNextScreen();
    EXPECT_NE(find<LyGame>(), nullptr);
    EXPECT_EQ(player()->getLife(), 4);
}

TEST_F(LyPopupLevelTest, TheBackKeyBeatsAClickThatIsStillOnItsWay) {
    openPopup(3);
    tap(popup(), "btnPlay");
    // No step lies between the tap and the key, so the press is not yet handled and closing wins.
    // A loading count of 0 shows that no level was started.
    pressBack();
    wait();
    EXPECT_EQ(popup(), nullptr);
    EXPECT_EQ(WylLoading::_loadingcount, 0);
}

TEST_F(LyPopupLevelTest, TheEggKeepsTheGiftUntilItHatchesOnce) {
    // Progress stays at 8 when level 7 opens, so the box is locked because the egg has not
    // hatched, not because level 8 is still out of reach.
    reach(8);
    openPopup(7);
    click(box(), "btnOpenGift");
    EXPECT_THAT(ads.placements, IsEmpty());
    EXPECT_FALSE(shows(popup(), "nd_shouzhi_gift"));

    openPopup(8);
    EXPECT_EQ(eggTimeline(), "3");
    // The hatching must outlast a restart: the same level then opens on "waitopen" instead of "3".
    progress.restart();
    openPopup(8);
    EXPECT_EQ(eggTimeline(), "waitopen");

    reach(9);
    openPopup(2);
    click(box(), "btnOpenGift");
    EXPECT_EQ(giftsShown(), 1u);
}

TEST_F(LyPopupLevelTest, TheGiftComesOnceAfterItsAdAndTheHandMovesOn) {
    ads.holdsInterstitials = true;
    openPopup(18);
    wait();
    EXPECT_TRUE(shows(popup(), "nd_shouzhi_gift"));
    click(box(), "btnOpenGift");
    EXPECT_EQ(giftsShown(), 0u);

    ads.closeInterstitials();
    click(box(), "btnOpenGift");
    EXPECT_THAT(ads.placements, ElementsAre("LuckOut"));
    EXPECT_EQ(giftsShown(), 1u);
    EXPECT_FALSE(shows(popup(), "nd_shouzhi_gift"));
    EXPECT_TRUE(shows(popup(), "nd_shouzhi_play"));

    openPopup(19);
    wait();
    EXPECT_FALSE(shows(popup(), "nd_shouzhi_gift"));
}

TEST_F(LyPopupLevelTest, OnlyTheFirstGiftOpensWithoutANetwork) {
    java.answer("Java_IsNetwork", false);
    openPopup(8);
    wait(1);
    click(box(), "btnOpenGift");
    EXPECT_EQ(giftsShown(), 1u);

    // Without a network this later gift is refused with a notice but not used up: the same box
    // gives it once the network is back.
    openPopup(9);
    click(box(), "btnOpenGift");
    EXPECT_EQ(giftsShown(), 0u);
    EXPECT_EQ(stage.scene()->getChildren().size(), 2u) << "the notice is shown";
    wait(4);
    java.answer("Java_IsNetwork", true);
    click(box(), "btnOpenGift");
    EXPECT_EQ(giftsShown(), 1u);
}

TEST_F(LyPopupLevelTest, TheGiftOfAnAdThatOpensAfterPlayIsOnTheLevelsBar) {
    ads.holdsInterstitials = true;
    // The ad closes on the loading screen, or above the running level.
    for (const float secondsInLevel : {0.0f, 6.0f}) {
        SCOPED_TRACE(secondsInLevel);
        openPopup(19);
        click(box(), "btnOpenGift");
        click(popup(), "btnPlay");
        if (secondsInLevel > 0) {
            waitForNextScreen();
            wait(secondsInLevel);
        }
        ads.closeInterstitials();
        ASSERT_TRUE(stage.stepUntil([] { return WylLoading::_loadingcount == 0; }));
        wait(6);
        EXPECT_FALSE(shows(game::ig_GameTools.get(), "outToolBj")) << "the picture of the empty place";
        EXPECT_NE(textOf(game::ig_GameTools.get(), "lbOutToolNum"), "0");
    }
}

TEST_F(LyPopupLevelTest, TheAdOfAClosedPopupDoesNotOpenTheNextOnesGift) {
    ads.holdsInterstitials = true;
    openPopup(9);
    click(box(), "btnOpenGift");
    // Both pop-ups are for level 9, so the level number cannot tell the one that asked for the ad
    // from its successor.
    openPopup(9);
    ads.closeInterstitials();
    EXPECT_EQ(giftsShown(), 0u);
}

}  // namespace
