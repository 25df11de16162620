/*
 * Wins, losses, revives and early exits are played on the real level screen and followed through
 * their dialogs to the map. The fixtures build on one another: the base opens a row of four pairs
 * in which one tap can decide the outcome, and the others add the way to reach and read one kind
 * of ending. Results are checked in the stored progress, the log, the attempt statistics and the
 * ads that were asked for. wait() runs frames, while stage.clock().advance() moves the clock on
 * which play times and the expiry of videos depend.
 */
#include <algorithm>
#include <filesystem>

#include <fmt/format.h>

#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/dialogs/IG_HeartGiftBox.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/UI/dialogs/LySettings.h"
#include "Classes/UI/dialogs/ReviveOffer.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "content/levels/LevelText.h"
#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/Classes/dialogs/DialogTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/FakeAdLayer.h"
#include "tests/tools/PlayedLevel.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"

using namespace std::chrono_literals;

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Plays on the real level screen. The level's red pair wins it, and any other pair loses it if that was the
/// last move.
class LevelDialogsTest : public DialogTest {
protected:
    // Without this flag the end of a level adds no move ratio, as
    // CostsALifeAndRetriesThroughTheMap shows.
    LevelDialogsTest() { game::_dropRateBalanceEnable = true; }

    void start(int number = 30, int moves = 1) {
        // The level becomes the player's newest unless a later one has been reached, so winning it
        // unlocks the next.
        reach(number);
        level.open(content::parseLevel("level: " + std::to_string(number) +
                                       "; moves: " + std::to_string(moves) +
                                       "; goals: 2 red; refill: none; r r b b g g y y"));
        level.skipIntro();
    }

    /// Waits for a dialog and for its entrance.
    template <typename T>
    void waitFor() {
        // Polls for up to 20 s. A failed assertion leaves only this helper, so the test itself
        // goes on after it.
        for (int i = 0; i < 100 && !find<T>(); i++)
            wait(0.2f);
        ASSERT_NE(find<T>(), nullptr);
        wait();
    }

    /// Goes on to the map, and returns the level whose pop-up opens there, or 0.
    int popupOnMap() {
        waitForNextScreen();
        EXPECT_NE(find<WylMapLayer>(), nullptr);
        // A hundred steps of 0.05 s give the pop-up 5 s to open. Without one the result is 0,
        // whatever game::_lvId holds.
        stage.step(100, 0.05f);
        return find<LyPopupLevel>() ? game::_lvId : 0;
    }

    void claimFreeLife() {
        waitFor<IG_HeartGiftBox>();
        click(find<IG_HeartGiftBox>(), "btnOpenGift");
        // Stops as soon as loading begins, so that popupOnMap() still finds the loading screen it
        // waits for.
        ASSERT_TRUE(stage.stepUntil([] { return WylLoading::_loadingcount > 0; }));
    }

    static LyGame* screen() { return LyGame::getRunning(); }

    PlayedLevel level{stage};
};

// ---- Winning

class WinTest : public LevelDialogsTest {
protected:
    /// Skips the play and the bonus time.
    void winWith(int stars) {
        // recordWin() stores the result, with a score of 0, and onGameWin() brings the dialog. The
        // tests need both, in this order.
        screen()->recordWin(0, stars);
        screen()->onGameWin(stars);
        wait();
    }
    LyGameWin* dialog() const { return find<LyGameWin>(); }
};

