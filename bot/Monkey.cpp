/*
 * Plays the game with random input until the player has been in a level and out of it again, and
 * throws a Fault as soon as a check fails. Each step may close an open ad, does one habit drawn by
 * weight, lets some frames pass, and then checks the scene and follows the level. The habits are
 * picked anew each time according to whether a board is being played, so they test the state of
 * the game themselves instead of relying on the step before. The choices are drawn from the
 * session, which is begun with the task's seed, so an added or reordered roll changes the rest of
 * a run.
 */
#include "bot/Monkey.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/GameTools/LyBoostColorShow.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/WylMainLayer.h"
#include "Classes/UI/dialogs/Dialog.h"
#include "Classes/UI/dialogs/IG_BoostGiftBox.h"
#include "Classes/UI/dialogs/LyConfirm.h"
#include "Classes/UI/dialogs/LyExitGame.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/UI/dialogs/LySettings.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "bot/Player.h"
#include "engine/app/Application.h"
#include "engine/app/Director.h"
#include "engine/base/Strings.h"
#include "engine/events/Event.h"
#include "engine/label/Label.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/Control.h"
#include "services/HouseAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvInterstitialAdLayer.h"

using engine::Node;
using engine::Vec2;

namespace bot {

namespace {

using TouchPhase = SteppedEngine::TouchPhase;

/// A monkey that has not been through a level after so many steps is stuck.
constexpr int mostSteps = 20000;
// Input and frames go on for a while after the level has been left, for the sake of whatever
// outlives it.
constexpr int stepsAfterLevel = 10;
// The id of a finger that stays down while other touches come and go.
constexpr int restingFinger = 1;
/// The time in which a dialog enters, or answers a tap and leaves.
constexpr float dialogSeconds = 0.45f;
/// The time in which every notice has gone.
constexpr float settleSeconds = 8;

// A node can be visible itself and yet lie below a hidden parent, so the whole chain up to the
// root must be visible. The null above the root counts as shown and ends the recursion.
bool isShown(const Node* node) {
    return !node || (node->isVisible() && isShown(node->getParent()));
}

// A node of 100 by 40 gives its local point (50, 20), which is then turned into the world
// coordinates that a tap takes.
Vec2 centerOf(const Node* node) {
    const engine::Size size = node->getContentSize();
    return node->convertToWorldSpace({size.width / 2, size.height / 2});
}

// Good for one run: hasLeftLevel_ is never set back, so a second run() would skip the main loop.
class Monkey : private engine::Trackable {
public:
    Monkey(Session& session, Task& task) : session_(session), stage_(session.stage()), task_(task) {
        // The board is asked after each frame because it cannot be asked any more once the level
        // is gone. The last answer stays in wasBusy_ until followLevel() notices the leaving.
        engine::Director::getInstance()->getEventDispatcher()->addCustomEventListener(
            "director_after_draw", this, [this](engine::EventCustom*) {
                // followLevel() sets level_ at the end of a step, so the frames before that leave
                // wasBusy_ as it is.
                if (level_ && level_->isRunning())
                    wasBusy_ = !CtlGridMap::getInstance()->isGridMapStable();
            });
    }

    void run() {
        launch();
        for (int step = 0; !hasLeftLevel_; step++) {
            // The limit is tested before the step, so 20000 steps are made at most. The message
            // depends on whether a level is open at that moment.
            if (step == mostSteps)
                throw Fault(game::_lyGame ? "the monkey cannot leave the level"
                                          : "the monkey gets to no level");
            act();
        }
        // These steps may lead into another level, which followLevel() counts in the task as well.
        for (int step = 0; step < stepsAfterLevel; step++)
            act();
        // This must come before the stage is cleared, since it looks at what has stayed in the
        // scene.
        checkScene();
        // The callbacks of ads that are still open must find their screens gone.
        stage_.clear();
        closeAds();
        session_.end();
    }

private:
    // The weights are relative: the chance of a habit is its weight divided by the sum of the
    // column in use, and 0 rules it out.
    struct Habit {
        void (Monkey::*act)();
        /// How often it comes up on a board that is being played, and anywhere else.
        int onBoard;
        int elsewhere;
    };

