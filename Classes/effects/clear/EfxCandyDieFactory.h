#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

class EfxCandyDieFactory {
public:
    /// Returns a new effect of this kind, which the release pool owns until it is started. An unknown kind
    /// gives the effect of a striped piece that clears its row.
    static EfxCandyDie* create(EFX_TYPE kind);
};
