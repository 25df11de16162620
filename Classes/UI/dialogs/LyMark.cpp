/*
 * Asks for a rating and, once closed, may let the map carry on. Both answers share one handler,
 * which sets the player's mark before the rating page opens; closing does not set it.
 */
#include "Classes/UI/dialogs/LyMark.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/DarvCore/QcoreLocalization.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"

using engine::adopt;

LyMark* LyMark::Layer() {
    return dynamic_cast<LyMark*>(read(
        "lyMark.lumora", {{"LyMark", adopt(new LyMarkLoader())}, {"QCoreBtn", adopt(new QCoreBtnLoader())}}));
}

void LyMark::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (const char* answer : {"btnUp", "btnDown"}) {
        onClick(answer, [] {
            PlayerData::getInstance()->setPlayerMarked(true);
            QJAVA::ShowRateGame();
        });
    }
    onClick("btnClose", [this] { onClose(); });
    onBackKey([this] { onClose(); });
    setMemberText("lbStr", QcoreLocalization::getInstance()->getString("rate_content"));
}

void LyMark::onClose() {
    leave([this] {
        removeFromParent();
        // The map may be gone by now, hence the null check. When the settings open this dialog,
        // resumesMap_ keeps its default of false and the map is left alone.
        if (resumesMap_ && game::_lyMap) {
            game::_lyMap->setHasEntered(true);
            game::_lyMap->openPopupLevel();
        }
    });
}
