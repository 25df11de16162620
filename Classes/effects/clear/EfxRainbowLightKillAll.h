#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The combination of two colour bombs: all pieces tremble, and then the whole board is hit, ring by ring. On
/// a bare board there is only the blast.
class EfxRainbowLightKillAll : public EfxCandyDie {
public:
    EfxRainbowLightKillAll() : EfxCandyDie(EFX_TYPE_RAINBOW_ALL) {}

private:
    void addEfx() override;
    void blastAlone();
    void buildUp();
    QCoreLayer* showBlast(engine::Node* layer);
    /// Makes the pieces tremble that are `distance` steps away. Returns whether the board has cells further
    /// out.
    bool startShakeCandy(int distance);
    void startHits() override;
};
