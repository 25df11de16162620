/*
 * Gives the result dialogs their drop rate record, their ad with a delayed hand, and an exit that
 * calls off that hand.
 */
#include "Classes/UI/dialogs/ResultDialog.h"

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"

namespace {

constexpr char handTimer[] = "SCHEDULE_ONCE_SHOUZHI_SETVISIBLE";

}  // namespace

void ResultDialog::balanceDropRate(Outcome outcome, float movesLeftRatio) {
    if (!game::_dropRateBalanceEnable)
        return;
    PlayerData::getInstance()->addOneLeftMoveRate(movesLeftRatio);
    PlayerData::getInstance()->setBalanceLastLv(game::_lvId, static_cast<int>(outcome));
}

void ResultDialog::showAdAndThenHand(float seconds) {
    showEndOfLevelInterstitial([this, alive = engine::WeakPtr(this), seconds] {
        // The ad's callback can come when the dialog is gone or leaving. The weak pointer is
        // tested first, since isLeaving() needs a living object.
        if (!alive || isLeaving())
            return;
        hand_.place(*this, "shouzhi_play");
        scheduleOnce([this](float) { hand_.show(); }, seconds, handTimer);
    });
}

void ResultDialog::leaveLevel(std::function<void()> then, const std::string& timeline) {
    // A timer left running could show the hand again during the exit.
    unschedule(handTimer);
    hand_.hide();
    leave(std::move(then), timeline);
}
