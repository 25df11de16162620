/*
 * Runs the pictures and the hits of a double bomb on two separate timelines. Both wait
 * mergeSeconds first, so the hits at mergeSeconds + blastTime land together with explode(). The
 * effect removes itself once both timelines have ended.
 */
#include "Classes/effects/clear/EfxCandyBigBomb.h"

#include <algorithm>

#include "Classes/board/LevelScreen.h"
#include "Classes/effects/visual/actions/EfxShake.h"
#include "Classes/effects/visual/shaders/CaptureNode.h"
#include "Classes/effects/visual/shaders/EffectShockWave.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"

namespace {

// Cells on each side of the centre: 2 * 3 + 1 = 7 cells across.
constexpr int reach = 3;

// In seconds from the start of the build-up.
constexpr float trembleTime = 0.9f;
// The wave leaves 1/15 s before the blast, at about 2.07 s against 2.13 s.
constexpr float waveTime = 31.0f / 15;
constexpr float blastTime = 32.0f / 15;

constexpr float trembleSeconds = 1.2f;
constexpr float quakeSeconds = 7.0f / 15;
constexpr float endDelay = 0.5f;

}  // namespace

void EfxCandyBigBomb::addEfx() {
    after(mergeSeconds, "SCHEDULE_KEY_EfX_CANDY_BOMB_START_ANIM", [this] { buildUp(); });
}

void EfxCandyBigBomb::buildUp() {
    // The delayed steps below capture these references, which keep the scenes alive until the
    // steps have run.
    const engine::RefPtr bomb(addScene("efxCrush_L_Bomb.lumora", this, "L_Bomb"));
    addScene("efxCrush_L_Bomb_OO.lumora", game::_lyGame->getLyEfxOOFront(), "L_Bomb");
    const engine::RefPtr particles(
        addScene("efxCrush_L_Bomb_PA.lumora", game::_lyGame->getLyEfxParticleFront(), "L_Bomb"));
    QQplaySoundEffect("sound_efx_bigbomb.mp3");

    after(trembleTime, "BIG_BOMB_PARTICLE_SHAKE",
          [bomb] { bomb->runAction(EfxShake::create(trembleSeconds, 10)); });
    after(waveTime, "PLAY_BIGBOMB_WATERWAVE", [this] { sendShockWave(); });
    after(blastTime, "BIG_BOMB_PARTICLE_DELAY", [this, particles] { explode(*particles); });
    // The quake ends at 32/15 + 7/15 = 2.6 s, so the pictures stay at least that long, however
    // short the timeline is.
    finishAniAfter(std::max(bomb->iAnimTime("L_Bomb"), blastTime + quakeSeconds));
}

void EfxCandyBigBomb::sendShockWave() {
    EffectShockWave* const wave = EffectShockWave::createEffectShockWave();
    if (!wave)
        return;
    wave->setShockParam({30, 1.1f, 300});
    wave->setCenter(convertToWorldSpace({}));
    wave->setSpeed(1300);
    wave->setMaxRadius(500);
    wave->setRepeat(1);
    game::_lyGame->getCaptureNode()->addChildEffect(wave);
}

void EfxCandyBigBomb::explode(const QCoreLayer& particleScene) {
    EfxShake* const quake = EfxShake::createWithStrength(quakeSeconds, 18, 10, 2);
    quake->setProgressScaling(false);
    game::_lyGame->shakeWith(quake);
    addParticle("lboom.json", particleScene, "efx_root_1");
    addParticle("lboom1.json", particleScene, "efx_root_1");
}

void EfxCandyBigBomb::startHits() {
    // An inner ring of 0 includes the centre, so this single step covers all 49 cells. Returning
    // false ends the sequence, and the held cells are released endDelay later.
    runHits(mergeSeconds + blastTime, 0, endDelay, [this](int) {
        beatRings(0, reach);
        return false;
    });
}