    // The player, the network and the preloading flag are set before the main layer is created, so
    // that it starts out with them.
    void launch() {
        session_.begin(task_, task_.seed);
        // A roll lies below its argument, so the + 1 lets the player start with anything from no
        // life to the full number.
        PlayerData::getInstance()->setLife(session_.roll(PlayerData::maxLife + 1));
        game::_isFinishPreLoad = false;
        // One start in eight has no network.
        session_.java().answer("Java_IsNetwork", session_.roll(8) > 0);
        restless_ = session_.roll(3) == 0;
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_login.plist");
        stage_.scene()->addChild(WylMainLayer::Layer());
    }

    void act() {
        session_.beginStep();
        // An open ad is closed in three steps out of four. In the others the monkey goes on while
        // the ad is still open.
        if (Phone* const phone = session_.phone(); phone && phone->hasOpenAd() && session_.roll(4) > 0)
            phone->closeAd(session_.random());
        // This question takes precedence over the habits, since a random tap could answer it with
        // yes and end the game.
        if (find<LyExitGame>())
            stayInGame();
        else
            (this->*chooseHabit().act)();
        // Half of the steps let 0 to 2 frames pass and the others 0 to 29, so that input comes in
        // the middle of animations as well as after them.
        stage_.step(session_.roll(2) == 0 ? session_.roll(3) : session_.roll(30));
        checkScreens();
        followLevel();
    }

    // Draws one habit with a chance in proportion to its weight in the present situation.
    Habit chooseHabit() {
        const int away = restless_ ? 6 : 1;
        // On the board the weights add up to 153 for a calm monkey and to 175 for a restless one.
        // The three ways out, which are buttons, the back key and leaving in mid-move, have 2 of
        // the 153 but 24 of the 175.
        const Habit habits[] = {
            {&Monkey::playWell, 60, 0},     {&Monkey::tapCell, 40, 0},
            {&Monkey::waitForTurn, 20, 0},  {&Monkey::pressBoosterBar, 4, 0},
            {&Monkey::fireBooster, 8, 0},   {&Monkey::leaveInMidMove, restless_ ? 12 : 0, 0},
            {&Monkey::tapAnywhere, 6, 20},  {&Monkey::drag, 6, 8},
            {&Monkey::tapTwoFingers, 3, 3}, {&Monkey::pressButton, away, 40},
            {&Monkey::pressBack, away, 6},  {&Monkey::switchApps, 2, 3},
            {&Monkey::changeAds, 2, 8},     {&Monkey::headForLevel, 0, 20},
        };
        // The situation is captured once, so that the total and the draw use the same column.
        const auto weightOf = [onBoard = isOnBoard()](const Habit& habit) {
            return onBoard ? habit.onBoard : habit.elsewhere;
        };
        int total = 0;
        for (const Habit& habit : habits)
            total += weightOf(habit);
        // Each habit takes its weight off the drawn number, and the one that brings it below zero
        // is chosen. Away from the board, a draw of 23 becomes 3 after tapAnywhere with its 20,
        // and -5 after drag with its 8, so the monkey drags. A weight of 0 can never bring it
        // below zero.
        int drawn = session_.roll(total);
        return *std::find_if(std::begin(habits), std::end(habits),
                             [&](const Habit& habit) { return (drawn -= weightOf(habit)) < 0; });
    }

    // ---- Looking

    template <typename T>
    T* find() const {
        return findNode<T>(stage_.scene().get());
    }

    // The running level is asked for its dialogs only after game::_lyGame is known to be set. Any
    // input can open a dialog or end the level, so callers ask again after each one instead of
    // keeping the answer.
    bool isOnBoard() const {
        return game::_lyGame && WylLoading::_loadingcount == 0 && !LyGame::getRunning()->hasDialog() &&
               !stage_.scene()->getChildByTag(dialogTag) && !PlayedLevel::hasEnded();
    }

    void checkScreens() const {
        const auto& children = stage_.scene()->getChildren();
        const auto screens = std::count_if(children.begin(), children.end(), [](const Node* child) {
            return child->getTag() == WylLoading::screenTag;
        });
        // No screen at all is accepted while something is loading, but two at once never are.
        if (screens > 1 || (screens == 0 && WylLoading::_loadingcount == 0))
            throw Fault(engine::format("there are %td screens", screens));
        // Both ends are allowed: no life, and the full number.
        if (const int lives = PlayerData::getInstance()->getLife(); lives < 0 || lives > PlayerData::maxLife)
            throw Fault(engine::format("the player has %d lives", lives));
    }

