#pragma once

/// The order in which the controllers of a level start, stop and take their turns. A new controller is
/// entered here.
namespace controllers {

/// Starts those that must be ready before the first tile or piece is created.
void initBeforeBoard();
/// Starts those that look at the finished board.
void initAfterBoard();
/// Stops them all.
void exit();

/// Gives the pieces that count moves their turn. It runs for every move, even for one that is followed by
/// the next tap before the board has come to rest.
void countDown();
/// Gives the other pieces that act once per move their turn.
void specialCandyRunForOneTime();
/// Does both, and tells the counters of goal items. It runs when the board has come to rest after a move.
void endMove();

}  // namespace controllers
