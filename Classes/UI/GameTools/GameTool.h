#pragma once

#include <functional>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "engine/base/Trackable.h"

/// The base class of what the boosters do. CtlToolsEfx owns one tool at a time, aims it and fires it.
///
/// A tool's delayed steps are its own timers, so they end with it, and none waits for an effect's scene.
class GameTool : public engine::Trackable {
public:
    /// Removes the marks of startTip(), by emptying the boosters' effect layer.
    static void removeMarks();

    /// Aims at a cell that has a tile: lists the cells that the tool would act on, and marks them. Returns
    /// whether it may fire there.
    bool startTip(const Cell& cell);
    /// Fires at the cell that startTip() has just accepted.
    virtual void onProcess(const Cell& cell) = 0;
    /// Returns whether the tool is past the point at which its use can be aborted.
    bool hasFired() const { return fired_; }

    /// Returns whether the tool has picked up a piece, and needs another touch.
    virtual bool isHoldingPiece() const { return false; }
    /// Puts such a piece back.
    virtual void cancelToolUsing() {}

protected:
    virtual bool accepts(const Cell& /*cell*/) const { return true; }
    /// Returns the cells that the tool acts on when it is aimed at `cell`.
    virtual std::vector<Cell> findCells(const Cell& cell) const { return {cell}; }
    const std::vector<Cell>& getCells() const { return cells_; }

    // ---- The steps of a use

    /// Stops the hint, and blocks input until unblockInput().
    void markFired();
    static void unblockInput();
    /// Takes away the shade that lies over the screen while a booster is selected.
    static void liftShade();
    /// Counts the use.
    static void onUseFinish();
    /// Hits each listed cell that can still be hit.
    void beatCandyByBoost() const;
    /// Runs a step of the use later; see runAfter().
    void after(float delay, const char* key, std::function<void()> step);

private:
    static void tipSingleCandy(const Cell& cell);

    std::vector<Cell> cells_;
    bool fired_ = false;
};
