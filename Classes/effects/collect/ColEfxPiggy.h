#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a ghost, alone or from a stage: it celebrates on the spot, and then flies off head first.
class ColEfxPiggy : public ColEfx {
public:
    /// Returns a slower path for the piece's ghost, owned by the release pool. It runs nothing.
    engine::FiniteTimeAction* createFlyAnim(GameCandy* candy);

private:
    void fly(const GameCandy& candy) override;
    engine::FiniteTimeAction* createPath(const engine::Vec2& target, const Pace& pace) const;
};
