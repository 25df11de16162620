/*
 * Plays a blast and hits the centre cell, then the ring around it. Pictures and hits run on
 * separate timers that do not wait for each other, so a change to one set of times needs a
 * matching change to the other. Both kinds of bomb share blastAfter() and differ in their pictures
 * and first delay.
 */
#include "Classes/effects/clear/EfxCandyBomb.h"

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"

namespace {

// In seconds.
constexpr float fuse = 0.3f;
constexpr float bombHit = 23.0f / 60;
constexpr float monsterHit = 1.0f / 15;
constexpr float ringInterval = 1.0f / 30;
constexpr float endDelay = 0.25f;
constexpr float endDelayInChain = 5.0f / 12;

}  // namespace

void EfxCandyBomb::addEfx() {
    if (efxSpine_) {
        efxSpine_->setVisible(true);
        efxSpine_->setAnimation(0, "goal", false);
    }
    after(fuse, "EfxCandyBomb_addEfx_once", [this] { showBlast(); });
}

void EfxCandyBomb::showBlast() {
    // adopt() does not list the skeleton in pictures_, so finishAni() would not remove it.
    removePicture(efxSpine_.get());
    QQplaySoundEffect("sound_efx_bomb.mp3");
    QCoreLayer* const blast = addScene("efxCrush_S_Bomb.lumora", this, "S_Bomb");
    const QCoreLayer* const front =
        addScene("efxCrush_S_Bomb_OO.lumora", game::_lyGame->getLyEfxOOFront(), "S_Bomb");
    addParticle("boomsky.json", *front, "bomb_efx1");
    addParticle("boomsmoke.json", *front, "bomb_efx2");
    addParticle("boom.json", *front, "bomb_efx3");
    finishAniAfter(blast->iAnimTime("S_Bomb"));
}

void EfxCandyBomb::startHits() {
    blastAfter(bombHit);
}

void EfxCandyBomb::blastAfter(float delay) {
    runHits(delay, ringInterval, beatBySpe_ ? endDelayInChain : endDelay, [this](int ring) {
        // Ring 0 is the centre and ring 1 its neighbours. An ordinary bomb hits them at 23/60 s
        // and 25/60 s, and then stops.
        beatRings(ring, ring);
        return ring == 0;
    });
}

void EfxCandyBombMonster::addEfx() {
    QQplaySoundEffect("sound_efx_bomb_monster.mp3");
    finishAniAfter(addScene("efx_die_Candy_MonsterSmall_1.lumora", this, "impact")->iAnimTime("impact"));
}

void EfxCandyBombMonster::startHits() {
    blastAfter(monsterHit);
}
