#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The base class of the flights of creatures that leap across the board and off the screen. They count once
/// they have left it.
class ColEfxSideExit : public ColEfx {
protected:
    struct Exit {
        /// The animation of the creature, and of a spring that throws it.
        const char* animation;
        float x;
        float seconds;
    };

    /// How far below the centre of a cell a creature of one cell stands when it leaves.
    static constexpr float smallCreatureDrop = 32;

    /// Returns the exit on the far side from `column`.
    static Exit chooseExit(int column);
};
