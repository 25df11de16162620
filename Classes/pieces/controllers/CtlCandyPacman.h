#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyPacman.h"

// TODO: not written yet.
class CtlCandyPacman : public PieceController<CtlCandyPacman, GameCandyPacman> {
public:
};
