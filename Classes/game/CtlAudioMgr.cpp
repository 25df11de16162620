/*
 * Plays music and sounds and keeps both in line with the player's settings. tracks_ maps the name
 * of each current piece of music to its audio id: startTrack() fills it and stopMusic() empties
 * it. Gradual volume changes are scheduler callbacks on this object, told apart by their keys, and
 * the destructor unschedules them because they capture it. Starting a track fade cancels the one
 * before, so two never pull at the volume together. Sounds stay out of tracks_, and those fading
 * out are listed in effectFades_.
 */
#include "Classes/game/CtlAudioMgr.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <ctime>

#include "Classes/game/PlayerData.h"
#include "engine/app/MainThread.h"
#include "engine/audio/AudioEngine.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Strings.h"
#include "engine/schedule/Scheduler.h"

using engine::AudioEngine;
using engine::Scheduler;

namespace {

constexpr float musicVolume = 0.6f;
// A full fade in takes 15 steps of 0.04, about 2.25 seconds at the interval below. A full fade out
// takes 10 steps of 0.06, about 1.5 seconds.
constexpr float fadeInStep = musicVolume / 15;
constexpr float fadeOutStep = musicVolume / 10;
constexpr float fadeInterval = 0.15f;
constexpr float effectVolume = 1;

// The first three keys belong to track fades, which replace one another. The two ramp keys are
// separate, and cancelTrackFades() leaves them running.
constexpr char keyFadeIn[] = "BGMUSIC_IN";
constexpr char keyFadeOut[] = "BGMUSIC_OUT";
constexpr char keyFadeOutToOnce[] = "BGMUSIC_FADEOUT";
constexpr char keyRampIn[] = "BGMUSICIN";
constexpr char keyRampOut[] = "BGMUSICOUT";
constexpr char keyEffects[] = "EFFECT_OUT";

}  // namespace

CtlAudioMgr::CtlAudioMgr()
    : soundEnabled_(PlayerData::getInstance()->getSoundEnabled()),
      musicEnabled_(PlayerData::getInstance()->getMusicEnabled()) {
    EngineConfig::setCCBAudioEnable(soundEnabled_);
}

CtlAudioMgr::~CtlAudioMgr() {
    engine::mainScheduler().unscheduleAllForTarget(this);
}

void CtlAudioMgr::setSoundEnabled(bool enabled) {
    soundEnabled_ = enabled;
    PlayerData::getInstance()->setSoundEnabled(enabled);
    EngineConfig::setCCBAudioEnable(enabled);
}

void CtlAudioMgr::setMusicEnabled(bool enabled) {
    musicEnabled_ = enabled;
    PlayerData::getInstance()->setMusicEnabled(enabled);
    for (const auto& [name, id] : tracks_) {
        // The name is already in the map, so startTrack() inserts nothing and the loop stays
        // valid. During a fade the track starts silent, and the next step of the fade sets its
        // volume.
        if (enabled)
            startTrack(name, true, isFading() ? 0 : musicVolume);
        else
            AudioEngine::pause(id);
    }
}

// ---- Music

void CtlAudioMgr::startTrack(const std::string& name, bool loop, float volume) {
    // A new name gets an entry even while music is disabled. The entry then holds the invalid id,
    // and setMusicEnabled(true) uses it to start the track later.
    int& id = tracks_[name];
    AudioEngine::stop(id);
    id = musicEnabled_ ? AudioEngine::play2d(name, loop, volume) : AudioEngine::invalidId;
    if (musicPaused_)
        AudioEngine::pause(id);
}

void CtlAudioMgr::playMusicFadeOutIn(const std::string& name) {
    currentMusic_ = name;
    // If this music is already the sole track, it is not restarted but fades up from its present
    // volume. That also rescues it from a fade out begun for another piece, since fadeTracksIn()
    // cancels that one.
    if (isOnlyTrack(name))
        fadeTracksIn(AudioEngine::getVolume(tracks_[name]));
    else if (musicEnabled_ && !tracks_.empty())
        fadeTracksOut(keyFadeOut, [this] { fadeCurrentMusicIn(); });
    else
        fadeCurrentMusicIn();
}

bool CtlAudioMgr::isOnlyTrack(const std::string& name) const {
    const auto track = tracks_.find(name);
    // A paused track does not count as playing, so while music is paused a valid id has to be
    // enough.
    return tracks_.size() == 1 && track != tracks_.end() &&
           (musicPaused_ ? track->second != AudioEngine::invalidId : AudioEngine::isPlaying(track->second));
}

void CtlAudioMgr::playMusicFadeOut(const std::string& name) {
    currentMusic_ = name;
    if (musicEnabled_ && !tracks_.empty())
        fadeTracksOut(keyFadeOutToOnce, [this] { startTrack(currentMusic_, false, musicVolume); });
    else
        startTrack(name, false, musicVolume);
}

