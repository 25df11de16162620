/*
 * Lets the player confirm or cancel leaving the app: confirming ends the engine's director, while
 * both close buttons and the back key share one close().
 */
#include "Classes/UI/dialogs/LyExitGame.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "engine/app/Director.h"

using engine::adopt;

LyExitGame* LyExitGame::Layer() {
    // The cast also yields null if the scene's root is of another class.
    return dynamic_cast<LyExitGame*>(read("lyExitGame.lumora", {{"LyExitGame", adopt(new LyExitGameLoader())},
                                                                {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                                                {"QCoreBtn", adopt(new QCoreBtnLoader())}}));
}

void LyExitGame::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    onClick("btnConfirm", [] { engine::Director::getInstance()->end(); });
    onClick("btnClose", [this] { close(); });
    onClick("btnCloseX", [this] { close(); });
    onBackKey([this] { close(); });
}
