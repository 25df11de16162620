#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

/// Presents the pre-level booster, or the extra moves of a revive. Whoever creates it flies it to its place.
class IG_BoostCandyEfx : public QCoreLayer {
public:
    /// Creates the effect, owned by the release pool. Returns null if the scene file cannot be read.
    static IG_BoostCandyEfx* Layer();

    /// Makes it show the extra moves. Call this before it enters the scene.
    void setIsStepBoost(bool isStepBoost) { isStepBoost_ = isStepBoost; }
    /// Makes getAnimTime() answer for the timeline of a booster that comes out of a gift box.
    void setIsBoostinGiftBox(bool inGiftBox) { inGiftBox_ = inGiftBox; }
    /// Returns the duration of its timeline in seconds.
    float getAnimTime() { return iAnimTime(inGiftBox_ ? "initGiftBox" : "init"); }

    void onEnter() override;

private:
    bool isStepBoost_ = false;
    bool inGiftBox_ = false;
};

class IG_BoostCandyEfxLoader : public SceneClassLoader<IG_BoostCandyEfx> {};
