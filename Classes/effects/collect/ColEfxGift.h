#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of the diamond out of a bag, in one quick hop.
class ColEfxGift : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
