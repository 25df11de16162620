/*
 * Picks the board layer for a type of piece in two stages: a few special types go straight to
 * fixed layers of the board view, and the rest share the plain layer or get one by texture name.
 * Texture layers are remembered through weak pointers, so the map does not keep a layer alive.
 */
#include "Classes/board/CtlLyCandy.h"

#include <algorithm>

#include "Classes/board/BoardView.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/game.h"
#include "Classes/pieces/TypeLists.h"

using engine::Node;

namespace {

/// A level file can name any type. One that is unknown is drawn as a plain candy.
bool hasTextureLayer(CANDY_TYPE type) {
    // The range test matters because findLyCandyInArray() uses the type as an index into
    // CANDY_TEXTURE_NAME without a check of its own.
    const bool known = type >= 0 && type < std::ssize(CANDY_TEXTURE_NAME);
    return known && type != CANDY_TYPE_NORMAL && !CtlLyCandy::isForceLyCandyNormal(type);
}

/// Types that reach over their neighbours are drawn over all others. The rest are stacked as they come.
int getLayerZOrder(CANDY_TYPE type, int layersSoFar) {
    switch (type) {
        case CANDY_TYPE_SNOW:
            return 196;
        case CANDY_TYPE_HAT:
            return 197;
        case CANDY_TYPE_FILBERT:
        case CANDY_TYPE_FILBERT_BIG:
        case CANDY_TYPE_SUPER_BIG:
            return 198;
        case CANDY_TYPE_CHEST:
            return 199;
        default:
            return 9 + layersSoFar;
    }
}

}  // namespace

Node* CtlLyCandy::getLyCandy(CANDY_TYPE type) {
    const BoardView* const map = game::_IG_TileMap.get();
    switch (type) {
        case CANDY_TYPE_HOR:
        case CANDY_TYPE_VER:
        case CANDY_TYPE_BOMB:
            return map->getLyCandyHVB();
        case CANDY_TYPE_RAINBOW:
            return map->getLyCandyRainbow();
        case CANDY_TYPE_ICE_EAT:
            return map->getLyCandyTop();
        default:
            return hasTextureLayer(type) ? findLyCandyInArray(type) : map->getLyCandyNormal();
    }
}

bool CtlLyCandy::isForceLyCandyNormal(CANDY_TYPE type) {
    return std::count(std::begin(FORCE_LY_CANDY_NORMAL), std::end(FORCE_LY_CANDY_NORMAL), type) > 0;
}

Node* CtlLyCandy::findLyCandyInArray(CANDY_TYPE type) {
    // Taken before the lookup below, which adds an entry for a new texture. By default the first
    // layer thus gets 9 + 0, the second 9 + 1.
    const int layersSoFar = static_cast<int>(textureLayers_.size());
    engine::WeakPtr<Node>& layer = textureLayers_[CANDY_TEXTURE_NAME[type]];
    // Empty for a new texture, and also once the remembered layer has been destroyed.
    if (!layer) {
        layer = game::_IG_TileMap->addLayer(getLayerZOrder(type, layersSoFar));
        BoardView::fitToBoard(layer.get());
    }
    return layer.get();
}
