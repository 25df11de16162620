#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The combination of two bombs: after a long build-up it hits 7 x 7 cells at once.
class EfxCandyBigBomb : public EfxCandyDie {
public:
    EfxCandyBigBomb() : EfxCandyDie(EFX_TYPE_BIG_BOMB) {}

private:
    void addEfx() override;
    void buildUp();
    void sendShockWave();
    void explode(const QCoreLayer& particleScene);
    void startHits() override;
};
