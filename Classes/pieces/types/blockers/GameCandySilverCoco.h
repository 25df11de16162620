#pragma once

#include "Classes/pieces/SceneCandy.h"

/// The silver crate. No candy has its colour, so only effects can break it.
class GameCandySilverCoco : public SceneCandy {
public:
    GameCandySilverCoco();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showImpact("efx_die_Candy_10_7_1"); }
};
