/*
 * Times the start of a level with three timers that onEnter() sets. Input is blocked and the goals
 * are shown first; the board then starts to enter shortly before the banner has arrived. On
 * arrival finish() lifts the block and tells the tile map, and the banner removes itself a little
 * later.
 */
#include "Classes/UI/level/LyGameTip.h"

#include <algorithm>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/game/CtlAudioMgr.h"

namespace {

/// How long before the end of the tip's entrance the board starts its own.
constexpr float boardLead = 0.2f;
constexpr float lingerSeconds = 0.6f;

}  // namespace

LyGameTip* LyGameTip::Layer() {
    auto* const tip = dynamic_cast<LyGameTip*>(
        read("lyGameTip.lumora", {{"LyGameTip", engine::adopt(new LyGameTipLoader())},
                                  {"CellGoal", engine::adopt(new CellGoalLoader())}}));
    return tip ? tip : engine::create<LyGameTip>();
}

void LyGameTip::onEnter() {
    QCoreLayer::onEnter();
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_BOOST_SELECT);
    QQplaySoundEffect("sound_game_targetTip.mp3");
    CellGoal::showLevelGoals(*this, "lyGoal", "nd_order", false);

    // At least 0.2 s, so that the board's delay cannot be negative. For an entrance of 1 s the
    // board starts at 0.8 s, finish() runs at 1 s and the banner goes at 1.6 s.
    const float entrance = std::max(iAnimTime("in"), boardLead);
    iPlayAnim("in");
    scheduleOnce([](float) { LyGame::getRunning()->getTilemap()->doEnterAction(); }, entrance - boardLead,
                 "SCHEDULE_ONCE_DOENTERACTION");
    scheduleOnce([this](float) { finish(); }, entrance, "LyGameTip_onEnter");
    scheduleOnce([this](float) { removeFromParent(); }, entrance + lingerSeconds,
                 "SCHEDULE_ONCE_REMOVE_LYGAMETIP");
}

void LyGameTip::finish() {
    CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_BOOST_SELECT);
    LyGame::getRunning()->getTilemap()->lyGameTipFinish();
}
