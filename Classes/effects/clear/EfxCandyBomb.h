#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The effect of a bomb, which hits the eight cells around it.
class EfxCandyBomb : public EfxCandyDie {
public:
    EfxCandyBomb() : EfxCandyDie(EFX_TYPE_BOMB) {}

protected:
    using EfxCandyDie::EfxCandyDie;

    /// Hits the effect's cell after `delay` seconds, and the cells around it a moment later.
    void blastAfter(float delay);

private:
    void addEfx() override;
    void showBlast();
    void startHits() override;
};

/// The same blast, set off by a defeated monster.
class EfxCandyBombMonster : public EfxCandyBomb {
public:
    EfxCandyBombMonster() : EfxCandyBomb(EFX_TYPE_MONSTER_BOMB) {}

private:
    void addEfx() override;
    void startHits() override;
};
