#include "Classes/GameApplication.h"
#include "Classes/UI/WylMainLayer.h"
#include "Classes/UI/dialogs/IG_BoostGiftBox.h"
#include "Classes/UI/dialogs/IG_HeartGiftBox.h"
#include "Classes/UI/dialogs/LyConfirm.h"
#include "Classes/UI/dialogs/LyExitGame.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/UI/dialogs/LySettings.h"
#include "Classes/UI/dialogs/LySettingsOut.h"
#include "Classes/UI/dialogs/ReviveOffer.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/board/CandyGroup.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/Classes/dialogs/DialogTest.h"
#include "tests/tools/PlayedLevel.h"

namespace {

enum class Player { Calm, Impatient };

/// Goes round the whole game by touch. The impatient player taps every button twice, switches to another app
/// in between, and presses the back key at every loading screen.
class WholeRoundTest : public DialogTest, public testing::WithParamInterface<Player> {
protected:
    void launch() {
        GameApplication::setEngineSwitches();
        stage.clear();
        progress.restart();
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_login.plist");
        stage.scene()->addChild(WylMainLayer::Layer());
    }

    /// Waits until there is exactly one screen or dialog of the class, and until it has entered.
    template <typename T>
    T* await() {
        const bool found = stage.stepUntil([this] {
            if (GetParam() == Player::Impatient && WylLoading::_loadingcount > 0)
                pressBack();
            return find<T>() && WylLoading::_loadingcount == 0;
        });
        wait(1);
        if (!found || !find<T>())
            throw std::runtime_error(std::string("The player does not get to ") + typeid(T).name());
        return find<T>();
    }

    void push(const QCoreLayer* layer, const char* button) {
        const Vec2 point = layer->getWorldPosition(button);
        stage.tap(point);
        if (GetParam() == Player::Impatient) {
            stage.step();
            engine::Director::getInstance()->stopAnimation();
            engine::Director::getInstance()->startAnimation();
            stage.tap(point);
        }
        wait();
    }

    void awaitLevel() {
        await<LyGame>();
        level.skipIntro();
    }

    /// Taps the largest group that a goal needs, or else the largest, and waits for the board.
    void makeMove() {
        board::PerCell<bool> taken{};
        std::pair<bool, size_t> best;
        Cell choice;
        for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
            if (taken[board::indexOf(grid.getLogicPos())] || !canJoinGroup(grid))
                continue;
            const size_t size = findGroup(grid, &taken).size();
            const bool needed =
                CtlWinCondition::getInstance()->getRemaining(grid.getCandy()->getGoalKind()) > 0;
            if (const std::pair worth(needed && size > 1, size); worth > best) {
                best = worth;
                choice = grid.getLogicPos();
            }
        }
        level.tap(choice);
        ASSERT_TRUE(level.waitForRest());
    }

    void useUpTheMoves() {
        while (CtlMoveLimit::getInstance()->getMoveLimit() > 1)
            CtlMoveLimit::getInstance()->reduceMoveNum();
        // A reshuffle may swallow some taps.
        for (int tap = 0; tap < 100 && CtlMoveLimit::getInstance()->getMoveLimit() > 0; tap++)
            makeMove();
    }

    PlayedLevel level{stage};
};

TEST_P(WholeRoundTest, FromTheFirstLaunchToTheExit) {
    // A new player is sent to level 1 and its tutorial.
    launch();
    awaitLevel();
    ASSERT_NE(game::_tutorial, nullptr);
    level.tap(board::cellAt(1, 1));
    wait(3);
    stage.tap({320, 400});
    wait(1);
    ASSERT_EQ(game::_tutorial, nullptr);
    for (int move = 0; move < 20 && !CtlWinCondition::getInstance()->isGameWin(); move++)
        makeMove();
    push(await<LyGameWin>(), "btnContinue");
    await<LyPopupLevel>();
    EXPECT_EQ(game::_lvId, 2);
    const int score = player()->getLevelMes(1)->score;

    // Some days later, a few levels further on and with two lives left.
    reach(15);
    player()->setLife(2);
    launch();
    EXPECT_EQ(player()->getMaxLevel(), 15);
    EXPECT_EQ(player()->getLevelMes(1)->score, score);
    ASSERT_TRUE(stage.stepUntil([&] { return shows(find<WylMainLayer>(), "btnNd"); }));
    push(await<WylMainLayer>(), "btnPlayGuest");
    await<WylMapLayer>();
    wait(3);
    pressBack();
    wait();
    stage.tap(numberOf(14));

    // The pop-up's gift, and then giving up.
    await<LyPopupLevel>();
    push(find<IG_BoostGiftBox>(), "btnOpenGift");
    wait(1);
    push(find<LyPopupLevel>(), "btnPlay");
    awaitLevel();
    EXPECT_EQ(player()->getLife(), 1);
    push(find<LyGame>(), "btnSetting");
    push(await<LySettings>(), "btnRetry");
    push(await<LyConfirm>(), "btnOk");

    // Losing, in spite of a revive.
    push(await<LyPopupLevel>(), "btnPlay");
    awaitLevel();
    ads.videoReady = true;
    useUpTheMoves();
    push(findNodes<QCoreLayer>(await<ReviveOffer>()).front(), "btnRevive");
    ads.rewardVideo();
    ads.closeVideo();
    wait(3);
    EXPECT_EQ(CtlMoveLimit::getInstance()->getMoveLimit(), 8);
    useUpTheMoves();
    push(await<LyGameLose>(), "btnRetry");

    // No life is left, so the player is given one.
    EXPECT_EQ(player()->getLife(), 0);
    push(await<IG_HeartGiftBox>(), "btnOpenGift");
    await<LyPopupLevel>();
    EXPECT_EQ(player()->getLife(), 1);
    pressBack();
    wait();

    // Settings, rating and exit.
    push(find<WylMapLayer>(), "btnSetting");
    push(await<LySettingsOut>(), "btnMark");
    push(await<LyMark>(), "btnUp");
    EXPECT_TRUE(player()->isPlayerMarked());
    pressBack();
    wait();
    push(await<LySettingsOut>(), "btnExit");
    click(await<LyExitGame>(), "btnConfirm");
    EXPECT_TRUE(engine::Director::getInstance()->hasEnded());

    EXPECT_THAT(SampleContent::findMissing(log), testing::IsEmpty());
}

// Some sheets are loaded only for players who have won a level.
TEST_P(WholeRoundTest, ANewPlayerWhoGivesUpSeesTheWholeMap) {
    launch();
    awaitLevel();
    push(find<LyGame>(), "btnSetting");
    push(await<LySettings>(), "btnBackToMap");
    push(await<LyConfirm>(), "btnOk");
    await<WylMapLayer>();
    EXPECT_EQ(game::_tutorial, nullptr);
    EXPECT_THAT(SampleContent::findMissing(log), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Players, WholeRoundTest, testing::Values(Player::Calm, Player::Impatient),
                         [](const auto& info) { return info.param == Player::Calm ? "Calm" : "Impatient"; });

}  // namespace
