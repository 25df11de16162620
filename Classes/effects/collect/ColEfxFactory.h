#pragma once

#include "Classes/effects/collect/ColEfx.h"

class ColEfxFactory {
public:
    /// Returns a new flight for this kind of goal. It is a child of the level screen, which owns it.
    static ColEfx* create(WIN_CANDY kind);
};
