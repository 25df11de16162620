#pragma once

#include "Classes/effects/collect/ColEfxSideExit.h"

/// The exit of an animal: it slides down onto the springs below the board, which throw it off the screen.
class ColEfxCandyFilbert : public ColEfxSideExit {
private:
    void fly(const GameCandy& candy) override;
};

/// The same for the animals of 2 x 2 and 3 x 3 cells.
class ColEfxCandyFilbertBig : public ColEfxCandyFilbert {};
