#pragma once

/// What happened to an attempt at a level. The reports and the database use the numbers.
enum LEVEL_STATE : int {
    LEVEL_STATE_START = 1,
    LEVEL_STATE_FINISH = 2,  ///< the player has won
    LEVEL_STATE_FAIL = 3,
    LEVEL_STATE_QUIT = 4,
    LEVEL_STATE_REPLAY = 5,
};
