#pragma once

#include "Classes/effects/collect/ColEfx.h"
#include "Classes/pieces/CandyType.h"

/// The flight of a bird out of a nest: it tries its wings, and then flies straight to the goal.
class ColEfxCandyjar : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
    void showFeathers(CANDY_COLOR color, const engine::Vec2& position) const;
};