    /// The game keeps one scene for good, so whatever stays in it would pile up.
    void checkScene() {
        closeAds();
        // Notices get the time to go by themselves, so what is still there afterwards has been
        // left behind.
        session_.level().wait(settleSeconds);
        for (Node* const child : stage_.scene()->getChildren()) {
            if (child->getTag() != WylLoading::screenTag && child->getTag() != dialogTag &&
                !dynamic_cast<Dialog*>(child))
                throw Fault(std::string("a node stays in the scene: ") + typeid(*child).name());
        }
    }

    /// Counts the levels, and how they end.
    void followLevel() {
        // level_ is weak and becomes null with the end of the level, which is how the leaving is
        // noticed. This comes before the entry below, so that a level which follows within the
        // same step is still counted as a new one.
        if (inLevel_ && !level_) {
            hasLeftLevel_ = true;
            task_.leftBusy += wasBusy_ ? 1 : 0;
            inLevel_ = false;
        }
        if (!game::_lyGame)
            return;
        // The exchange lets this part run once per level, although the method is called after
        // every step.
        if (!std::exchange(inLevel_, true)) {
            level_ = LyGame::getRunning();
            task_.played++;
            decided_ = false;
        }
        const bool won = CtlWinCondition::getInstance()->isPopGameWinLy();
        // The flag alone does not count as a loss; the dialog must have appeared in the scene,
        // too.
        const bool lost = CtlGameLose::getInstance()->isPopGameLose() && find<LyGameLose>();
        // Each level is counted once, and as won if both should hold. decided_ is touched only
        // when there is a result, so the steps before it do not use up the count.
        if ((won || lost) && !std::exchange(decided_, true))
            (won ? task_.won : task_.lost)++;
    }

    // ---- On the board

    void playWell() {
        // Without a cell to tap, the step passes without a touch.
        if (const Cell cell = chooseTap(session_); cell != board::noCell)
            stage_.tap(session_.level().getWorldPoint(cell));
    }

    // Every grid has the same chance, whatever lies on it, so many of these taps are no sensible
    // moves. It needs a board.
    Vec2 chooseCell() {
        const std::span<CtlGrid> grids = CtlGridMap::getInstance()->getGrids();
        return session_.level().getWorldPoint(grids[session_.roll(grids.size())].getLogicPos());
    }

    void tapCell() { stage_.tap(chooseCell()); }

    void waitForTurn() {
        // A button that has just been pressed may yet open a dialog.
        session_.level().wait(0.2f);
        // This is asked after the wait, because a dialog may have opened by then. With a booster
        // selected no turn is awaited, and the caller goes on with that booster.
        if (isOnBoard() && CtlToolsEfx::getInstance()->getToolState() == ToolState::Idle)
            session_.awaitTurn();
    }

    void pressBoosterBar() { pressButtonIn(game::ig_GameTools.get()); }

    /// Selects a booster, which may first have to come out of its gift, and aims it a few times.
    void fireBooster() {
        constexpr int aims = 6;
        const CtlToolsEfx& tools = *CtlToolsEfx::getInstance();
        waitForTurn();
        if (!isOnBoard())
            return;
        // A booster may still be selected from an earlier step, and then it is aimed without
        // touching the bar.
        if (tools.getToolState() == ToolState::Idle)
            pressBoosterBar();
        // If the first press has opened the gift, the bar is pressed again after its dialog. The
        // button is drawn anew, so it may be that of another booster.
        if (press<LyBoostColorShow>("btnOk") && isOnBoard())
            pressBoosterBar();
        // An aim that does not use the booster is followed by one at another cell, until the tool
        // is idle, something covers the board, or six aims are made.
        for (int aim = 0; aim < aims && isOnBoard() && tools.getToolState() != ToolState::Idle; aim++) {
            const Vec2 point = chooseCell();
            stage_.touch(TouchPhase::Began, point);
            // The state is read after the finger has come down. If the tool is then being held,
            // the finger lets go over another random cell, and otherwise where it touched.
            stage_.touch(TouchPhase::Ended,
                         tools.getToolState() == ToolState::Holding ? chooseCell() : point);
            // The loop gets here only with a tool that was not idle, so an idle one now means that
            // this aim has finished it.
            task_.boosters += tools.getToolState() == ToolState::Idle ? 1 : 0;
        }
    }

