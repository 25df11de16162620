#pragma once

#include "Classes/game/Singleton.h"

/// Why a level is lost.
enum class LoseKind {
    /// No reshuffle gives the board a move, however many are left.
    NoMove = 1,
    OutOfMoves = 2,
    /// A clock has run out. The game loses no level for that.
    Clocks = 3,
};

/// Ends a level that cannot be won any more: it blocks input, stops the board and the music, and hands over
/// to LevelScreen::onGameLose() half a second later.
class CtlGameLose : public Singleton<CtlGameLose> {
public:
    void init() { loseStarted_ = false; }
    void exit() { loseStarted_ = false; }

    /// Starts the loss if no move is left and no LossHold exists. Returns whether a loss has started.
    bool checkPopGameLoseLy();
    /// Starts the loss, unless a loss has started already. If all goals were met and only soap has held up
    /// the win, the level is won instead.
    void setGameLose(LoseKind kind);
    bool isPopGameLose() const { return loseStarted_; }
    /// Lets the board run again after a revive. The caller adds moves and unblocks the input.
    void resetLost();

    /// Loses the level like a player who is out of moves, because of a reshuffle.
    void gameLoseByReroll();
    /// Plays the end of a loss that may have started in another way, and hands over to
    /// LevelScreen::onGameLose(). For LoseKind::Clocks, the clocks that have run out ring first.
    void showGameLose(LoseKind kind);

private:
    void start(LoseKind kind, const char* inputControl);

    bool loseStarted_ = false;
};
