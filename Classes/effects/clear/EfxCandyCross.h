#pragma once

#include "Classes/effects/clear/EfxCandyDie.h"

/// The combinations that clear a cross: a skeleton winds up, and then four arms grow a cell at a time.
class EfxCandyCross : public EfxCandyDie {
protected:
    using EfxCandyDie::EfxCandyDie;

private:
    void addEfx() override;
    void windUp();
    void launch(QCoreSpine* skeleton);
    void startHits() override;
};

/// Two striped pieces clear a row and a column.
class EfxCandySmallCross : public EfxCandyCross {
public:
    EfxCandySmallCross() : EfxCandyCross(EFX_TYPE_SMALL_CROSS) {}
};

/// A striped piece and a bomb clear three rows and three columns.
class EfxCandyBigCross : public EfxCandyCross {
public:
    EfxCandyBigCross() : EfxCandyCross(EFX_TYPE_BIG_CROSS) {}
};
