#include "host/Script.h"

#include <algorithm>

#include "host/GameLibrary.h"

namespace {

// Scripted taps use their own touch id, so that they do not interfere with the mouse.
constexpr int scriptedFinger = 100;
// How long a tap holds the finger down: a few frames, as a person would.
constexpr float tapSeconds = 0.08f;

bool isDue(float moment, float after, float until) {
    return moment > after && moment <= until;
}

}  // namespace

void Script::advance(float seconds) {
    for (const ScriptedTap& tap : options_.taps) {
        if (isDue(tap.seconds, tapsPlayedUntil_, seconds))
            GameLibrary::touch(scriptedFinger, GameLibrary::TouchPhase::Began, tap.x, tap.y);
        if (isDue(tap.seconds + tapSeconds, tapsPlayedUntil_, seconds))
            GameLibrary::touch(scriptedFinger, GameLibrary::TouchPhase::Ended, tap.x, tap.y);
    }
    tapsPlayedUntil_ = seconds;
}

std::vector<std::string> Script::takeShots(float seconds) {
    std::vector<std::string> files;
    for (const ScriptedShot& shot : options_.shots) {
        if (isDue(shot.seconds, shotsTakenUntil_, seconds))
            files.push_back(shot.file);
    }
    shotsTakenUntil_ = seconds;
    return files;
}

float Script::endsAfter() const {
    if (options_.seconds > 0 || !options_.offscreen)
        return options_.seconds;
    float last = 0;
    for (const ScriptedTap& tap : options_.taps)
        last = std::max(last, tap.seconds + tapSeconds);
    for (const ScriptedShot& shot : options_.shots)
        last = std::max(last, shot.seconds);
    return last;
}
