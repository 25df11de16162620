#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The effect of a striped piece: two rockets fly out along its row or its column, a cell at a time.
class EfxCandyLine : public EfxCandyDie {
protected:
    using EfxCandyDie::EfxCandyDie;

private:
    void addEfx() override;
    void startHits() override;
};

class EfxCandyH : public EfxCandyLine {
public:
    EfxCandyH() : EfxCandyLine(EFX_TYPE_H) {}
};

class EfxCandyV : public EfxCandyLine {
public:
    EfxCandyV() : EfxCandyLine(EFX_TYPE_V) {}
};
