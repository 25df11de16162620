#pragma once

#include <functional>

#include "Classes/board/tiles/TileObj.h"
#include "engine/base/WeakPtr.h"

class QCoreLayer;

/// A slot of a puzzle, which locks its cell. Hits do nothing to it. CtlTileObjPuzzle fills it with a flying
/// part, and clears it when its whole group is filled.
class TileObjPuzzle : public TileObj {
public:
    static constexpr TILE_TYPE tileType = TILE_TYPE_PUZZLE;

    /// The index of the slot's group in CtlTileObjPuzzle.
    int getGroupNum() const { return group_; }
    void setGroupNum(int group) { group_ = group; }
    /// Shows the seams towards the slots above and to the left. Call it once all tiles exist.
    void initLineUI();

    /// Sends a part from the cell `from` to this slot, and calls `done` shortly after it has landed. `done`
    /// may be empty; if it is not, the board does not come to rest before the call. Does nothing if the slot
    /// has a part already.
    void beatByCandyPuzzle(const Cell& from, std::function<void()> done);
    /// Shows the cell's piece, with the sparkles of a finished puzzle.
    void reveal() const;
    /// Clears the slot and opens its cell, if it has a part. Returns whether it did.
    bool realbeat();

private:
    void initUI(int data) override;
    /// Returns the scene file of the part that fits between this slot's neighbours.
    std::string getPartFile() const;
    void land(QCoreLayer* part);

    int group_ = 0;
    /// True from the moment that a part is on its way.
    bool filled_ = false;
    std::function<void()> done_;
    engine::WeakPtr<QCoreLayer> view_;
};
