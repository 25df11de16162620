#pragma once

#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/effects/clear/EfxType.h"
#include "Classes/pieces/CandyType.h"
#include "engine/scene/Node.h"

class QCoreSpine;

/// The base of the clear effects, which decide which cells a special piece or a combination hits, and when.
/// An effect adds itself to the level screen when it starts, and removes itself when it has ended.
class EfxCandyDie : public engine::Node {
public:
    /// Starts the effect of a striped piece, a bomb or a monster.
    virtual void start(const Cell& cell, CANDY_COLOR color);
    /// Starts the effect of a colour bomb or of a combination. `mergeCells` are the held cells of the special
    /// pieces that went into it; the effect releases them.
    virtual void start(const Cell& cell, CANDY_COLOR color, const std::vector<Cell>& mergeCells);

    /// Adds a combination's effect to the level screen, before its pieces are pulled into it.
    virtual void initPosition(const Cell& cell);
    /// Takes over the skeleton of a special piece that goes into this combination, and pulls it in.
    virtual void startMergeAnim(QCoreSpine* skeleton, const Cell& from, const Cell& to, CANDY_TYPE type);
    /// Takes over the skeleton of the piece that fires the effect.
    virtual void setEfxSpine(QCoreSpine* skeleton);
    /// Marks the effect as one of many that a colour bomb sets off, which makes its pieces die more quietly.
    void setBeatBySpe(bool beatBySpe) { beatBySpe_ = beatBySpe; }

    /// The number of live effects.
    static inline int _count = 0;

protected:
    EfxCandyDie() { ++_count; }
    ~EfxCandyDie() override { --_count; }

private:
    bool beatBySpe_ = false;
};
