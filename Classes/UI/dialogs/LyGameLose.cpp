/*
 * Records a lost level and runs the dialog that follows it. Layer() takes the dialog that load()
 * prepared, or loads one now, and books the loss whichever way it came by the dialog. On screen,
 * the dialog asks for an ad and then lets a hand point at the main button. Retrying and going back
 * both clear game::_showNextLvInMap and leave through leaveLevel().
 */
#include "Classes/UI/dialogs/LyGameLose.h"

#include <nlohmann/json.hpp>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/TorvexGameOverIconAdLayer.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/base/Log.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

using engine::adopt;

namespace {

constexpr float handDelay = 1;

}  // namespace

LyGameLose* LyGameLose::load() {
    return dynamic_cast<LyGameLose*>(read(
        "lyGameLose.lumora", {{"LyGameLose", adopt(new LyGameLoseLoader())},
                              {"QCoreLayer", adopt(new QCoreLayerLoader())},
                              {"QCoreBtn", adopt(new QCoreBtnLoader())},
                              {"TorvexGameOverIconAdLayer", adopt(new TorvexGameOverIconAdLayerLoader())}}));
}

LyGameLose* LyGameLose::Layer(LyGameLose* loaded) {
    LyGameLose* dialog = loaded ? loaded : load();
    if (!dialog) {
        dialog = engine::create<LyGameLose>();
        // An empty dialog has no buttons to tap, so the way back to the map is started here.
        dialog->onBacktoMap();
    }
    recordLoss();
    return dialog;
}

// Call this once for each loss, since every call reports the level again and raises its failure
// count by one.
void LyGameLose::recordLoss() {
    engine::log("Game: lost level %d in set %d, drop rate %d", game::_lvId, game::_levelType,
                getDropRatePercent());
    TorvexLevelStatistics::getInstance()->levelFail_statistics(game::_levelType, game::_lvId, 0,
                                                               getDropRatePercent(), "", {});
    balanceDropRate(Outcome::Lost, 1);
    // The count is stored with the next change of the record.
    PlayerData::getInstance()->getLevelMes(CtlLevelData::getInstance()->getLvId())->failCounter++;
}

void LyGameLose::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    onClick("btnRetry", [this] { onRetry(); });
    onClick("btnClose", [this] { onBacktoMap(); });
    onBackKey([this] { onBacktoMap(); });
    setMemberText("lbLevel", std::to_string(CtlLevelData::getInstance()->getLvId()));
}

void LyGameLose::onEnter() {
    ResultDialog::onEnter();
    showAdAndThenHand(handDelay);
}

void LyGameLose::onExit() {
    ResultDialog::onExit();
    // Doing this on exit clears the loss whichever way the player leaves.
    CtlGameLose::getInstance()->resetLost();
}

void LyGameLose::onRetry() {
    game::_showNextLvInMap = false;
    leaveLevel([] {
        CtlAudioMgr::getInstance()->stopMusic();
        // The lives are read when this callback runs, not at the tap. With 0 lives and the power
        // system off, the heart dialog opens instead of the level; with the power system on, the
        // number of lives does not matter.
        if (PlayerData::getInstance()->getLife() > 0 || game::_powerSystemEnable) {
            LyGame::backToMapAndRetry(CtlLevelData::getInstance()->getLvId());
        } else {
            playButtonSound();
            LyBoostHeartShow::showForRetry();
        }
    });
}

void LyGameLose::onBacktoMap() {
    game::_showNextLvInMap = false;
    leaveLevel(LyGame::backToMap);
}