// Needs at least one track, because the starting volume is read from the last one. That volume is
// then applied to all tracks, and `then` runs once they are stopped and removed.
void CtlAudioMgr::fadeTracksOut(const char* key, std::function<void()> then) {
    cancelTrackFades();
    const float start = AudioEngine::getVolume(tracks_.rbegin()->second);
    const auto step = [this, volume = start, then = std::move(then)](float) mutable {
        volume = std::max(volume - fadeOutStep, 0.0f);
        setBackgroundMusicVolume(volume);
        if (volume > 0)
            return;
        // stopMusic() cancels this very timer, which may destroy the running callback and what it
        // captured. Moving `then` to a local variable first keeps it alive for the call below.
        const std::function<void()> next = std::move(then);
        stopMusic();
        next();
    };
    engine::mainScheduler().schedule(step, this, fadeInterval, false, key);
}

void CtlAudioMgr::cancelTrackFades() {
    for (const char* key : {keyFadeIn, keyFadeOut, keyFadeOutToOnce})
        engine::mainScheduler().unschedule(key, this);
}

bool CtlAudioMgr::isFading() const {
    constexpr const char* keys[] = {keyFadeIn, keyFadeOut, keyFadeOutToOnce, keyRampIn, keyRampOut};
    return std::any_of(std::begin(keys), std::end(keys),
                       [this](const char* key) { return engine::mainScheduler().isScheduled(key, this); });
}

void CtlAudioMgr::fadeCurrentMusicIn() {
    startTrack(currentMusic_, true, 0);
    // With music disabled the track is merely noted in tracks_, and there is nothing to fade.
    if (musicEnabled_)
        fadeTracksIn(0);
}

void CtlAudioMgr::fadeTracksIn(float from) {
    cancelTrackFades();
    const auto step = [this, volume = from](float) mutable {
        volume = std::min(volume + fadeInStep, musicVolume);
        setBackgroundMusicVolume(volume);
        if (volume >= musicVolume)
            engine::mainScheduler().unschedule(keyFadeIn, this);
    };
    engine::mainScheduler().schedule(step, this, fadeInterval, false, keyFadeIn);
}

void CtlAudioMgr::playMusic(const std::string& name) {
    stopMusic();
    playMoreMusic(name);
}

void CtlAudioMgr::playMoreMusic(const std::string& name) {
    startTrack(name, true, musicVolume);
}

void CtlAudioMgr::stopMusic() {
    cancelTrackFades();
    for (const auto& [name, id] : tracks_)
        AudioEngine::stop(id);
    tracks_.clear();
}

void CtlAudioMgr::pauseMusic() {
    musicPaused_ = true;
    for (const auto& [name, id] : tracks_) {
        AudioEngine::pause(id);
        // Fades are not paused with the tracks. resumeMusic() therefore restores the volume itself
        // only if no fade is there to set it.
        AudioEngine::setVolume(id, 0);
    }
}

void CtlAudioMgr::resumeMusic() {
    musicPaused_ = false;
    if (!musicEnabled_)
        return;
    for (const auto& [name, id] : tracks_) {
        AudioEngine::resume(id);
        if (!isFading())
            AudioEngine::setVolume(id, musicVolume);
    }
}

void CtlAudioMgr::setBackgroundMusicVolume(float volume) {
    for (const auto& [name, id] : tracks_)
        AudioEngine::setVolume(id, volume);
}

void CtlAudioMgr::setBackgroundMusicVolumeIn() {
    // With 3 steps left the volume is 1.0 - 0.3 = 0.7, and with none left it is 1.0.
    runRamp(keyRampIn, &rampIn_, rampInSteps, [](int stepsLeft) { return 1.0 - 0.1 * stepsLeft; });
}

void CtlAudioMgr::setBackgroundMusicVolumeOut() {
    runRamp(keyRampOut, &rampOut_, rampOutSteps, [](int stepsLeft) { return 0.1 * stepsLeft; });
}

// The steps left are kept in a member rather than in the callback, so a call in the middle of a
// ramp goes on from the volume reached. The count is refilled at the end for the next ramp.
void CtlAudioMgr::runRamp(const char* key, int* stepsLeft, int steps, double (*volumeAt)(int)) {
    setBackgroundMusicVolume(static_cast<float>(volumeAt(*stepsLeft)));
    const auto step = [=, this](float) {
        --*stepsLeft;
        setBackgroundMusicVolume(static_cast<float>(volumeAt(*stepsLeft)));
        if (*stepsLeft > 0)
            return;
        *stepsLeft = steps;
        engine::mainScheduler().unschedule(key, this);
    };
    engine::mainScheduler().schedule(step, this, 0.2f, false, key);
}

