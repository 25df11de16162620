/*
 * Turns a kind of the tile map into an object of the matching class. Both public methods end in
 * place(), which creates the object, sets the fade-in and only then calls objInit(), and they
 * differ only in the fade-in flag.
 */
#include "Classes/board/tiles/TileObjFactory.h"

#include "Classes/board/level/LevelRecord.h"
#include "Classes/board/tiles/TileObjCurtain.h"
#include "Classes/board/tiles/TileObjLock.h"
#include "Classes/board/tiles/TileObjPaper.h"
#include "Classes/board/tiles/TileObjPuzzle.h"

namespace {

template <typename T>
TileObj* place(const Cell& cell, int data, bool fadeIn) {
    T* const object = engine::create<T>();
    object->setFadeIn(fadeIn);
    object->objInit(cell, data, T::tileType);
    return object;
}

TileObj* make(const Cell& cell, uint32_t kind, int data, bool fadeIn) {
    switch (kind) {
        case TILE_PAPER:
            return place<TileObjPaper>(cell, data, fadeIn);
        case TILE_LOCK:
            return place<TileObjLock>(cell, data, fadeIn);
        case TILE_CURTAIN_TOP:
        case TILE_CURTAIN:
            // The caller's data is not used for curtains: the kind decides, and
            // TileObjCurtain::initUI() reads 1 as a top part and 0 as a lower one.
            return place<TileObjCurtain>(cell, kind == TILE_CURTAIN_TOP ? 1 : 0, fadeIn);
        case TILE_PUZZLE:
            return place<TileObjPuzzle>(cell, data, fadeIn);
        default:
            return nullptr;
    }
}

}  // namespace

TileObj* TileObjFactory::creatTileObj(const Cell& cell, uint32_t kind, int data) {
    return make(cell, kind, data, false);
}

TileObj* TileObjFactory::creatTileObjWithFadeIn(const Cell& cell, uint32_t kind, int data) {
    return make(cell, kind, data, true);
}
