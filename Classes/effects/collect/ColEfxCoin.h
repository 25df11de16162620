#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of the three coins that leave a gold box one after another.
class ColEfxCoin : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
    /// Starts coin 1, 2 or 3. The last one ends the flight.
    void startFlyAnimWithIndex(int coin, const engine::Vec2& target);
};
