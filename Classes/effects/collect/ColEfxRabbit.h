#pragma once

#include "Classes/effects/collect/ColEfxSideExit.h"

/// The exit of a rabbit: it hops on the spot, and then leaps off the screen.
class ColEfxRabbit : public ColEfxSideExit {
private:
    void fly(const GameCandy& candy) override;
};
