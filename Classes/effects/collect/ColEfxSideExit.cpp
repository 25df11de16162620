/*
 * Picks which side of the board a creature leaves by, with the animation, x and time that go with
 * it.
 */
#include "Classes/effects/collect/ColEfxSideExit.h"

#include <cmath>

#include "Classes/board/BoardView.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/game/game.h"

ColEfxSideExit::Exit ColEfxSideExit::chooseExit(int column) {
    const int first = game::_IG_TileMap->getMapMinX();
    const int last = game::_IG_TileMap->getMapMaxX();
    const auto secondsFor = [](int steps) {
        constexpr float shortest = 0.9f;
        constexpr float growth = 0.1f;
        return shortest + growth * std::sqrt(static_cast<float>(steps));
    };
    // On columns 0 to 8 the bound is 4, so 0 to 3 leave to the right and 4 to the left.
    if (column < first + (last - first + 1) / 2)
        return {"goal_right", fromWorld(game::_lyGame->getRightRemovePos()).x, secondsFor(column + 1)};
    return {"goal_left", fromWorld(game::_lyGame->getLeftRemovePos()).x, secondsFor(last - column)};
}
