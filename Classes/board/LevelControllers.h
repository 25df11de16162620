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

// The first two run for every move, even for one that is followed by the next tap before the board has come
// to rest. The third then waits for the rest.

/// Ends the move for those that count moves, and for the rabbits. No hit of the next move may come before it.
void countMove();
/// Gives the clocks and the eating flowers their turn. It follows countMove().
void countDown();
/// Gives the other pieces that act once per move their turn.
void specialCandyRunForOneTime();
/// Does all three. It runs when the board has come to rest after a move.
void endMove();

}  // namespace controllers
