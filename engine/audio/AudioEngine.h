#pragma once

#include <functional>
#include <string>

namespace engine {

/// Plays sounds and music from files. Every function safely accepts -1, 0 or the id of a sound that has
/// ended. Main thread only.
class AudioEngine {
public:
    static constexpr int invalidId = -1;

    /// Starts playing `file` and returns a positive id, or invalidId if there is no such file. If the file
    /// cannot be decoded, the sound ends as soon as loading fails. If EngineConfig::isAndroidMp3ReplaceOgg()
    /// is on, an ".ogg" file with the same base name is preferred.
    static int play2d(const std::string& file, bool loop = false, float volume = 1);
    static void stop(int id);
    static void pause(int id);
    static void resume(int id);
    static void stopAll();
    static void setVolume(int id, float volume);
    /// Returns the sound's volume, or 0 if it has ended or the id is unknown.
    static float getVolume(int id);
    /// Returns true if the sound has not ended and is not paused.
    static bool isPlaying(int id);

    /// Loads `file` in the background, and caches it if it is a short sound and the device's API level
    /// allows caching. `callback` is called exactly once, on the main thread, with true on success or
    /// false on failure. The sound stays cached until it is uncached, whereas one that is only played
    /// may have to make room for others.
    static void preload(const std::string& file, std::function<void(bool)> callback = nullptr);
    /// Removes the file from the cache. Sounds that are playing continue.
    static void uncache(const std::string& file);
    static void uncacheAll();
};

/// The device that plays the mix: interleaved stereo floats at 44100 Hz.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    /// Starts the output. It then calls `fill`, on any thread, whenever it needs `frames` more frames.
    virtual void start(std::function<void(float* samples, int frames)> fill) = 0;
    virtual void stop() = 0;
};

/// Stops the previous output and starts `output`, without taking ownership. If it is null, sounds advance
/// silently by the clock.
void installAudioOutput(AudioOutput* output);

}  // namespace engine
