/*
 * Starts a reroll of the board, ends the use at once and gives back the light and the input 0.8 s
 * later.
 */
#include "Classes/UI/GameTools/RerollTool.h"

#include "Classes/board/ctlCandyReroll.h"
#include "Classes/game/CtlAudioMgr.h"

void RerollTool::onProcess(const Cell& /*cell*/) {
    constexpr float shadeSeconds = 0.8f;
    markFired();
    QQplaySoundEffect("sound_boost_reroll.mp3");
    ctlCandyReroll::getInstance()->startReroll();
    onUseFinish();
    after(shadeSeconds, "SCHEDULE_BOOST_REROLL", [] {
        liftShade();
        unblockInput();
    });
}
