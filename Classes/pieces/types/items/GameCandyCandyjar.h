#pragma once

#include "Classes/pieces/SceneCandy.h"

/// A jar that falls, and that a clear of its colour collects.
class GameCandyCandyjar : public SceneCandy {
public:
    GameCandyCandyjar();

    void candyShake(const Cell& /*cell*/) override {}

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showImpact("efx_die_Candy_7_" + std::to_string(color_)); }
};
