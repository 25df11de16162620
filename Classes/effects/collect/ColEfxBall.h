#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of the pearl out of a box, straight to the goal.
class ColEfxBall : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
};
