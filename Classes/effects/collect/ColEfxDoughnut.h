#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a doughnut, a bird or a pearl box: its picture swells as it swoops to the goal.
class ColEfxDoughnut : public ColEfx {
public:
    /// Returns another way for the piece's picture, along a curve, owned by the release pool. It runs
    /// nothing.
    engine::FiniteTimeAction* createFlyAnim(GameCandy* candy);

private:
    void fly(const GameCandy& candy) override;
};
