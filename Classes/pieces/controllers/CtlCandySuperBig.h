#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandySuperBig.h"

// TODO: not written yet.
class CtlCandySuperBig : public PieceController<CtlCandySuperBig, GameCandySuperBig> {
public:
    void overwhelmBelowCandy() {}
};
