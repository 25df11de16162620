#pragma once

#include <span>
#include <vector>

#include "Classes/board/CtlGrid.h"
#include "Classes/game/Singleton.h"

/// The board: it owns the level's cells, finds cells, pieces and tiles by their place, routes every hit, and
/// runs the rules once per frame.
///
/// The operations that take a Cell do nothing, or return null, where the level has no cell.
class CtlGridMap : public Singleton<CtlGridMap> {
public:
    /// Creates an empty cell for each one in CtlLevelData's tile map.
    void init();
    /// Destroys the cells.
    void exit();

    // ---- Cells. They stay valid until exit().

    /// Returns all of the level's cells, row by row from the top left.
    std::span<CtlGrid> getGrids() { return grids_; }
    CtlGrid* getCtlGrid(const Cell& cell) const {
        return board::contains(cell) ? gridAt_[board::indexOf(cell)] : nullptr;
    }
    GameCandy* getCandy(const Cell& cell) const;
    GameTile* getTile(const Cell& cell) const;
    void setCandy(const Cell& cell, GameCandy* candy, bool keepPos = false);
    void setState(const Cell& cell, GRID_STATE state);
    /// Requires that the level has the cell.
    GRID_STATE getState(const Cell& cell) const { return getCtlGrid(cell)->getState(); }
    /// Ends the hold on a cell; see CtlGrid::release().
    void release(const Cell& cell);
    bool canBeat(const Cell& cell) const;

    /// Returns the centre of any place, in the coordinates of the board's layers and of the effect layers.
    engine::Vec2 getGridPosition(const Cell& cell) const { return origin_ + board::centerOf(cell); }
    /// Sets where the board's lower left corner lies in those layers.
    void setMergePt(const engine::Vec2& origin) { origin_ = origin; }

    // ---- Playing

    /// Runs one frame: carries out an accepted tap and lets pieces fall. Once the board is at rest, it ends
    /// the move, shows hints, reshuffles, and starts the win or the loss.
    void update(float dt);

    /// Takes a tap on a cell whose beTouching() is true. Returns whether it makes a move, which the next
    /// update() carries out.
    bool checkMerge(const Cell& cell);

    /// Hits a cell: its tile if that is locked, else its piece, else its paper. The caller tests canBeat().
    /// With `effectHit` the caller releases the cell afterwards; without, whatever is hit does that itself.
    /// `delayedHit` is true for the hits of effects, and makes a plain piece stay for its death animation.
    void beat(const Cell& cell, bool effectHit, bool delayedHit);

    /// Returns whether every cell is at rest.
    bool isGridMapStable() const;
    /// Finds the groups anew, updates their pictures, and returns whether the board offers a move.
    bool checkIdel();
    /// Makes the next frame at rest test for a move again.
    void requestMoveCheck() { moveCheckDue_ = true; }
    /// Stops the hint and restarts the wait for it.
    void stopTip();
    /// Spends a move, unless a cleared clock has paid for it. The pieces take their turns once the board has
    /// come to rest.
    void resetSpecialCandyRun();

    /// Gives the cell its tile. IG_TileMap gives each cell its own while it builds the board.
    void setTile(const Cell& cell, GameTile* tile);

private:
    /// The time that the board has been at rest since the last tap.
    struct Idleness {
        float seconds = 0;
        /// The time at which the tiles next play their idle animations.
        float nextAnimation = 1;
        bool hintShown = false;
    };

    void carryOutMove();
    void checkTipAndReroll(float dt);
    void checkForMove();
    void passIdleTime(float dt);

    std::vector<CtlGrid> grids_;
    /// Points into `grids_`, or is null where the level has no cell.
    board::PerCell<CtlGrid*> gridAt_{};
    engine::Vec2 origin_;
    Idleness idle_;
    bool moveCheckDue_ = true;
    /// False from a tap until the board has come to rest and the pieces have had their turn.
    bool moveEnded_ = true;
};