TEST_F(WinTest, IsStoredOnceWhenItsCelebrationBeginsAndLeadsToTheNextLevel) {
    start(12, 2);
    // An old count of failures makes it visible that the win resets it.
    player()->getLevelMes(12)->failCounter = 2;
    level.tap(board::cellAt(0, 0));
    ASSERT_TRUE(stage.stepUntil(PlayedLevel::hasEnded));
    // take() empties the log, so a second record of the win would show up in the check further
    // down.
    EXPECT_THAT(log.take(), HasSubstr("won level 12 in set 1, drop rate 100, 1 moves"));

    // The player's game is killed now, or while the dialog is open.
    int storedScore = 0;
    // The first round runs as soon as the win is known, the second with the dialog open. Both load
    // the progress again and must find the same single win.
    for (const char* const moment : {"bonus time", "dialog"}) {
        SCOPED_TRACE(moment);
        progress.restart();
        const PlayLvMes record = *player()->getLevelMes(12);
        storedScore = record.score;
        EXPECT_TRUE(record.complete);
        EXPECT_GT(record.star, 0);
        EXPECT_EQ(record.failCounter, 0);
        EXPECT_EQ(player()->getMaxLevel(), 13);
        EXPECT_EQ(player()->getLife(), 5);
        EXPECT_EQ(player()->getTotalSuccessTimes(), 1);
        EXPECT_EQ(player()->getBalanceLastMoveRateLen(), 1);
        // One move of two was used, which gives 0.5.
        EXPECT_EQ(player()->getLeftMoveRate()[0], 0.5f);
        if (!dialog())
            waitFor<LyGameWin>();
    }
    EXPECT_EQ(CtlGameScore::getInstance()->getScore(), storedScore);
    EXPECT_THAT(log.text(), testing::Not(HasSubstr("won level")));

    click(dialog(), "btnEvaluate");
    EXPECT_EQ(java.callsOf("Java_showEvaluateDialog").size(), 1u);
    EXPECT_TRUE(player()->isPlayerMarked());

    // The other button is pressed one frame later and must change nothing, so the pop-up of level
    // 13 still opens.
    tap(dialog(), "btnContinue");
    stage.step();
    click(dialog(), "btnClose");
    EXPECT_EQ(popupOnMap(), 13);
}

TEST_F(WinTest, CannotBeGivenUpWhileTheBoardComesToRest) {
    // The reds lie at the bottom, so six pieces still fall after the winning tap. In that time the
    // settings, and with them the way to give up, must stay shut.
    level.open(content::parseLevel("level: 30; goals: 2 red; refill: none; b g / b g / b g / r r"));
    level.skipIntro();
    level.tap(board::cellAt(0, 3));
    ASSERT_FALSE(PlayedLevel::hasEnded());
    tap(screen(), "btnSetting");
    wait(0.15f);
    ASSERT_FALSE(PlayedLevel::hasEnded());
    EXPECT_EQ(find<LySettings>(), nullptr);
}

TEST_F(WinTest, NothingIsLeftToBeReadWhenTheLevelEnds) {
    start();
    // The files are damaged and the cache is emptied after the level has begun, so both dialogs
    // can open only from what was loaded with it.
    for (const char* const scene : {"lyGameWin.lumora", "lyGameLose.lumora"})
        content.write(scene, "damaged");
    engine::FileUtils::getInstance()->purgeCachedEntries();
    winWith(3);
    EXPECT_NE(dialog()->getByName("btnContinue"), nullptr);
    screen()->showGameLose();
    EXPECT_NE(find<LyGameLose>()->getByName("btnRetry"), nullptr);
}

TEST_F(WinTest, TheDevicesFontsAreSearchedBeforeTheLevelBegins) {
    struct CountedFonts : engine::BlockFonts {
        std::unique_ptr<engine::GlyphFont> openSystemFont(const std::string& name, float size,
                                                          int outlineSize) override {
            opened++;
            return BlockFonts::openSystemFont(name, size, outlineSize);
        }
        int opened = 0;
    };
    installLocalizationHooks();
    LocalizationMgrV2::getInstance()->setCurrentLanguageCode("ja");
    // Must exist before start(), so that the fonts opened with the level are counted. The two
    // dialogs may then add none.
    CountedFonts fonts;
    start();
    const int openedAhead = fonts.opened;
    EXPECT_GT(openedAhead, 0);
    winWith(3);
    screen()->showGameLose();
    wait();
    EXPECT_EQ(fonts.opened, openedAhead);
}

