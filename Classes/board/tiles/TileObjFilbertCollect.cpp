/*
 * Shows one fixed scene on the board's static layer, whatever the data is.
 */
#include "Classes/board/tiles/TileObjFilbertCollect.h"

#include "Classes/board/BoardView.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"

void TileObjFilbertCollect::initUI(int /*data*/) {
    addChild(createFadingScene("efxDropBox.lumora"));
    game::_IG_TileMap->getLyStaticObj()->addChild(this);
}
