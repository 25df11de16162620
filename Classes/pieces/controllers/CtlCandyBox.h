#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyBox.h"

// TODO: not written yet.
class CtlCandyBox : public PieceController<CtlCandyBox, GameCandyBox> {
public:
};