    /// One finger rests on a good move while another one gives the level up, and lets go at the last moment.
    void leaveInMidMove() {
        waitForTurn();
        // The board was tested in waitForTurn(), but the turn may have brought a dialog or the end
        // of the level.
        const Cell cell = isOnBoard() ? chooseTap(session_) : board::noCell;
        if (cell == board::noCell)
            return;
        const Vec2 point = session_.level().getWorldPoint(cell);
        // This finger stays down through all the taps and waits below, so its release reaches a
        // level that is being left or is already gone.
        stage_.touch(TouchPhase::Began, point, restingFinger);
        stage_.tap(game::_lyGame->getWorldPosition("btnSetting"));
        session_.level().wait(dialogSeconds);
        press<LySettings>(session_.roll(2) == 0 ? "btnRetry" : "btnBackToMap");
        if (const LyConfirm* const confirmation = find<LyConfirm>())
            stage_.tap(confirmation->getWorldPosition("btnOk"));
        // With 0 to 39 frames before the release, it falls at different moments of the leaving.
        stage_.step(session_.roll(40));
        stage_.touch(TouchPhase::Ended, point, restingFinger);
    }

    /// Presses a button of the dialog after its entrance, and waits for what follows. Returns false if no
    /// such dialog is open.
    template <typename T>
    bool press(const char* button) {
        // The pointer is weak because the dialog may close during the wait, which is why it is
        // tested a second time before its button is looked up.
        const engine::WeakPtr<T> dialog = find<T>();
        if (dialog)
            session_.level().wait(dialogSeconds);
        if (!dialog)
            return false;
        stage_.tap(dialog->getWorldPosition(button));
        session_.level().wait(dialogSeconds);
        return true;
    }

    // ---- Anywhere

    Vec2 choosePoint() {
        if (isOnBoard() && session_.roll(2) == 0)
            return chooseCell();
        // Both coordinates are whole numbers from 0 to one less than the size, so the point lies
        // in the view.
        const auto x = static_cast<float>(session_.roll(size_t(SteppedEngine::viewSize.width)));
        return {x, static_cast<float>(session_.roll(size_t(SteppedEngine::viewSize.height)))};
    }

    void tapAnywhere() { stage_.tap(choosePoint()); }

    void drag() {
        const Vec2 from = choosePoint();
        const Vec2 to = choosePoint();
        stage_.touch(TouchPhase::Began, from);
        const int frames = 1 + session_.roll(8);
        for (int frame = 1; frame <= frames; frame++) {
            stage_.step();
            // With four frames the finger is at 1/4, 1/2, 3/4 and the end of the way, so the last
            // move already reaches the point where the touch ends.
            stage_.touch(TouchPhase::Moved, from + (to - from) * (float(frame) / float(frames)));
        }
        stage_.touch(session_.roll(8) == 0 ? TouchPhase::Cancelled : TouchPhase::Ended, to);
    }

    /// One finger rests while another one taps.
    void tapTwoFingers() {
        const Vec2 point = choosePoint();
        stage_.touch(TouchPhase::Began, point, restingFinger);
        tapAnywhere();
        stage_.step(session_.roll(10));
        // The release names the same finger as the touch above, so that none stays down after the
        // habit.
        stage_.touch(TouchPhase::Ended, point, restingFinger);
    }

    void pressButtonIn(Node* root) {
        std::vector<engine::Control*> buttons = findNodes<engine::Control>(root);
        // Buttons that are hidden or have their centre outside the view are dropped. One that lies
        // behind something else stays in the list, and the tap then goes to whatever is in front.
        std::erase_if(buttons, [](const Node* button) {
            return !isShown(button) ||
                   !engine::Rect({}, SteppedEngine::viewSize).containsPoint(centerOf(button));
        });
        if (!buttons.empty())
            stage_.tap(centerOf(buttons[session_.roll(buttons.size())]));
    }

