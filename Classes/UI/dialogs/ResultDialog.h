#pragma once

#include <functional>
#include <string>

#include "Classes/UI/HandHint.h"
#include "Classes/UI/dialogs/Dialog.h"

/// What the win and lose dialogs share. They stay until the level screen is replaced.
class ResultDialog : public Dialog {
protected:
    /// The result of a level, as drop rate balancing stores it.
    enum class Outcome { Lost = 1, Won = 2 };

    /// Tells drop rate balancing about the level, if it is switched on.
    static void balanceDropRate(Outcome outcome, float movesLeftRatio);

    /// Asks for the interstitial, and shows the hand at the main button `seconds` after it.
    void showAdAndThenHand(float seconds);
    /// Hides the hand, and leaves as leave() does.
    void leaveLevel(std::function<void()> then, const std::string& timeline = "out");

private:
    HandHint hand_;
};
