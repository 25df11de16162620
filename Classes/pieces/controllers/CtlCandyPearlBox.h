#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyPearlBox.h"

// TODO: not written yet.
class CtlCandyPearlBox : public PieceController<CtlCandyPearlBox, GameCandyPearlBox> {
public:
    void startCandyPearlBox() {}
};
