#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyEgg.h"

// TODO: not written yet.
class CtlCandyEgg : public PieceController<CtlCandyEgg, GameCandyEgg> {
public:
};
