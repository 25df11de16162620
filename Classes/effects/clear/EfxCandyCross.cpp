/*
 * Shows a cross in two phases while a separate timer sends hits outward along its four arms.
 * windUp() plays a skeleton, and launch() replaces it with scenes that carry smoke trails. Both
 * crosses share this code and take their differences from a table chosen by kind_. Hit times count
 * from the start of the effect but picture times from the wind-up, so a change to mergeSeconds or
 * launchTime must be matched in firstHit.
 */
#include "Classes/effects/clear/EfxCandyCross.h"

#include <span>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"

namespace {

// Anchors in the "_PA" scene, each of which gets a smoke trail. An anchor that is not found is
// skipped.
constexpr const char* smallHeads[] = {"fx_root_l", "fx_root_r", "fx_root_u", "fx_root_d"};
constexpr const char* bigHeads[] = {"efx_l_u_node", "efx_l_m_node", "efx_l_d_node", "efx_r_u_node",
                                    "efx_r_m_node", "efx_r_d_node", "efx_u_l_node", "efx_u_m_node",
                                    "efx_u_r_node", "efx_d_l_node", "efx_d_m_node", "efx_d_r_node"};

/// What differs between the two crosses. Times are in seconds.
struct Cross {
    /// The name of the skeleton and of its animation.
    const char* skeleton;
    // Given without extension, because launch() appends ".lumora", "_OO.lumora" and "_PA.lumora".
    const char* scene;
    const char* timeline;
    std::span<const char* const> heads;
    const char* sound;
    /// These count from the start of the wind-up.
    float soundTime;
    float launchTime;
    /// From the launch to the start of the smoke.
    float trailDelay;
    /// From the start of the effect.
    float firstHit;
    float secondsPerCell;
    /// The cells on each side of an arm's middle.
    int spread;
};
constexpr Cross smallCross{
    .skeleton = "efx_smallcross_1",
    .scene = "efxCrush_S_Cross",
    .timeline = "S_+",
    .heads = smallHeads,
    .sound = "sound_efx_rocket.mp3",
    .soundTime = 17.0f / 30,
    .launchTime = 11.0f / 15,
    .trailDelay = 0.05f,
    .firstHit = 61.0f / 60,
    .secondsPerCell = 1.0f / 15,
    .spread = 0,
};
// A cell four steps from the centre is hit at 1.55 + 4 * 0.05 = 1.75 s.
constexpr Cross bigCross{
    .skeleton = "efx_bigcross_1",
    .scene = "efxCrush_L_Cross",
    .timeline = "L_+",
    .heads = bigHeads,
    .sound = "sound_efx_bigcross.mp3",
    .soundTime = 0,
    .launchTime = 1.2f,
    .trailDelay = 1.0f / 30,
    .firstHit = 1.55f,
    .secondsPerCell = 0.05f,
    .spread = 1,
};

// Used only by the big cross: about 1.17 s, just before its launch at 1.2 s.
constexpr float flashTime = 7.0f / 6;
constexpr float smokeSeconds = 0.7f;
constexpr float endDelay = 0.2f;

const Cross& crossOf(EFX_TYPE kind) {
    return kind == EFX_TYPE_SMALL_CROSS ? smallCross : bigCross;
}

}  // namespace

void EfxCandyCross::addEfx() {
    after(mergeSeconds, "SCHEDULE_KEY_EfX_CANDY_CROSS_START_ANIM", [this] { windUp(); });
}

void EfxCandyCross::windUp() {
    const Cross& cross = crossOf(kind_);
    const engine::RefPtr skeleton(CtlGamePool::getInstance()->getSpine(cross.skeleton, "efx_bigcross_1"));
    // If the skeleton cannot be loaded, the launch and the hits still go ahead without it.
    if (skeleton) {
        addPicture(skeleton.get(), game::_lyGame->getLyEfxOOFront());
        skeleton->setAnimation(0, cross.skeleton, false);
        // Queued behind the wind-up and looped, so the skeleton keeps moving until it is removed.
        skeleton->addAnimation(0, "normal", true);
    }
    after(cross.soundTime, "CROSS_SOUND", [sound = cross.sound] { QQplaySoundEffect(sound); });
    if (kind_ == EFX_TYPE_BIG_CROSS) {
        after(flashTime, "BIG_BOMB_PARTICLE_DELAY",
              [this] { addParticle("big_cross_light.json", game::_lyGame->getLyEfxParticleFront()); });
    }
    after(cross.launchTime, "BIG_CROSS_START_ANIM", [this, skeleton] { launch(skeleton.get()); });
}

void EfxCandyCross::launch(QCoreSpine* skeleton) {
    const Cross& cross = crossOf(kind_);
    const LevelScreen* const screen = game::_lyGame.get();
    const std::string name = cross.scene;
    QCoreLayer* const arms = addScene(name + ".lumora", screen->getLyEfx(), cross.timeline);
    addScene(name + "_OO.lumora", screen->getLyEfxOOBehind(), cross.timeline);
    const engine::RefPtr smoke(
        addScene(name + "_PA.lumora", screen->getLyEfxParticleFront(), cross.timeline));

    // The skeleton stays for trailDelay after the launch, so it overlaps the first frames of the
    // arms.
    after(cross.trailDelay, "SCHDULE_ONCE_TRAIL_H", [this, smoke, skeleton = engine::RefPtr(skeleton)] {
        removePicture(skeleton.get());
        for (const char* head : crossOf(kind_).heads)
            addTrail(*smoke, head);
    });
    // The extra 0.7 s lets the smoke outlast the arms' timeline.
    finishAniAfter(arms->iAnimTime(cross.timeline) + smokeSeconds);
}

void EfxCandyCross::startHits() {
    const Cross& cross = crossOf(kind_);
    // Continues until all four arms have left the map. With a spread of 1 the arms overlap near
    // the centre, where beatObj() lets a big cross hit a cell only once.
    runHits(cross.firstHit, cross.secondsPerCell, endDelay, [this, spread = cross.spread](int distance) {
        return beatRays({up, down, left, right}, distance, spread);
    });
}
