// The level screen's part in the end of a level: the win dialog, the revive and the lose dialog.

#include <algorithm>
#include <utility>

#include "Classes/UI/GameTools/IG_BoostCandyEfx.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/dialogs/ReviveOffer.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr int dialogZOrder = 100;
constexpr int reviveMoves = 8;

// The flight of the extra moves to their label.
constexpr float flightSeconds = 1.5f;
constexpr float flightEaseRate = 3;
constexpr float arrivalScale = 0.5f;

}  // namespace

// Saves the result through LyGameWin at once, but keeps it in unreportedWin_ too, so that
// reportWin() can report it later.
void LyGame::recordWin(int score, int stars) {
    LyGameWin::recordWin(score, stars);
    unreportedWin_ = {score, stars};
}

// Empties unreportedWin_ as it reads it, so one recorded win is reported at most once however
// often this is called. Without a recorded win it does nothing.
void LyGame::reportWin() {
    if (const auto win = std::exchange(unreportedWin_, std::nullopt))
        LyGameWin::reportWin(win->score, win->stars);
}

// Reports a win that is still waiting, then shows the dialog. A star count of 0 is replaced by a
// random one from 1 to 3.
void LyGame::onGameWin(int stars) {
    reportWin();
    LyGameWin* const dialog = LyGameWin::Layer(winDialog_.get());
    dialog->initGameWin(stars == 0 ? OrvUtil::randomInt(1, 3) : stars);
    addChild(dialog, dialogZOrder);
    // Cleared only after Layer() has used it. From here the dialog lives as a child of this
    // screen.
    winDialog_ = nullptr;
    dialog->playAnimIn();
}

bool LyGame::allowsRevive() {
    // A time level takes no more moves.
    return game::_loseCountInLevel < 1 && !CtlLevelData::getInstance()->isTimeLevel();
}

void LyGame::onGameLose(LoseKind kind) {
    // A board that allows no move would be lost again at once.
    const bool revivable = ReviveOffer::isAvailable() && kind == LoseKind::OutOfMoves && allowsRevive();
    // The order matters: showRevive() puts the offer on the screen, so it runs only for a loss
    // that can be revived. If it cannot create the offer, the lose dialog comes at once.
    if (!revivable || !showRevive())
        showGameLose();
}

// Returns whether the offer is up. The player's answer comes later through the callback, which
// leads either to more moves or to the lose dialog.
bool LyGame::showRevive() {
    ReviveOffer* const offer = ReviveOffer::create([this](bool granted) {
        if (granted)
            addStepCallback();
        else
            showGameLose();
    });
    if (offer)
        addChild(offer, dialogZOrder);
    return offer != nullptr;
}

void LyGame::showGameLose() {
    addChild(LyGameLose::Layer(loseDialog_.get()), dialogZOrder);
    loseDialog_ = nullptr;
}

void LyGame::addStepCallback() {
    if (game::_loseCountInLevel > 0)
        return;
    // Counted before the flight starts, so a second call during the flight returns above, and
    // allowsRevive() turns down the next loss.
    game::_loseCountInLevel++;
    Node* const parent = getMember<Node>("boostoutAnimNd");
    IG_BoostCandyEfx* const moves = parent ? IG_BoostCandyEfx::Layer() : nullptr;
    // Without the node or the effect there is nothing to fly, so the moves are added at once.
    if (!moves) {
        resumeWithMoreMoves();
        return;
    }
    // Hidden while the moves are in flight; resumeWithMoreMoves() shows it again.
    setMemberVisible("lbMoveLimit", false);
    moves->setIsStepBoost(true);
    parent->addChild(moves);
    const Vec2 target = parent->convertToNodeSpace(getMoveLimitPosition());
    // Moving and shrinking run together for 1.5 s, then the rest of the effect's own animation
    // plays out. An animation of 2 s leaves a wait of 0.5 s, and one of 1 s leaves none, as the
    // wait is kept from going negative.
    moves->runAction(Sequence::create(
        {Spawn::create({EaseIn::create(MoveTo::create(flightSeconds, target), flightEaseRate),
                        ScaleTo::create(flightSeconds, arrivalScale)}),
         DelayTime::create(std::max(moves->getAnimTime() - flightSeconds, 0.0f)),
         CallFunc::create([this] { resumeWithMoreMoves(); }), RemoveSelf::create()}));
}

void LyGame::resumeWithMoreMoves() {
    CtlGameLose::getInstance()->resetLost();
    CtlCandyClock::getInstance()->resetClockWinNum();
    iPlayAnim("init");
    CtlMoveLimit::getInstance()->addMoveLimit(reviveMoves);
    // Input is blocked by reason, so each reason of a loss has to be lifted by itself.
    for (const char* const reason : {INPUT_CONTROL_GAME_LOSE_MOVELIMIT, INPUT_CONTROL_GAME_LOSE_REROLL})
        CtlGameInput::getInstance()->enableInput(true, reason);
    enableSetting(true);
    setMemberVisible("lbMoveLimit", true);
    // The loss has stopped the music.
    playLevelMusic();
}
