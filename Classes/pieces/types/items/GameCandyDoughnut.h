#pragma once

#include "Classes/pieces/SceneCandy.h"

/// A goal item that falls, and that one hit of any kind clears.
class GameCandyDoughnut : public SceneCandy {
public:
    GameCandyDoughnut();

    void candyShake(const Cell& cell) override;

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showPooledImpact("efx_die_Candy_7"); }
};
