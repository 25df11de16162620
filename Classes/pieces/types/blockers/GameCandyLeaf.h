#pragma once

#include "Classes/pieces/SceneCandy.h"

/// A leaf that stays where it is. Its data word counts its layers, one or two.
class GameCandyLeaf : public SceneCandy {
public:
    GameCandyLeaf();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }
    void candyShake(const Cell& cell) override;

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showImpact("efx_die_Candy_46_0_" + std::to_string(data_)); }
};
