/*
 * Replays touches, back keys and screenshots against the time that the caller passes in. Each call
 * covers the span since the previous one, so a moment is played once even if a frame takes long.
 * Input and screenshots keep separate marks, because advance() runs before a frame is drawn and
 * takeShots() after it.
 */
#include "host/Script.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "host/GameLibrary.h"

using TouchPhase = GameLibrary::TouchPhase;

namespace {

// Each scripted touch has its own id, so that it interferes neither with the mouse nor with the others.
constexpr int firstScriptedFinger = 100;

// The start is excluded and the end included, so adjoining spans never share a moment. The marks
// start at -1, which makes a moment at 0 due in the first frame.
bool isDue(float moment, float after, float until) {
    return moment > after && moment <= until;
}

}  // namespace

Script::Script(const Options& options) : options_(options) {
    // The launch has seeded the C library's generator from the clock, and this process shares that generator.
    if (options.seed)
        std::srand(*options.seed);
}

void Script::advance(float seconds) {
    // The id follows from the place in the list, so a touch keeps it from frame to frame: the
    // third is 102.
    int finger = firstScriptedFinger;
    for (const ScriptedTouch& touch : options_.touches)
        play(touch, finger++, seconds);
    for (const float moment : options_.backKeys) {
        if (isDue(moment, inputPlayedUntil_, seconds))
            GameLibrary::releaseBackKey();
    }
    inputPlayedUntil_ = seconds;
}

void Script::play(const ScriptedTouch& touch, int finger, float seconds) const {
    const float end = touch.seconds + touch.duration;
    // The second test skips touches that an earlier call has already ended.
    if (seconds < touch.seconds || inputPlayedUntil_ >= end)
        return;
    if (isDue(touch.seconds, inputPlayedUntil_, seconds))
        GameLibrary::touch(finger, TouchPhase::Began, touch.fromX, touch.fromY);

    // The cap makes a late frame end exactly at the target. A drag of 0.3 s from 2 s is halfway at
    // 2.15 s.
    const float progress = std::min((seconds - touch.seconds) / touch.duration, 1.0f);
    const float x = std::lerp(touch.fromX, touch.toX, progress);
    const float y = std::lerp(touch.fromY, touch.toY, progress);
    if (x != touch.fromX || y != touch.fromY)
        GameLibrary::touch(finger, TouchPhase::Moved, x, y);
    if (seconds >= end)
        GameLibrary::touch(finger, TouchPhase::Ended, x, y);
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
    // Offscreen without a limit, the last scripted moment ends the run.
    float last = 0;
    for (const ScriptedTouch& touch : options_.touches)
        last = std::max(last, touch.seconds + touch.duration);
    for (const float moment : options_.backKeys)
        last = std::max(last, moment);
    for (const ScriptedShot& shot : options_.shots)
        last = std::max(last, shot.seconds);
    return last;
}
