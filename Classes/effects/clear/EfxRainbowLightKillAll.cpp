/*
 * Plays the clear effect that hits the whole board, in one of two ways. On a bare board only the
 * blast runs, and its end reports both the hits and the animation as finished. Otherwise the
 * build-up starts after the merge and sends a tremble outward from the effect's cell, while
 * startHits() separately schedules the rings of hits. The two schedules share no signal, only the
 * same constants, so a change to one time has to suit both.
 */
#include "Classes/effects/clear/EfxRainbowLightKillAll.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/visual/actions/EfxShake.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"

namespace {

// In seconds from the start of the build-up.
constexpr float firstShakeTime = 1.0f / 12;
constexpr float soundTime = 0.2f;
constexpr float blastTime = 17.0f / 6;

constexpr float shakeInterval = 1.0f / 30;
constexpr float shakeStrength = 7;
constexpr float ringInterval = 1.0f / 15;
constexpr float endDelay = 1.0f / 6;

/// Returns whether the board has nothing to hit. The two colour bombs have left their cells by then.
bool isBoardBare() {
    const std::span<CtlGrid> grids = CtlGridMap::getInstance()->getGrids();
    return std::none_of(grids.begin(), grids.end(), [](const CtlGrid& grid) {
        return grid.getCandy() || grid.isTileLock() || grid.getTile()->getPaperNum() > 0;
    });
}

}  // namespace

void EfxRainbowLightKillAll::addEfx() {
    if (isBoardBare())
        blastAlone();
    else
        after(mergeSeconds, "SCHEDULE_KEY_EfX_CANDY_RAINBOWALL_START_ANIM", [this] { buildUp(); });
}

void EfxRainbowLightKillAll::blastAlone() {
    const float seconds = showBlast(game::_lyGame->getLyEfxFront())->iAnimTime("attack");
    after(seconds, "ANIM_EfX_CANDY_RAINBOWALL_DOFINISH", [this] {
        endHits();
        finishAni();
    });
}

QCoreLayer* EfxRainbowLightKillAll::showBlast(engine::Node* layer) {
    after(soundTime, "RAINBOWALL_SOUND", [] { QQplaySoundEffect("sound_efx_killall.mp3"); });
    return addScene("efxRainbowBlastAll.lumora", layer, "attack");
}

void EfxRainbowLightKillAll::buildUp() {
    // The reference keeps the blast alive for the delayed particle below, which still needs it
    // 17/6 s later.
    const engine::RefPtr blast(showBlast(game::_lyGame->getLyEfxParticleFront()));
    addParticle("rainball2.json", *blast, "efx_root_2");
    addParticle("rianball_3.json", *blast, "efx_root_3");
    repeat(firstShakeTime, shakeInterval, "SCHEDULE_KEY_EfX_CANDY_SHAKE_ALL",
           [this](int distance) { return startShakeCandy(distance); });
    after(blastTime, "BIG_BOMB_PARTICLE_DELAY",
          [this, blast] { addParticle("rianball_1.json", *blast, "efx_root_1"); });
    // The effect lasts at least 17/6 + 1/15 = 2.9 s, so it does not finish before the first ring
    // is due, even if the attack animation is shorter.
    finishAniAfter(std::max(blast->iAnimTime("attack"), blastTime + ringInterval));
}

bool EfxRainbowLightKillAll::startShakeCandy(int distance) {
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        const Cell offset = grid.getLogicPos() - cell_;
        GameCandy* const candy = grid.getCandy();
        // Distance counts steps along rows and columns: a cell 2 across and 1 down belongs to wave
        // 3. Empty cells and locked, fixed or busy pieces are passed over.
        if (static_cast<int>(std::abs(offset.x) + std::abs(offset.y)) == distance && candy &&
            grid.getState() == GRID_STATE_NORMAL && !candy->isLock() && !candy->isFixed())
            candy->runInCell(EfxShake::create(blastTime, shakeStrength));
    }
    return distance < board::columns + board::rows;
}

void EfxRainbowLightKillAll::startHits() {
    // blastAlone() calls endHits() itself in this case, so no rings are scheduled.
    if (isBoardBare())
        return;
    // buildUp() starts only after the merge, so mergeSeconds is added here to meet its clock. With
    // 9 rows the last ring would be 8, as 8 + 1 < 9 fails.
    runHits(mergeSeconds + blastTime + ringInterval, ringInterval, endDelay, [this](int ring) {
        beatRings(ring, ring);
        return ring + 1 < board::rows;
    });
}
