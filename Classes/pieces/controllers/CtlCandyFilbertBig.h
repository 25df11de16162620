#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyFilbertBig.h"

/// Knows the large animals. They have no turn of their own.
class CtlCandyFilbertBig : public PieceController<CtlCandyFilbertBig, GameCandyFilbertBig> {
public:
    using PieceController::getCount;
};