TEST_F(WinTest, AWorseReplayKeepsTheBestAndUnlocksNothing) {
    reach(13);
    *player()->getLevelMes(11) = {.id = 11, .star = 3, .score = 9000, .complete = true};
    start(11);
    // One star and a score of 0 are worse than the stored three stars and 9000. Level 12 was open
    // already, so no pop-up follows.
    winWith(1);
    EXPECT_EQ(player()->getLevelMes(11)->star, 3);
    EXPECT_EQ(player()->getLevelMes(11)->score, 9000);
    EXPECT_EQ(player()->getMaxLevel(), 13);
    EXPECT_FALSE(shows(dialog(), "btnEvaluate"));
    click(dialog(), "btnContinue");
    EXPECT_EQ(popupOnMap(), 0);
}

TEST_F(WinTest, TheBackKeyGoesToTheMapWithoutAPopup) {
    start();
    winWith(3);
    pressBack();
    // The first press has already chosen the map, so this one must not start anything more.
    pressBack();
    wait();
    EXPECT_EQ(popupOnMap(), 0);
}

TEST_F(WinTest, ALevelWithoutMovesStoresARatioOfZero) {
    s_level_cfg record = content::parseLevel("goals: 2 red; r r");
    // A limit of 0 cannot serve as a divisor, so the stored ratio must be a plain 0.
    record.moveLimit = 0;
    level.open(record);
    winWith(3);
    ASSERT_EQ(player()->getBalanceLastMoveRateLen(), 1);
    EXPECT_EQ(player()->getLeftMoveRate()[0], 0);
}

TEST_F(WinTest, TheHandComesAfterTheDialogsOwnAdInEarlyLevels) {
    // The ad stays open until closeInterstitials(), and the hand has to wait for it. Just one hand
    // may appear, although level 19 ended with a held ad too.
    ads.holdsInterstitials = true;
    start(19);
    winWith(2);
    start(20);
    winWith(2);
    wait(2);
    EXPECT_FALSE(shows(dialog(), "nd_shouzhi_play"));
    ads.closeInterstitials();
    wait(2.1f);
    EXPECT_TRUE(shows(dialog(), "nd_shouzhi_play"));
    EXPECT_EQ(dialog()->getByName("nd_shouzhi_play")->getChildren().size(), 2u)
        << "the placeholder and one hand";

    ads.holdsInterstitials = false;
    // From level 20 to 21 the hand disappears, even with no ad held open.
    start(21);
    winWith(2);
    wait(2);
    EXPECT_FALSE(shows(dialog(), "nd_shouzhi_play"));
}

TEST_F(WinTest, IsRecordedAndLeadsOnWithoutItsScene) {
    content.write("lyGameWin.lumora", "damaged");
    start();
    winWith(2);
    EXPECT_EQ(player()->getLevelMes(30)->star, 2);
    EXPECT_EQ(player()->getMaxLevel(), 31);
    EXPECT_EQ(popupOnMap(), 0);
    // Empties the log of what the damaged scene has left there, because the destructor of
    // DialogTest rejects failed assertions in it.
    log.take();
}

// ---- Losing

class LoseTest : public LevelDialogsTest {
protected:
    void lose() {
        start();
        // The blue pair uses up the only move. A ready video brings the revive offer first,
        // otherwise the lose dialog comes directly.
        level.tap(board::cellAt(2, 0));
        if (ads.videoReady)
            waitFor<ReviveOffer>();
        else
            waitFor<LyGameLose>();
    }
    LyGameLose* dialog() const { return find<LyGameLose>(); }
};

TEST_F(LoseTest, CostsALifeAndRetriesThroughTheMap) {
    // The log gives whole percents and cuts the rest off: 0.755 becomes 75, not 76.
    player()->updateBalanceDropRate(0.755f);
    game::_dropRateBalanceEnable = false;
    lose();
    EXPECT_THAT(log.text(), HasSubstr("lost level 30 in set 1, drop rate 75"));
    EXPECT_EQ(player()->getBalanceLastMoveRateLen(), 0);
    EXPECT_EQ(player()->getLevelMes(30)->failCounter, 1);
    click(dialog(), "btnRetry");
    EXPECT_EQ(popupOnMap(), 30);
    EXPECT_EQ(player()->getLife(), 4);
}

