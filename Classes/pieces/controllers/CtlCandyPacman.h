#pragma once

#include "Classes/game/Singleton.h"

/// Joins the eaters' heads to their bodies.
class CtlCandyPacman : public Singleton<CtlCandyPacman> {
public:
    /// Call it once the level's pieces are on the board. Heads choose in reading order.
    void init();
    void exit() {}
};
