/*
 * Clears a column in both directions from the monster's cell, one cell further every 1/15 s. The
 * hits start at 0.067 s, before the blast appears at 0.133 s.
 */
#include "Classes/effects/clear/EfxCandyVMonster.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"

namespace {

// In seconds.
constexpr float sceneDelay = 2.0f / 15;
constexpr float soundDelay = 1.0f / 6;
constexpr float particleSeconds = 1.3f;
constexpr float secondsPerCell = 1.0f / 15;
constexpr float endDelay = 0.1f;

}  // namespace

void EfxCandyVMonster::addEfx() {
    after(sceneDelay, "EfxCandyVMonster_addEfx_scheduleOnce", [this] {
        QCoreLayer* const blast =
            addScene("efx_die_Candy_MonsterSmall_2.lumora", game::_lyGame->getLyEfxFront(), "impact");
        // Counted from the blast's appearance, so the sound comes at 2/15 + 1/6 = 0.3 s.
        CtlAudioMgr::getInstance()->playEffectForDelay("sound_die_tile_paper.mp3", soundDelay);
        finishAniAfter(blast->iAnimTime("impact") + particleSeconds);
    });
}

void EfxCandyVMonster::startHits() {
    runHits(secondsPerCell, secondsPerCell, endDelay, [this](int distance) {
        return beatRays({up, down}, distance);
    });
}
