/*
 * Stores and reports a won level, and runs the dialog that leads back to the map. The static
 * methods work on the level that CtlLevelData has loaded and need no dialog, so a win can be
 * recorded before one opens. The dialog itself keeps just the star count, which names both its
 * entrance and its exit timeline. Its ways out share leaveForMap() and differ in the callback they
 * pass.
 */
#include "Classes/UI/dialogs/LyGameWin.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/DarvCore/TorvexGameOverIconAdLayer.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/base/Log.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

using engine::adopt;

namespace {

constexpr int firstLevelWithRating = 12;
constexpr int lastLevelWithHand = 20;
constexpr float handDelay = 2;

// The record is looked up afresh on each call by the level loaded at that moment, so no other
// level may be loaded between winning and recording.
PlayLvMes* loadedRecord() {
    return PlayerData::getInstance()->getLevelMes(CtlLevelData::getInstance()->getLvId());
}

}  // namespace

LyGameWin* LyGameWin::load() {
    return dynamic_cast<LyGameWin*>(read(
        "lyGameWin.lumora", {{"LyGameWin", adopt(new LyGameWinLoader())},
                             {"QCoreLayer", adopt(new QCoreLayerLoader())},
                             {"QCoreBtn", adopt(new QCoreBtnLoader())},
                             {"TorvexGameOverIconAdLayer", adopt(new TorvexGameOverIconAdLayerLoader())}}));
}

LyGameWin* LyGameWin::Layer(LyGameWin* loaded) {
    LyGameWin* dialog = loaded ? loaded : load();
    if (!dialog) {
        dialog = engine::create<LyGameWin>();
        // Without initGameWin() the star count is still 1, so this asks for the timeline "out1".
        dialog->onClose();
    }
    return dialog;
}

void LyGameWin::recordWin(int score, int stars) {
    PlayerData* const player = PlayerData::getInstance();
    const int level = CtlLevelData::getInstance()->getLvId();
    const int movesUsed = CtlMoveLimit::getInstance()->getUseMoveLimit();

    // What the player would miss most comes first, since the process may be killed at any time.
    if (level >= player->getMaxLevel())
        player->updateMaxLevel();
    // This changes the record in memory, so it has to come before saveLevelMes() below.
    submitScore(score);
    PlayLvMes* const record = loadedRecord();
    // A weaker replay keeps the old result: 3 stars stored and 1 earned now leaves 3.
    record->star = std::max(maxStar(), stars);
    record->failCounter = 0;
    record->complete = true;
    player->saveLevelMes(level);
    if (!game::_powerSystemEnable)
        player->addLife(1);
    const auto limit = static_cast<float>(CtlLevelData::getInstance()->getMoveLimit());
    // The ratio is the share of moves left over: a limit of 30 with 24 used gives 6 / 30 = 0.2. A
    // level without a positive limit counts as 0, which avoids dividing by zero.
    balanceDropRate(Outcome::Won, limit > 0 ? (limit - static_cast<float>(movesUsed)) / limit : 0);
    player->updateTotalSuccessTimes();

    engine::log("Game: won level %d in set %d, drop rate %d, %d moves, %d points, %d stars", game::_lvId,
                game::_levelType, getDropRatePercent(), movesUsed, score, stars);
}

void LyGameWin::reportWin(int score, int stars) {
    TorvexLevelStatistics::getInstance()->levelFinish_statistics(
        game::_levelType, game::_lvId, CtlMoveLimit::getInstance()->getUseMoveLimit(), score, stars, 0,
        getDropRatePercent(), "", {});
}

void LyGameWin::submitScore(int score) {
    loadedRecord()->score = std::max(loadedRecord()->score, score);
}

int LyGameWin::maxStar() {
    return loadedRecord()->star;
}

void LyGameWin::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    onClick("btnContinue", [this] { onContinue(); });
    onClick("btnClose", [this] { onClose(); });
    onBackKey([this] { onClose(); });
    onClick("btnEvaluate", [] {
        PlayerData::getInstance()->setPlayerMarked(true);
        QJAVA::ShowRateDialog();
    });
    const int level = CtlLevelData::getInstance()->getLvId();
    setMemberVisible("btnEvaluate", level >= firstLevelWithRating);
    setMemberText("lbLevel", std::to_string(level));
}

void LyGameWin::onEnter() {
    ResultDialog::onEnter();
    // Level 20 still gets the hand after the ad. From level 21 on, the ad comes alone and the
    // hand's node is hidden.
    if (game::_lvId <= lastLevelWithHand) {
        showAdAndThenHand(handDelay);
    } else {
        showEndOfLevelInterstitial();
        setMemberVisible("nd_shouzhi_play", false);
    }
}

void LyGameWin::onContinue() {
    leaveForMap([] {
        const int newest = PlayerData::getInstance()->getMaxLevel();
        // Play goes straight on if the level just won is directly below the newest one: after
        // level 15 with 16 as the newest, 16 opens. After a replay of level 5, the comparison
        // fails and the player lands on the map.
        if (newest == game::_lvId + 1)
            LyGame::backToMapAndRetry(newest);
        else
            LyGame::backToMap();
    });
}

void LyGameWin::onClose() {
    leaveForMap(LyGame::backToMap);
}

void LyGameWin::leaveForMap(std::function<void()> then) {
    // The lose dialog clears this flag, so it has to be set before the map is opened.
    game::_showNextLvInMap = true;
    leaveLevel(std::move(then), "out" + std::to_string(stars_));
}
