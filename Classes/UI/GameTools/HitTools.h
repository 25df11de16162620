#pragma once

#include "Classes/UI/GameTools/GameTool.h"

// The boosters that hit cells. None of them hits a small animal.

/// What they have in common: the use is counted at once, and input is blocked at least until the hit.
class HitTool : public GameTool {
public:
    void onProcess(const Cell& cell) final;

protected:
    /// Refuses a cell from which the tool would hit nothing.
    bool accepts(const Cell& cell) const override;
    /// Shows the effect and schedules the hit, after which input must be unblocked.
    virtual void fire(const Cell& cell) = 0;
    /// Hits the listed cells and unblocks input.
    void strike() const;
};

/// The fork hits one cell.
class SingleTool : public HitTool {
    std::vector<Cell> findCells(const Cell& cell) const override;
    void fire(const Cell& cell) override;
};

/// The bee flies along a line of the board, and hits all of it.
class LineTool : public HitTool {
protected:
    struct Kind {
        /// The step from one cell of the line to the next.
        Cell direction;
        const char* scene;
        const char* sound;
    };

    explicit LineTool(const Kind& kind) : kind_(kind) {}

private:
    std::vector<Cell> findCells(const Cell& cell) const override;
    void fire(const Cell& cell) override;

    const Kind kind_;
};

class HorTool : public LineTool {
public:
    HorTool() : LineTool({{1, 0}, "efxBoostBeeHor.lumora", "sound_die_candy_2.mp3"}) {}
};

class VerTool : public LineTool {
public:
    VerTool() : LineTool({{0, 1}, "efxBoostBeeVer.lumora", "sound_die_candy_3.mp3"}) {}
};

/// The straw hits all candies of the touched one's colour.
class SameColorTool : public HitTool {
    bool accepts(const Cell& cell) const override;
    std::vector<Cell> findCells(const Cell& cell) const override;
    void fire(const Cell& cell) override;
    void shakePieces() const;
};

/// The bomb hits a square of 7 x 7 cells.
class BigBoomTool : public HitTool {
    std::vector<Cell> findCells(const Cell& cell) const override;
    void fire(const Cell& cell) override;
};

/// The cross hits a row and then a column, and so their common cell twice.
class XCrossTool : public HitTool {
    std::vector<Cell> findCells(const Cell& cell) const override;
    void fire(const Cell& cell) override;
};
