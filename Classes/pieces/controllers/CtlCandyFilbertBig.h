#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/animals/GameCandyFilbertBig.h"

/// Knows the large animals, which have no turn of their own. Not used by the game.
class CtlCandyFilbertBig : public PieceController<CtlCandyFilbertBig, GameCandyFilbertBig> {};
