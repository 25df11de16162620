#pragma once

#include "Classes/board/tiles/TileObj.h"

/// A picture that marks a cell where animals are collected. It takes no hits, and no tile map asks for it.
class TileObjFilbertCollect : public TileObj {
private:
    void initUI(int data) override;
};