TEST_F(LoseTest, TheBackKeyGoesToTheMap) {
    lose();
    EXPECT_EQ(player()->getLeftMoveRate()[0], 1);
    pressBack();
    // The back key has already chosen the map, so this press may not start the level again.
    click(dialog(), "btnRetry");
    EXPECT_EQ(popupOnMap(), 0);
}

TEST_F(LoseTest, RetryingWithoutLivesGivesOne) {
    player()->setLife(1);
    lose();
    click(dialog(), "btnRetry");
    // The last life is gone and a free one is offered. The back key must not lead past it.
    pressBack();
    claimFreeLife();
    EXPECT_EQ(popupOnMap(), 30);
    EXPECT_EQ(player()->getLife(), 1);
}

TEST_F(LoseTest, NoReviveIsOfferedWhereMoreMovesWouldNotHelp) {
    ads.videoReady = true;
    reach(30);
    // The first level runs against time. In the second no pair is left while moves remain, and in
    // the third the last move also takes the last pair.
    for (const std::string text :
         {"flags: time; moves: 1; r r b b g g", "moves: 5; r y b b g", "moves: 1; r y b b g"}) {
        level.open(content::parseLevel("level: 30; goals: 2 red; refill: none; " + text));
        level.skipIntro();
        level.tap(board::cellAt(2, 0));
        wait(3);
        EXPECT_NE(dialog(), nullptr) << text;
    }
}

// ---- The revive

class ReviveTest : public LoseTest {
protected:
    // The video must be ready before lose(), which then waits for the offer. Each test thus begins
    // with the offer on the screen.
    ReviveTest() {
        ads.videoReady = true;
        lose();
    }

    QCoreLayer* offer() const { return findNodes<QCoreLayer>(find<ReviveOffer>()).front(); }

    /// Starts the last video that is ready.
    void watch() {
        click(offer(), "btnRevive");
        ads.videoReady = false;
    }

    void expectRevived() {
        // Three seconds leave time for a late loss to show itself.
        wait(3);
        EXPECT_EQ(dialog(), nullptr);
        EXPECT_EQ(find<ReviveOffer>(), nullptr);
        EXPECT_EQ(CtlMoveLimit::getInstance()->getMoveLimit(), 8);
        EXPECT_TRUE(shows(screen(), "lbMoveLimit"));
        EXPECT_TRUE(CtlGameInput::getInstance()->canInput());
    }
    void expectLost() {
        wait();
        EXPECT_NE(dialog(), nullptr);
        EXPECT_EQ(find<ReviveOffer>(), nullptr);
        EXPECT_EQ(CtlMoveLimit::getInstance()->getMoveLimit(), 0);
    }
};

TEST_F(ReviveTest, AWatchedVideoGivesEightMovesOncePerLevel) {
    watch();
    // Ten seconds of video must not let the offer run out behind it.
    wait(10);
    ads.rewardVideo();
    ads.closeVideo();
    click(offer(), "btnClose");
    expectRevived();
    EXPECT_THAT(ads.placements, ElementsAre("LevelFail"));

    level.tap(board::cellAt(4, 0));
    // One move before the revive and one after it make two. The second loss then gets no offer,
    // though a video is ready.
    EXPECT_EQ(CtlMoveLimit::getInstance()->getUseMoveLimit(), 2);
    ads.videoReady = true;
    screen()->onGameLose(LoseKind::OutOfMoves);
    EXPECT_NE(dialog(), nullptr);

    // The next level has an offer of its own.
    lose();
}

/// Here the videos are those of the sample content.
class ReviveWithSampleAdsTest : public ReviveTest {
protected:
    ReviveWithSampleAdsTest() {
        // ReviveTest has already lost once with the fake ads. From here the sample ads answer;
        // they get 15 s to load, and the level is lost again. ads.videoReady is still true, so
        // lose() waits for the offer.
        ad::AdUtils::replaceShared(nullptr);
        network.answer("getPackageName", std::string("com.brisvale.desktop"));
        ad::AdUtils::shared()->passGDPRCheck();
        wait(15);
        lose();
    }

    FakeAdLayer network;
};

