#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/animals/GameCandyFilbertBig.h"

/// Knows the large animals, which have no turn of their own.
class CtlCandyFilbertBig : public PieceController<CtlCandyFilbertBig, GameCandyFilbertBig> {};
