#pragma once

#include "Classes/board/tiles/TileObj.h"
#include "engine/base/WeakPtr.h"

class QCoreLayer;

/// A covering that comes off when a piece is cleared on it, or when its empty cell is hit. It locks nothing.
///
/// The lowest bit of its data is its one layer. A paper without a layer takes hits, but never comes off.
class TileObjPaper : public TileObj {
public:
    static constexpr TILE_TYPE tileType = TILE_TYPE_PAPER;

    /// The big pictures are for the board's top edge.
    enum class Picture { Still, StillBig, Idle, IdleBig };

    int getPaperNum() const { return layers_; }
    int getBeatScore() const override { return 100; }
    bool beat() override;

    /// Does nothing once the layer is gone.
    void playAnimate(Picture picture);

private:
    void initUI(int data) override;
    void playTearOff() const;

    int layers_ = 0;
    engine::WeakPtr<QCoreLayer> view_;
};