    void pressButton() {
        // A dialog's own buttons would get lost among those of the map.
        const std::vector<Dialog*> dialogs = findNodes<Dialog>(stage_.scene().get());
        // With dialogs open, three presses out of four go to the last one found, and the others to
        // any button in the scene.
        pressButtonIn(dialogs.empty() || session_.roll(4) == 0 ? static_cast<Node*>(stage_.scene().get())
                                                               : dialogs.back());
        // The buttons are searched again, since the first press may have changed them.
        if (session_.roll(4) == 0)
            pressButtonIn(stage_.scene().get());
    }

    void pressBack() {
        engine::Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(engine::KeyCode::back);
    }

    /// Closes the question whether to leave, because the game cannot start again in a process in which it has
    /// ended.
    void stayInGame() {
        // A house ad above the question takes the back key.
        closeHouseAd();
        pressBack();
    }

    void headForLevel() {
        // A gift box is opened half of the time. Otherwise the level's popup comes next, and the
        // label on the map last, which must be running to be tapped.
        if (const auto* const gift = find<IG_BoostGiftBox>(); gift && session_.roll(2) == 0)
            stage_.tap(gift->getWorldPosition("btnOpenGift"));
        else if (game::_lyPopupLevel)
            stage_.tap(game::_lyPopupLevel->getWorldPosition("btnPlay"));
        else if (const Node* const label = game::_lyMap ? game::_lyMap->getLevelLabel(task_.level) : nullptr;
                 label && label->isRunning())
            stage_.tap(centerOf(label));
    }

    void switchApps() {
        constexpr int mostMinutesAway = 90;
        engine::Application* const application = engine::Application::getInstance();
        application->enterBackground();
        // The clock moves between the two calls, so the game comes back to find 0 to 89 minutes
        // gone.
        stage_.clock().advance(std::chrono::minutes(session_.roll(mostMinutesAway)));
        application->enterForeground();
    }

    void changeAds() {
        // Open ads are closed before the networks or the fake's settings change under them.
        closeAds();
        if (Phone* const phone = session_.phone()) {
            phone->changeNetworks(session_.random());
            phone->offerPatch(session_.random());
            return;
        }
        session_.ads().videoReady = session_.roll(2) == 0;
        session_.ads().holdsInterstitials = session_.roll(4) == 0;
    }

    void closeAds() {
        if (Phone* const phone = session_.phone()) {
            phone->closeAd(session_.random());
            closeHouseAd();
            return;
        }
        FakeAds& ads = session_.ads();
        ads.closeInterstitials();
        // Each callback is taken out before it is called, so it cannot run twice, even if it leads
        // back here. The reward comes before the closing, and one video in four is closed without
        // it.
        if (const auto reward = std::exchange(ads.rewardVideo, nullptr); reward && session_.roll(4) > 0)
            reward();
        if (const auto close = std::exchange(ads.closeVideo, nullptr))
            close();
    }

    void closeHouseAd() {
        if (!session_.phone())
            return;
        // It opens a moment after its icon has been touched.
        session_.level().wait(dialogSeconds);
        if (!find<OrvInterstitialAdLayer>())
            return;
        stage_.tap(HouseAd::closeButton);
        // The ad has to be gone before the caller goes on; otherwise the back key of stayInGame()
        // would still go to it.
        session_.level().wait(dialogSeconds);
    }

    Session& session_;
    SteppedEngine& stage_;
    Task& task_;
    /// A restless monkey often leaves the board for the settings, and so leaves levels early.
    bool restless_ = false;
    // Weak, so that it does not keep the level alive and becomes null when the level is gone.
    engine::WeakPtr<LyGame> level_;
    // Stays true until followLevel() notices that level_ has become null.
    bool inLevel_ = false;
    /// Whether its board was busy in its last frame so far.
    bool wasBusy_ = false;
    /// Whether that level has been counted as won or lost.
    bool decided_ = false;
    bool hasLeftLevel_ = false;
};

}  // namespace

void playAsMonkey(Session& session, Task& task) {
    Monkey(session, task).run();
}

}  // namespace bot
