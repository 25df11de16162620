#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyFilbertBig.h"

// TODO: not written yet.
class CtlCandyFilbertBig : public PieceController<CtlCandyFilbertBig, GameCandyFilbertBig> {
public:
};
