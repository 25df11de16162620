#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The blast of a defeated monster that runs up and down its column.
class EfxCandyVMonster : public EfxCandyDie {
public:
    EfxCandyVMonster() : EfxCandyDie(EFX_TYPE_MONSTER_V) {}

private:
    void addEfx() override;
    void startHits() override;
};
