/*
 * Loads the level's scene by giving the reader a loader for each custom node type, and accepts the
 * result only if game::_lyGame has been set meanwhile and has a capture node. On entry the root
 * takes the tag by which WylLoading later finds and removes it.
 */
#include "Classes/UI/WylGameLayer.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/game/game.h"

using engine::adopt;

WylGameLayer* WylGameLayer::Layer() {
    // Cleared first, so that the check below cannot pass on a level screen left over from an
    // earlier load.
    game::_lyGame = nullptr;
    QCoreLayer* const root = read("wylGameLayer.lumora", {{"WylGameLayer", adopt(new WylGameLayerLoader())},
                                                          {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                                          {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                                          {"LyGame", adopt(new LyGameLoader())},
                                                          {"CellGoal", adopt(new CellGoalLoader())},
                                                          {"IG_TileMap", adopt(new IG_TileMapLoader())},
                                                          {"IG_GameTools", adopt(new IG_GameToolsLoader())}});
    const bool hasBoard = game::_lyGame && game::_lyGame->getCaptureNode();
    return hasBoard ? dynamic_cast<WylGameLayer*>(root) : nullptr;
}

void WylGameLayer::onEnter() {
    QCoreLayer::onEnter();
    setTag(WylLoading::screenTag);
}
