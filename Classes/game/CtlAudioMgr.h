#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "engine/base/RefCounted.h"

/// The game's music and sounds. The player's switches for both are kept in PlayerData. Main thread only.
///
/// Ids are the audio engine's; -1 stands for nothing that plays and is harmless everywhere.
class CtlAudioMgr : public engine::RefCounted {
public:
    /// Made on first use; lives until the program ends.
    static CtlAudioMgr* getInstance();

    /// Takes the switches from PlayerData. The program uses getInstance(); this is for tests.
    CtlAudioMgr();

    bool getSoundEnabled() const { return soundEnabled_; }
    /// Also switches the sounds of scene files.
    void setSoundEnabled(bool enabled);
    bool getMusicEnabled() const { return musicEnabled_; }
    /// On starts every track that was asked for from its beginning, off pauses them.
    void setMusicEnabled(bool enabled);

    // ---- Music. While it is switched off, tracks are only remembered.

    /// Fades what plays out, and then this file in, looping.
    void playMusicFadeOutIn(const std::string& name);
    /// Fades what plays out and then plays this file once.
    void playMusicFadeOut(const std::string& name);
    /// Plays this file alone, looping.
    void playMusic(const std::string& name);
    /// Plays this file, looping, beside the tracks that play.
    void playMoreMusic(const std::string& name);
    /// Ends and forgets all tracks.
    void stopMusic();
    /// For interruptions. What is to start meanwhile waits for resumeMusic().
    void pauseMusic();
    /// Does not touch the tracks while music is switched off.
    void resumeMusic();

    /// Of all tracks, 0 to 1.
    void setBackgroundMusicVolume(float volume);
    /// Silent to full in 2 s.
    void setBackgroundMusicVolumeIn();
    /// 0.8 to silent in 1.6 s.
    void setBackgroundMusicVolumeOut();

    // ---- Sounds. Those that play answer their id, others -1.

    int playEffect(const std::string& name);
    /// Answers 0 when the file was played less than the interval ago; see isIntervalTimeFinished().
    int playEffect(const std::string& name, int minIntervalMs);
    /// Quieter by `decrease`, but never below 0.4.
    int playEffectWithDecVolume(const std::string& name, float decrease);
    /// Asking again for the same file and delay while one waits begins the delay anew.
    void playEffectForDelay(const std::string& name, float delaySeconds);
    void playEffectForDelay(const std::string& name, int minIntervalMs, float delaySeconds);
    void stopEffect(int id);
    /// Within 0.7 s.
    void stopEffectFadeOut(int id);

    /// Whether the program has used that much processor time since this last answered true for the name.
    bool isIntervalTimeFinished(const std::string& name, float milliseconds);

    /// The next of the seven rising combo sounds; after the last comes the first.
    void playFallAudio();
    void resetFallAudio() { fallCombo_ = 1; }
    int getFallComb() const { return fallCombo_; }

    /// Loads ahead. The callback comes once and hears whether the file is a sound.
    void preLoadEffect(const std::string& name, std::function<void(bool)> callback = nullptr);

protected:
    ~CtlAudioMgr() override;

private:
    static constexpr int rampInSteps = 10;
    static constexpr int rampOutSteps = 8;

    /// Anew, if it plays already.
    void startTrack(const std::string& name, bool loop, float volume);
    /// Calls `then` once all is silent. `key` names the timer.
    void fadeTracksOut(const char* key, std::function<void()> then);
    void cancelTrackFades();
    void fadeCurrentMusicIn();
    void runRamp(const char* key, int* stepsLeft, int steps, double (*volumeAt)(int stepsLeft));
    void playLater(const std::string& name, float delaySeconds, std::function<void()> play);
    void fadeEffects();

    bool soundEnabled_;
    bool musicEnabled_;
    bool musicPaused_ = false;

    /// The file that a fade leads to.
    std::string currentMusic_;
    /// Ids by file name; -1 for those that wait for the music switch.
    std::map<std::string, int> tracks_;
    // Steps left of the slow volume ramps.
    int rampIn_ = rampInSteps;
    int rampOut_ = rampOutSteps;

    /// Volumes of the sounds that fade out, by id.
    std::map<int, float> effectFades_;
    /// Processor time of the last play, in microseconds.
    std::map<std::string, int64_t> lastPlays_;
    int fallCombo_ = 0;
};

/// The switch for sounds.
bool enableEffect();
void QQplaySoundEffect(const std::string& name);
