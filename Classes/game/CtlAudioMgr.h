#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Classes/game/Singleton.h"
#include "engine/base/RefCounted.h"

/// Plays the game's music and sound effects. The player's on/off settings for both are stored in PlayerData.
/// Main thread only.
///
/// Ids are those of the audio engine. The id -1 means that nothing is playing, and is safe to pass anywhere.
class CtlAudioMgr : public engine::RefCounted, public Singleton<CtlAudioMgr> {
public:
    /// Reads the settings from PlayerData. Public for tests only; the game uses getInstance().
    CtlAudioMgr();

    bool getSoundEnabled() const { return soundEnabled_; }
    /// Turns sound effects on or off, including those of scene files, and stores the setting.
    void setSoundEnabled(bool enabled);
    bool getMusicEnabled() const { return musicEnabled_; }
    /// Turns music on or off and stores the setting. Turning it on restarts every requested track from its
    /// beginning, looping; turning it off pauses them.
    void setMusicEnabled(bool enabled);

    // ---- Music. While music is off, requested tracks are remembered but not played.

    /// Fades out the current tracks, then fades in this file, looping. If it is the only track already, it
    /// plays on and only its volume rises.
    void playMusicFadeOutIn(const std::string& name);
    /// Fades out the current tracks, then plays this file once.
    void playMusicFadeOut(const std::string& name);
    /// Stops the current tracks and plays this file, looping.
    void playMusic(const std::string& name);
    /// Plays this file, looping, in addition to the current tracks.
    void playMoreMusic(const std::string& name);
    /// Stops and forgets all tracks.
    void stopMusic();
    /// Pauses all tracks for an interruption. Tracks started in the meantime stay paused until resumeMusic().
    void pauseMusic();
    /// Ends the pause. A fade goes on where it was. Leaves the tracks as they are if music is off.
    void resumeMusic();

    /// Sets the volume of all tracks, from 0 to 1.
    void setBackgroundMusicVolume(float volume);
    /// Ramps the volume of all tracks from 0 to 1 over 2 s.
    void setBackgroundMusicVolumeIn();
    /// Ramps the volume of all tracks from 0.8 to 0 over 1.6 s.
    void setBackgroundMusicVolumeOut();

    // ---- Sound effects. The functions that return an id return -1 if the sound is not played.

    int playEffect(const std::string& name);
    /// Plays the sound, but returns 0 instead if this overload played it less than `minIntervalMs` ago. See
    /// isIntervalTimeFinished() for how that time is measured.
    int playEffect(const std::string& name, int minIntervalMs);
    /// Plays the sound with its volume reduced by `decrease`, but not below 0.4.
    int playEffectWithDecVolume(const std::string& name, float decrease);
    /// Plays the sound after a delay. Repeating a pending request with the same file and delay
    /// restarts the delay.
    void playEffectForDelay(const std::string& name, float delaySeconds);
    void playEffectForDelay(const std::string& name, int minIntervalMs, float delaySeconds);
    void stopEffect(int id);
    /// Fades the sound out over 0.7 s and then stops it.
    void stopEffectFadeOut(int id);

    /// Returns whether the process has used at least `milliseconds` of CPU time (not wall time) since this
    /// function last returned true for `name`.
    bool isIntervalTimeFinished(const std::string& name, float milliseconds);

    /// Plays the next of the seven rising combo sounds, wrapping around after the last.
    void playFallAudio();
    void resetFallAudio() { fallCombo_ = 1; }
    int getFallComb() const { return fallCombo_; }

    /// Preloads a sound. The callback is called once, with whether the file could be loaded.
    void preLoadEffect(const std::string& name, std::function<void(bool)> callback = nullptr);

protected:
    ~CtlAudioMgr() override;

private:
    static constexpr int rampInSteps = 10;
    static constexpr int rampOutSteps = 8;

    /// Starts the track, or restarts it if it is already playing.
    void startTrack(const std::string& name, bool loop, float volume);
    /// Fades out and stops all tracks, then calls `then`. `key` names the timer.
    void fadeTracksOut(const char* key, std::function<void()> then);
    void cancelTrackFades();
    void fadeCurrentMusicIn();
    /// Raises the volume of all tracks from `from` to the usual one.
    void fadeTracksIn(float from);
    /// Returns true if this file is the only track and has not ended.
    bool isOnlyTrack(const std::string& name) const;
    /// Returns true while a timer changes the volume of the tracks.
    bool isFading() const;
    void runRamp(const char* key, int* stepsLeft, int steps, double (*volumeAt)(int stepsLeft));
    void playLater(const std::string& name, float delaySeconds, std::function<void()> play);
    void fadeEffects();

    bool soundEnabled_;
    bool musicEnabled_;
    bool musicPaused_ = false;

    /// The file to play when the current fade-out finishes.
    std::string currentMusic_;
    /// The track ids, keyed by file name. The id is -1 for a track that was requested while music was off.
    std::map<std::string, int> tracks_;
    // The steps remaining in the slow volume ramps.
    int rampIn_ = rampInSteps;
    int rampOut_ = rampOutSteps;

    /// The current volumes of the sounds that are fading out, keyed by id.
    std::map<int, float> effectFades_;
    /// The CPU time at which each sound was last played, in microseconds.
    std::map<std::string, int64_t> lastPlays_;
    int fallCombo_ = 0;
};

/// Plays a sound that need not be stopped.
void QQplaySoundEffect(const std::string& name);
/// Plays the click of a button.
void playButtonSound();
