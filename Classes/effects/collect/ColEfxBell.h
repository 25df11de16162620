#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a bell out of the snow: it tips over, and rings all the way to the goal.
class ColEfxBell : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
