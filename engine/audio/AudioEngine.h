#pragma once

#include <functional>
#include <string>

namespace engine {

/// Plays sounds and music from files. Ids that are -1, 0 or dead are harmless everywhere. Main thread only.
class AudioEngine {
public:
    static constexpr int invalidId = -1;

    /// Starts the file and returns its id, which is above 0, or -1 when there is no such file. One that turns
    /// out to be no sound ends at once. The ".ogg" twin of a file is preferred when EngineConfig says so.
    static int play2d(const std::string& file, bool loop = false, float volume = 1);
    static void stop(int id);
    static void pause(int id);
    static void resume(int id);
    static void stopAll();
    static void setVolume(int id, float volume);
    /// 0 for a dead id.
    static float getVolume(int id);
    /// False for a paused sound too.
    static bool isPlaying(int id);

    /// Decodes ahead. The callback comes on the main thread, exactly once, also on failure.
    static void preload(const std::string& file, std::function<void(bool)> callback = nullptr);
    /// Sounds that play go on.
    static void uncache(const std::string& file);
    static void uncacheAll();
};

/// The device that plays the mix: interleaved stereo floats at 44100 Hz.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    /// From now on `fill` is called, on any thread, whenever `frames` more frames are wanted.
    virtual void start(std::function<void(float* samples, int frames)> fill) = 0;
    virtual void stop() = 0;
};

/// Without an output sounds run on the clock and nobody hears them. Not owned.
void installAudioOutput(AudioOutput* output);

}  // namespace engine
