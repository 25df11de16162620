#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a bag of diamonds, in one quick hop.
class ColEfxGift : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
