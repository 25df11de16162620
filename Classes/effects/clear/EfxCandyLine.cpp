/*
 * Clears a row or a column outwards from the effect's cell, with hits and pictures running on
 * separate timers. Both look up their timing in one of two constant tables, chosen by the kind.
 * The tables must be tuned so that the hits keep pace with the rockets in the scenes.
 */
#include "Classes/effects/clear/EfxCandyLine.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"

namespace {

/// What differs between a row and a column. Times are in seconds.
struct Line {
    /// The name of the timeline, which is also part of the scenes' names.
    const char* name;
    Cell direction;
    float soundTime;
    float firstHit;
    float endDelay;
    float streakFade;
};
// The row's first hit comes at 0.133 s, the column's at about 0.117 s, one cell step after its
// sound.
constexpr Line row{"S_H", {1, 0}, 0, 2.0f / 15, 1.0f / 15, 0.7f};
constexpr Line column{"S_V", {0, 1}, 0.05f, 0.05f + 1.0f / 15, 0.1f, 0.5f};

constexpr float secondsPerCell = 1.0f / 15;
constexpr float trailDelay = 13.0f / 60;
constexpr float timelineSpeed = 1.3f;
/// How long the smoke lingers after the rockets have gone.
constexpr float smokeSeconds = 1;

const Line& lineOf(EFX_TYPE kind) {
    return kind == EFX_TYPE_H ? row : column;
}

}  // namespace

void EfxCandyLine::addEfx() {
    const Line& line = lineOf(kind_);
    const LevelScreen* const screen = game::_lyGame.get();
    const auto add = [&](const char* suffix, Node* layer) {
        QCoreLayer* const scene =
            addScene(std::string("efxCrush_") + line.name + suffix + ".lumora", layer, line.name);
        scene->updateAnimSpeed(timelineSpeed);
        return engine::RefPtr(scene);
    };
    add("", kind_ == EFX_TYPE_H ? screen->getLyEfxFront() : screen->getLyEfx());
    // The sped-up timeline ends sooner than its stored length: 1.3 s takes 1 s, so the pictures go
    // after 2 s.
    const float seconds = add("_OO", screen->getLyEfxOOFront())->iAnimTime(line.name) / timelineSpeed;
    const auto smoke = add("_PA", screen->getLyEfxParticleFront());
    const auto streaks = add("_AO", screen->getLyEfxAOFront());
    after(line.soundTime, "ROCKET_SOUND", [] { QQplaySoundEffect("sound_efx_rocket.mp3"); });

    // The captured RefPtrs keep both scenes alive until the trails are attached.
    after(trailDelay, "SCHDULE_ONCE_TRAIL", [this, smoke, streaks] {
        for (const char* head : {"fx_root_l", "fx_root_r"}) {
            addTrail(*smoke, head);
            addTrail2(*streaks, head, lineOf(kind_).streakFade);
        }
    });
    finishAniAfter(seconds + smokeSeconds);
}

void EfxCandyLine::startHits() {
    const Line& line = lineOf(kind_);
    // Distance 0 is the effect's own cell. In a row, distance 3 is hit at 2/15 + 3/15 = 0.333 s.
    runHits(line.firstHit, secondsPerCell, line.endDelay, [this, direction = line.direction](int distance) {
        return beatRays({-direction, direction}, distance);
    });
}
