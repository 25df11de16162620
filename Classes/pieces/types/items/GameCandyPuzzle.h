#pragma once

#include "Classes/pieces/GameCandy.h"

/// A falling piece that one hit of any kind clears, and that then fills one of the board's puzzle slots.
class GameCandyPuzzle : public GameCandy {
public:
    GameCandyPuzzle();

private:
    void initUI() override;
    void beatSelf(bool delayed) override;
    void showDeadEfx() override { showPooledImpact("efx_die_Candy_Puzzle"); }
};