// ---- Sounds

int CtlAudioMgr::playEffect(const std::string& name) {
    return soundEnabled_ ? AudioEngine::play2d(name, false, effectVolume) : AudioEngine::invalidId;
}

int CtlAudioMgr::playEffect(const std::string& name, int minIntervalMs) {
    // Returns 0 when the sound comes too soon, but the invalid id when sounds are disabled.
    return isIntervalTimeFinished(name, static_cast<float>(minIntervalMs)) ? playEffect(name) : 0;
}

int CtlAudioMgr::playEffectWithDecVolume(const std::string& name, float decrease) {
    // A decrease of 0.3 gives 0.7, while 0.8 is held at the lower limit of 0.4.
    const float volume = std::max(effectVolume - decrease, 0.4f);
    return soundEnabled_ ? AudioEngine::play2d(name, false, volume) : AudioEngine::invalidId;
}

void CtlAudioMgr::playEffectForDelay(const std::string& name, float delaySeconds) {
    // The callback captures the name by value, because the reference may no longer be valid when
    // the delay is over.
    playLater(name, delaySeconds, [=, this] { playEffect(name); });
}

void CtlAudioMgr::playEffectForDelay(const std::string& name, int minIntervalMs, float delaySeconds) {
    playLater(name, delaySeconds, [=, this] { playEffect(name, minIntervalMs); });
}

void CtlAudioMgr::playLater(const std::string& name, float delaySeconds, std::function<void()> play) {
    // The same sound with two different delays gets two keys, so both can be pending. Both
    // overloads of playEffectForDelay() build the same key from the same name and delay.
    const std::string key = "SCHEDULE_ONCE_" + name + engine::format("%.7f", delaySeconds);
    engine::mainScheduler().schedule([play = std::move(play)](float) { play(); }, this, 0, 0, delaySeconds,
                                     false, key);
}

void CtlAudioMgr::stopEffect(int id) {
    AudioEngine::stop(id);
}

void CtlAudioMgr::stopEffectFadeOut(int id) {
    // emplace() leaves an existing entry alone, so a second call for the same id does not set its
    // fade back to full volume.
    effectFades_.emplace(id, effectVolume);
    engine::mainScheduler().schedule([this](float) { fadeEffects(); }, this, 0.1f, false, keyEffects);
}

void CtlAudioMgr::fadeEffects() {
    for (auto& [id, volume] : effectFades_) {
        // Starting from 1, the volume falls by 0.15 every 0.1 seconds and reaches 0 at the seventh
        // step, after about 0.7 seconds.
        volume = static_cast<float>(std::max(volume - 0.15, 0.0));
        AudioEngine::setVolume(id, volume);
        if (volume <= 0)
            AudioEngine::stop(id);
    }
    // Finished fades are erased after the loop, since erasing inside it would invalidate its
    // iterator. One timer serves all fades and stops with the last.
    std::erase_if(effectFades_, [](const auto& fade) { return fade.second <= 0; });
    if (effectFades_.empty())
        engine::mainScheduler().unschedule(keyEffects, this);
}

bool CtlAudioMgr::isIntervalTimeFinished(const std::string& name, float milliseconds) {
    const int64_t now = int64_t{std::clock()} * 1000000 / CLOCKS_PER_SEC;
    int64_t& last = lastPlays_[name];
    // The division drops fractions: 9900 microseconds count as 9 milliseconds, which is too soon
    // for a limit of 10. A refused call leaves the stored time unchanged, so repeated attempts do
    // not prolong the wait.
    const int64_t wholeMilliseconds = std::abs(now - last) / 1000;
    if (static_cast<float>(wholeMilliseconds) < milliseconds)
        return false;
    last = now;
    return true;
}

void CtlAudioMgr::playFallAudio() {
    // Successive calls go through the sounds 1 to 7 and then start at 1 again. A counter outside
    // that range plays sound 1. The counter moves on even if the sound is refused or disabled.
    const int combo = fallCombo_ >= 1 && fallCombo_ <= 7 ? fallCombo_ : 1;
    playEffect("sound_play_combo" + std::to_string(combo) + ".mp3", 10);
    fallCombo_ = fallCombo_ > 6 ? 1 : fallCombo_ + 1;
}

void CtlAudioMgr::preLoadEffect(const std::string& name, std::function<void(bool)> callback) {
    AudioEngine::preload(name, std::move(callback));
}

void QQplaySoundEffect(const std::string& name) {
    CtlAudioMgr::getInstance()->playEffect(name);
}

void playButtonSound() {
    QQplaySoundEffect("sound_game_buttonclick.mp3");
}