TEST_F(ReviveWithSampleAdsTest, AVideoIsReady) {
    click(offer(), "btnRevive");
    EXPECT_EQ(network.openAd, "test_video");
    network.reward();
    network.close();
    expectRevived();
}

TEST_F(ReviveWithSampleAdsTest, AVideoThatHasExpiredIsReplacedBeforeTheLevelIsLost) {
    // Spends moves without clearing pieces, as the row has only four pairs.
    const auto playUntil = [](int movesLeft) {
        while (CtlMoveLimit::getInstance()->getMoveLimit() > movesLeft)
            CtlMoveLimit::getInstance()->reduceMoveNum();
    };
    // With 6, one move is played, 21 minutes pass, and the next move must cause a new video to be
    // fetched. With 3 the same happens nearer to the end.
    for (const int movesAtBreak : {6, 3}) {
        SCOPED_TRACE(movesAtBreak);
        start(30, 7);
        playUntil(movesAtBreak);
        stage.clock().advance(std::chrono::minutes(21));
        playUntil(movesAtBreak - 1);
        wait(5);
        playUntil(0);
        waitFor<ReviveOffer>();
    }
}

TEST_F(ReviveWithSampleAdsTest, AVideoThatNoNetworkHasIsAskedForOnceIfAnOfferCanFollow) {
    // A request is expected only if the level is limited by moves and no revive has been used. In
    // the first row seven moves pass, and the request that fails is not repeated.
    const struct {
        const char* flags;
        int revives;
        int requests;
    } cases[] = {{"", 0, 1}, {"flags: time; ", 0, 0}, {"", 1, 0}};
    const auto asksForVideo = [](const RecordingBridge::Call& call) {
        return std::get<std::string>(call.arguments[0]) == "test_video";
    };
    stage.clock().advance(21min);
    network.networks["test_video"].fills = false;
    for (const auto& [flags, revives, requests] : cases) {
        level.open(content::parseLevel(std::string(flags) + "moves: 8; goals: 2 red; r r b b"));
        level.skipIntro();
        game::_loseCountInLevel = revives;
        network.forgetCalls();
        while (CtlMoveLimit::getInstance()->getMoveLimit() > 1) {
            CtlMoveLimit::getInstance()->reduceMoveNum();
            wait(5);
        }
        const std::vector<RecordingBridge::Call> loads = network.callsOf("preload");
        EXPECT_EQ(std::count_if(loads.begin(), loads.end(), asksForVideo), requests) << flags << revives;
    }
}

TEST_F(ReviveWithSampleAdsTest, AVideoThatOpensLateRevivesToo) {
    // The video does not open when asked. The reports of show, reward and close arrive 12 s later
    // and must still count, because the offer is waiting.
    network.networks["test_video"].shows = false;
    click(offer(), "btnRevive");
    wait(12);
    for (const auto report :
         {&ad::AdAdapter::sdkCallbackOnAdShow, &ad::AdAdapter::sdkCallbackOnAdVideoAdRewardGot,
          &ad::AdAdapter::sdkCallbackOnAdClosed})
        FakeAdLayer::report("test_video", report);
    expectRevived();
}

