#pragma once

#include <random>

#include "Classes/board/BoardGeometry.h"

namespace bot {

/// Returns the cell that a sensible player would tap on the board in play, or noCell if no tap makes a move.
/// Such a player sees what a move hits and leaves, but does not work out how the pieces fall after it, and
/// wavers between moves that are about equally good.
Cell chooseMove(std::mt19937& random);

}  // namespace bot
