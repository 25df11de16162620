#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a windmill: it spins up, and then takes a curve.
class ColEfxWindmill : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
