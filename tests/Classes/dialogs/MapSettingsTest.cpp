/*
 * Checks the settings dialog that belongs to the map, together with the rating and exit dialogs
 * that it leads to. Switches are checked twice, in the player's stored setting and in the timeline
 * that the switch plays. Exit runs in stages: the button asks for an ad, the end of the ad or a
 * short timeout replaces the settings with the exit dialog, and its confirm button ends the app.
 */
#include "Classes/UI/dialogs/LyExitGame.h"
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/UI/dialogs/LySettingsOut.h"
#include "tests/Classes/dialogs/DialogTest.h"

namespace {

using testing::ElementsAre;

class MapSettingsTest : public DialogTest {
protected:
    // Tests start with the settings already open, and those that need another start clear the
    // stage first.
    MapSettingsTest() { open(LySettingsOut::Layer()); }

    LySettingsOut* settings() const { return find<LySettingsOut>(); }
    std::string switchShows(const char* member) const { return timelineOf(settings()->getByName(member)); }
    static bool hasEnded() { return engine::Director::getInstance()->hasEnded(); }
};

TEST_F(MapSettingsTest, EachSwitchChangesItsOwnSettingAndShowsIt) {
    click(settings(), "btnSwitchMusic");
    EXPECT_FALSE(player()->getMusicEnabled());
    EXPECT_TRUE(player()->getSoundEnabled());
    EXPECT_EQ(switchShows("btnSwitchMusic"), "music off");

    click(settings(), "btnClose");
    ASSERT_EQ(settings(), nullptr);
    open(LySettingsOut::Layer());
    // The dialog is a new one, so the music shown as off comes from the stored setting and not
    // from what the old switch last played.
    EXPECT_EQ(switchShows("btnSwitchMusic"), "init_music_off");
    EXPECT_EQ(switchShows("btnSwitchSound"), "init_sound_on");

    for (const bool expected : {false, true}) {
        click(settings(), "btnSwitchSound");
        EXPECT_EQ(player()->getSoundEnabled(), expected);
    }
}

TEST_F(MapSettingsTest, PlayersInTheEUCanWithdrawTheirConsent) {
    constexpr const char* countryKey = "awu_2oi2_ci1";
    EXPECT_FALSE(shows(settings(), "btnPrivate")) << "The country is unknown.";
    // The country is set before the dialog opens. DE comes last because the click after the loop
    // needs the button that this country brings up.
    for (const auto& [country, isAsked] : {std::pair{"US", false}, {"DE", true}}) {
        stage.clear();
        progress.settings.values[countryKey] = country;
        open(LySettingsOut::Layer());
        EXPECT_EQ(shows(settings(), "btnPrivate"), isAsked);
    }
    click(settings(), "btnPrivate");
    EXPECT_EQ(java.callsOf("nativeManualShowGDPR").size(), 1);
}

TEST_F(MapSettingsTest, AFingerThatSlidesOffASwitchChangesNothing) {
    stage.touch(TouchPhase::Began, settings()->getWorldPosition("btnSwitchSound"));
    wait();
    EXPECT_EQ(switchShows("btnSwitchSound"), "tap_sound_on");
    stage.touch(TouchPhase::Moved, {5, 5});
    stage.touch(TouchPhase::Ended, {5, 5});
    wait();
    EXPECT_EQ(switchShows("btnSwitchSound"), "release_sound_on");
    EXPECT_TRUE(player()->getSoundEnabled());
}

TEST_F(MapSettingsTest, TheRatingCoversTheSettingsUntilItIsClosed) {
    const engine::WeakPtr<engine::Node> panel(settings()->getByName("panel"));
    click(settings(), "btnMark");
    wait();
    EXPECT_FALSE(panel->isVisible());
    click(find<LyMark>(), "btnUp");
    click(find<LyMark>(), "btnDown");
    EXPECT_TRUE(player()->isPlayerMarked());
    EXPECT_EQ(java.callsOf("Java_showEvaluateGame").size(), 2u);
    click(settings(), "btnSwitchMusic");
    EXPECT_TRUE(player()->getMusicEnabled());

    // The second press comes while the rating is still closing and must not pass through to the
    // settings, which close at the third.
    pressBack();
    pressBack();
    wait();
    EXPECT_EQ(find<LyMark>(), nullptr);
    ASSERT_NE(settings(), nullptr);
    EXPECT_TRUE(panel->isVisible());
    pressBack();
    wait();
    EXPECT_EQ(settings(), nullptr);
}

TEST_F(MapSettingsTest, ClosingTheMapsOwnRatingOpensThePopupThatItHeldBack) {
    stage.clear();
    reach(12);
    game::_popPlayerMarkCnt = 10;
    showMap(12);
    wait(1.5f);
    ASSERT_NE(find<LyMark>(), nullptr);
    EXPECT_EQ(find<LyPopupLevel>(), nullptr);

    click(find<LyMark>(), "btnClose");
    wait();
    EXPECT_NE(find<LyPopupLevel>(), nullptr);
    EXPECT_FALSE(player()->isPlayerMarked());
}

TEST_F(MapSettingsTest, ExitAsksAfterItsAdAndEndsTheAppOnlyWhenConfirmed) {
    ads.holdsInterstitials = true;
    click(settings(), "btnExit");
    pressBack();
    // Two seconds is longer than the one second granted to an ad that does not open, so an ad that
    // is showing is waited for without that limit.
    wait(2);
    EXPECT_THAT(ads.placements, ElementsAre("Before"));
    EXPECT_EQ(find<LyExitGame>(), nullptr);
    ads.closeInterstitials();
    wait();
    EXPECT_EQ(settings(), nullptr);

    for (const char* stay : {"btnClose", "btnCloseX"}) {
        // The first tap decides, so a confirm pressed one step later is ignored. The dialog is
        // then opened again for the next pass and, after the last one, for the confirm that does
        // end the app.
        tap(find<LyExitGame>(), stay);
        stage.step();
        click(find<LyExitGame>(), "btnConfirm");
        ASSERT_EQ(find<LyExitGame>(), nullptr);
        open(LyExitGame::Layer());
    }
    EXPECT_FALSE(hasEnded());
    click(find<LyExitGame>(), "btnConfirm");
    EXPECT_TRUE(hasEnded());
}

// The player once faced a map that did not answer for ten seconds.
TEST_F(MapSettingsTest, ExitWaitsASecondForAnAdThatDoesNotOpen) {
    ads.holdsInterstitials = true;
    ads.opensInterstitials = false;
    click(settings(), "btnExit");
    EXPECT_EQ(find<LyExitGame>(), nullptr);
    wait(1);
    EXPECT_NE(find<LyExitGame>(), nullptr);
    ads.closeInterstitials();
    wait();
    EXPECT_NE(find<LyExitGame>(), nullptr) << "It may open late, and nobody waits for its end.";
    EXPECT_EQ(settings(), nullptr);
}

TEST_F(MapSettingsTest, TheAdOfSettingsThatAreGoneLeavesNewOnesAlone) {
    ads.holdsInterstitials = true;
    click(settings(), "btnExit");
    // This removes the settings that asked for the ad while it is still open. Its end must then
    // neither bring up the exit dialog nor close the new settings, which never asked for it.
    stage.clear();
    open(LySettingsOut::Layer());
    ads.closeInterstitials();
    EXPECT_EQ(find<LyExitGame>(), nullptr);
    EXPECT_NE(settings(), nullptr);
}

}  // namespace
