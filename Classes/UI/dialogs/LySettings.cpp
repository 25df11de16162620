/*
 * Adds two ways out of a level to the shared settings. Both let the dialog leave first and then
 * run quit(), which asks for an ad and opens a confirmation or goes straight to the map or the
 * retry.
 */
#include "Classes/UI/dialogs/LySettings.h"

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/MySwitchBtn.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/game.h"

using engine::adopt;

LySettings* LySettings::Layer() {
    return dynamic_cast<LySettings*>(
        read("lySettings.lumora", {{"LySettings", adopt(new LySettingsLoader())},
                                   {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                   {"MySwitchBtn", adopt(new MySwitchBtnLoader())}}));
}

void LySettings::onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) {
    // The base class connects the switches, the close button and the back key, which this override
    // would otherwise lose.
    SettingsDialog::onNodeLoaded(node, loader);
    onClick("btnBackToMap", [this] { onBackToMap(); });
    onClick("btnRetry", [this] { onRetry(); });
}

void LySettings::onBackToMap() {
    leave([this] { quit(LyConfirm::Kind::BackToMap); });
}

void LySettings::onRetry() {
    leave([this] { quit(LyConfirm::Kind::Retry); });
}

// Just the buttons disappear; onBackToMap() and onRetry() still work when called.
void LySettings::disPlayToMap() {
    setMemberVisible("btnBackToMap", false);
    setMemberVisible("btnRetry", false);
}

void LySettings::quit(LyConfirm::Kind kind) {
    showEndOfLevelInterstitial();
    game::_showNextLvInMap = false;

    // The confirmation is null with the power system on, and also if it cannot be loaded. The
    // branches below then carry out the choice at once, so the player is not stuck in the level.
    if (LyConfirm* const confirmation = game::_powerSystemEnable ? nullptr : LyConfirm::Layer()) {
        confirmation->setLyConfirmCallback(kind);
        handOverTo(confirmation);
    } else if (kind == LyConfirm::Kind::Retry) {
        LyGame::backToMapAndRetry(CtlLevelData::getInstance()->getLvId());
    } else {
        LyGame::backToMap();
    }
}
