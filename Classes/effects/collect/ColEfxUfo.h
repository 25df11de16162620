#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a lit candle, along a curve.
class ColEfxUfo : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
