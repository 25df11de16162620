#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/animals/GameCandyFilbertBig.h"

/// Knows the large animals. They have no turn of their own.
class CtlCandyFilbertBig : public PieceController<CtlCandyFilbertBig, GameCandyFilbertBig> {
public:
    /// Returns whether one of them is about to stomp.
    bool isAnyRearing() const { return any(&GameCandyFilbertBig::isRearing); }
};
