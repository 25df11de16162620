#pragma once

#include "Classes/board/tiles/TileObj.h"
#include "engine/base/WeakPtr.h"

class Figure;

/// Keeps the cell's piece from being tapped, hit or moved. One hit breaks it.
class TileObjLock : public TileObj {
public:
    static constexpr TILE_TYPE tileType = TILE_TYPE_LOCK;

    bool beat() override;
    void playOutAni(float delay) override;

    /// Shows the lock over the cell's piece, and shrinks the piece to fit. Does nothing if the cell is empty
    /// or the lock is shown already.
    void addFrontLock();
    void hideLock();

private:
    void initUI(int data) override;
    void playBreak();

    /// The pane lies on the piece. It is a sprite until it breaks, and then a skeleton.
    engine::WeakPtr<engine::Node> paneSprite_;
    engine::WeakPtr<Figure> pane_;
    /// The chains are drawn over the locks of the neighbouring rows, so they are no child of this node.
    engine::WeakPtr<Figure> frontLock_;
};
