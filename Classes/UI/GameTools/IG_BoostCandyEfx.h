#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

// TODO: not written yet.
class IG_BoostCandyEfx : public QCoreLayer {
public:
    static IG_BoostCandyEfx* Layer() { return nullptr; }

    void setIsStepBoost(bool) {}
    float getAnimTime() { return 0; }
};
