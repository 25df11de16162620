#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a mushroom: it cheers, hops to the goal, and fades there.
class ColEfxPenguin : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