TEST_F(ReviveWithSampleAdsTest, WhoeverDoesNotWaitForALateVideoHasLost) {
    network.networks["test_video"].shows = false;
    click(offer(), "btnRevive");
    wait(12);
    // Close gives up the wait, so the reports that follow must not revive the level.
    click(offer(), "btnClose");
    expectLost();
    FakeAdLayer::report("test_video", &ad::AdAdapter::sdkCallbackOnAdShow);
    FakeAdLayer::report("test_video", &ad::AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
    expectLost();
}

TEST_F(ReviveTest, BringsTheMusicBack) {
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    watch();
    // Sounds are numbered in the order of their start, and only music plays below full volume.
    const int before = engine::AudioEngine::play2d("sound_game_window.mp3");
    ads.rewardVideo();
    wait(3);
    const int after = engine::AudioEngine::play2d("sound_game_window.mp3");
    // The two window sounds mark a range of numbers. Exactly one quiet sound must be playing
    // within it: none would mean silence, and two would mean that the music was started twice.
    int tracks = 0;
    for (int id = before + 1; id < after; id++)
        tracks += engine::AudioEngine::isPlaying(id) && engine::AudioEngine::getVolume(id) < 1;
    EXPECT_EQ(tracks, 1);
}

TEST_F(ReviveTest, ARewardThatComesJustAfterTheCloseStillCounts) {
    watch();
    ads.closeVideo();
    // The reward may follow the close by 0.1 s but not by 0.45 s, as the next test shows.
    wait(0.1f);
    ads.rewardVideo();
    expectRevived();
}

TEST_F(ReviveTest, ARewardThatComesAfterTheLoseDialogIsIgnored) {
    watch();
    ads.closeVideo();
    wait();
    ads.rewardVideo();
    expectLost();
}

TEST_F(ReviveTest, ASkippedVideoCanBeTriedAgainWhileAnotherIsReady) {
    click(offer(), "btnRevive");
    // A close without a reward gives the offer back to the player, and its button works at once.
    ads.closeVideo();
    watch();
    EXPECT_THAT(ads.placements, ElementsAre("LevelFail", "LevelFail"));
}

TEST_F(ReviveTest, AVideoThatHasExpiredIsNotNeeded) {
    // The video is lost while the offer stands, so the revive is given without one.
    ads.videoReady = false;
    click(offer(), "btnRevive");
    expectRevived();
    EXPECT_THAT(ads.placements, IsEmpty());
    click(screen(), "btnSetting");
    EXPECT_NE(find<LySettings>(), nullptr) << "the loss had closed them";
}

TEST_F(ReviveTest, RunsOutWhenLeftAlone) {
    // At least 0.45 s of the countdown have passed in waitFor(), so this stops about half a second
    // before its end.
    wait(offer()->iAnimTime("in") - 1);
    EXPECT_EQ(dialog(), nullptr);
    wait(0.6f);
    expectLost();
}

TEST_F(ReviveTest, OfTwoQuickPressesCloseWinsIfItIsFirst) {
    tap(offer(), "btnClose");
    stage.step();
    click(offer(), "btnRevive");
    expectLost();
    // This one belongs to the lose dialog; no video was asked for.
    EXPECT_THAT(ads.placements, ElementsAre("Before"));
}

TEST_F(ReviveTest, OfTwoQuickPressesTheVideoWinsIfItIsFirst) {
    tap(offer(), "btnRevive");
    stage.step();
    click(offer(), "btnClose");
    wait();
    ads.rewardVideo();
    expectRevived();
}

// ---- Giving up

class QuitTest : public LevelDialogsTest {
protected:
    void pauseAndChoose(const char* button) {
        click(screen(), "btnSetting");
        wait();
        click(find<LySettings>(), button);
        wait();
    }
    LyConfirm* confirmation() const { return find<LyConfirm>(); }

    /// Returns how the statistics tell the last attempt.
    static std::string lastAttempt() {
        const std::vector<LevelAction> attempts =
            LevelActionStatistics::getInstance()->_queryLevelAction(30, 30);
        constexpr const char* states[] = {"", "running", "won", "lost", "given up"};
        // Without an attempt the state is 0 and the text is empty. A running attempt is told
        // without its play time.
        const LevelAction last = attempts.empty() ? LevelAction{.endState = 0} : attempts.back();
        return last.endState <= 1 ? states[last.endState]
                                  : fmt::format("{} after {} s", states[last.endState], last.playTime);
    }

    std::vector<std::string> hearts() const {
        std::vector<std::string> timelines;
        for (const char* name : {"heart1", "heart2", "heart3", "heart4", "heart5"}) {
            timelines.emplace_back(timelineOf(confirmation()->getByName(name)));
        }
        return timelines;
    }
};

TEST_F(QuitTest, ThePauseDialogIsLoadedWithTheLevelAndOpensAgainAndAgain) {
    start();
    const std::string scene = "lySettings.lumora";
    // Damaging the file and later removing it shows that both openings use what was loaded with
    // the level.
    content.write(scene, "damaged");
    engine::FileUtils::getInstance()->purgeCachedEntries();
    click(screen(), "btnSetting");
    ASSERT_NE(find<LySettings>(), nullptr);
    click(find<LySettings>(), "btnClose");
    EXPECT_EQ(find<LySettings>(), nullptr);

    std::filesystem::remove(content.path(scene));
    engine::FileUtils::getInstance()->purgeCachedEntries();
    click(screen(), "btnSetting");
    EXPECT_NE(find<LySettings>(), nullptr);
}

TEST_F(QuitTest, ShowsTheLifeAtStakeAndCanBeCancelled) {
    player()->setLife(4);
    start();
    pauseAndChoose("btnBackToMap");
    EXPECT_EQ(find<LySettings>(), nullptr);
    level.tap(board::cellAt(0, 0));
    wait(1);
    // With four lives of five, three hearts stay whole, the fourth breaks and the fifth is broken
    // already.
    EXPECT_THAT(hearts(), ElementsAre("whole", "whole", "whole", "wholeToBroken", "broken"));
    EXPECT_EQ(CtlMoveLimit::getInstance()->getUseMoveLimit(), 0) << "the board is covered";

    tap(confirmation(), "btnCancel");
    stage.step();
    // Cancel came first, so this press must not start the way to the map.
    click(confirmation(), "btnOk");
    EXPECT_EQ(confirmation(), nullptr);
    EXPECT_EQ(WylLoading::_loadingcount, 0);
    level.tap(board::cellAt(0, 0));
    EXPECT_EQ(CtlMoveLimit::getInstance()->getUseMoveLimit(), 1);
}

TEST_F(QuitTest, AnAttemptThatIsNotGivenUpAfterAllCountsAsWhatItBecomes) {
    for (const char* const button : {"btnBackToMap", "btnRetry"}) {
        start();
        stage.clock().advance(60s);
        pauseAndChoose(button);
        click(confirmation(), "btnCancel");
        // The 60 s before the pause and these 31 s make up the 91 s, so the cancelled exit neither
        // ends the attempt nor begins a new one.
        stage.clock().advance(31s);
        level.tap(board::cellAt(0, 0));
        waitFor<LyGameWin>();
        click(find<LyGameWin>(), "btnClose");
        popupOnMap();
        EXPECT_EQ(lastAttempt(), "won after 91 s") << button;
    }
}

TEST_F(QuitTest, AnAttemptCountsAsGivenUpOnceThePlayerHasLeft) {
    player()->setLife(1);
    start();
    // The attempts get different times, 7, 8 and 9 s, so that the last one cannot be taken for an
    // earlier one.
    stage.clock().advance(7s);
    pauseAndChoose("btnRetry");
    click(confirmation(), "btnOk");
    EXPECT_EQ(lastAttempt(), "running") << "The board runs on under the free life.";
    claimFreeLife();
    popupOnMap();
    EXPECT_EQ(lastAttempt(), "given up after 7 s");

    start();
    stage.clock().advance(8s);
    pauseAndChoose("btnBackToMap");
    click(confirmation(), "btnOk");
    popupOnMap();
    EXPECT_EQ(lastAttempt(), "given up after 8 s");

    start();
    stage.clock().advance(9s);
    level.tap(board::cellAt(2, 0));
    waitFor<LyGameLose>();
    click(find<LyGameLose>(), "btnClose");
    popupOnMap();
    EXPECT_EQ(lastAttempt(), "lost after 9 s");
}

TEST_F(QuitTest, AWonLevelLastsUntilItsDialogOpensOrThePlayerLeaves) {
    for (const bool leaves : {false, true}) {
        start();
        level.tap(board::cellAt(0, 0));
        ASSERT_TRUE(stage.stepUntil(PlayedLevel::hasEnded));
        EXPECT_EQ(lastAttempt(), "running");
        // The attempt is still open after the win, so these 5 s count too.
        stage.clock().advance(5s);
        if (leaves) {
            LyGame::backToMap();
            waitForNextScreen();
        } else {
            waitFor<LyGameWin>();
        }
        EXPECT_EQ(lastAttempt(), "won after 5 s") << leaves;
    }
}

TEST_F(QuitTest, AFingerLeftOnTheSettingsButtonOpensNoSecondDialog) {
    start();
    const engine::Vec2 button = screen()->getWorldPosition("btnSetting");
    // Finger 1 rests on the button while other touches open and use the dialogs. Lifting it later
    // must not count as a press.
    stage.touch(TouchPhase::Began, button, 1);
    pauseAndChoose("btnBackToMap");
    stage.touch(TouchPhase::Ended, button, 1);
    wait();
    EXPECT_NE(confirmation(), nullptr);
    EXPECT_EQ(find<LySettings>(), nullptr);
}

TEST_F(QuitTest, TheEndOfTheLevelClosesTheSettings) {
    start();
    click(screen(), "btnSetting");
    ASSERT_NE(find<LySettings>(), nullptr);
    // The settings cover the board, so the winning pair is merged directly instead of being
    // tapped.
    CtlGridMap::getInstance()->checkMerge(board::cellAt(0, 0));
    waitFor<LyGameWin>();
    EXPECT_EQ(find<LySettings>(), nullptr);
}

TEST_F(QuitTest, TheEndOfTheLevelClosesTheConfirmation) {
    start();
    pauseAndChoose("btnRetry");
    ASSERT_NE(confirmation(), nullptr);
    // Spends the only move behind the dialog, which loses the level.
    CtlMoveLimit::getInstance()->reduceMoveNum();
    waitFor<LyGameLose>();
    EXPECT_EQ(confirmation(), nullptr);
}

TEST_F(QuitTest, TheEndOfTheLevelClosesTheFreeLife) {
    player()->setLife(1);
    start();
    pauseAndChoose("btnRetry");
    click(confirmation(), "btnOk");
    ASSERT_NE(find<LyBoostHeartShow>(), nullptr);
    CtlMoveLimit::getInstance()->reduceMoveNum();
    waitFor<LyGameLose>();
    EXPECT_EQ(find<LyBoostHeartShow>(), nullptr);
}

TEST_F(QuitTest, TheFirstThreeEndsOfARunHaveTheirOwnPlacement) {
    start();
    // An end counts as soon as its dialog opens, so this unanswered confirmation is the first of
    // four.
    pauseAndChoose("btnRetry");
    start();
    screen()->onGameLose(LoseKind::NoMove);
    for (int i = 0; i < 2; i++) {
        start();
        screen()->onGameWin(1);
    }
    EXPECT_THAT(ads.placements, ElementsAre("Before", "Before", "Before", "After"));
}

TEST_F(QuitTest, LeadsToTheMapAndRestartsThereIfALifeIsLeft) {
    const struct {
        const char* button;
        int lives;
        int popup;
    } cases[] = {{"btnBackToMap", 5, 0}, {"btnRetry", 2, 30}, {"btnRetry", 1, 0}};
    // Without a network no free life is offered, so the last row ends on the map with 0 lives and
    // no pop-up.
    java.answer("Java_IsNetwork", false);
    for (const auto& [button, lives, popup] : cases) {
        SCOPED_TRACE(lives);
        player()->setLife(lives);
        start();
        pauseAndChoose(button);
        click(confirmation(), "btnOk");
        EXPECT_EQ(popupOnMap(), popup);
        EXPECT_EQ(confirmation(), nullptr);
        EXPECT_EQ(player()->getLife(), lives - 1);
    }
}

TEST_F(QuitTest, RestartingWithoutLivesGivesOneIfThereIsANetwork) {
    player()->setLife(1);
    start();
    pauseAndChoose("btnRetry");
    click(confirmation(), "btnOk");
    claimFreeLife();
    EXPECT_EQ(popupOnMap(), 30);
    EXPECT_EQ(player()->getLife(), 1);
}

TEST_F(QuitTest, NeedsNoConfirmationWithThePowerSystem) {
    start();
    game::_powerSystemEnable = true;
    // The exit begins at once, so the loading screen is already up when this returns.
    pauseAndChoose("btnBackToMap");
    EXPECT_EQ(confirmation(), nullptr);
    EXPECT_NE(find<WylLoading>(), nullptr);
}

}  // namespace
