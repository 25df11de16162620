#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>

namespace engine {

/// Collects what an app must supply before the game can run, and logs any missing step for the app's
/// developer. The messages name the native methods of the Java class EngineRenderer.
class HostSetup {
public:
    /// Returns the one instance, which is never destroyed.
    static HostSetup* getInstance();

    // ---- The steps. Each returns false, and logs why, if it fails.

    /// Makes `path` the folder for everything that the game saves, creating it if necessary. After the launch
    /// only the folder already in use is accepted. Any thread may call this.
    bool setWritableFolder(const std::string& path);
    /// Serves the packaged files from `path`, which is a zip archive with a folder "assets/" or is a folder
    /// of assets. After the launch only the path already in use is accepted. Any thread may call this.
    bool setAssets(const std::string& path);
    /// Starts drawing with the GL context that is current on this thread, and recreates the GL resources of
    /// any earlier context in it.
    bool attachContext();
    /// Records that the app is pulling audio samples. Any thread may call this.
    void noteAudioPulled();

    // ---- The checks. Each returns false, and logs the missing steps, if `caller` was called too early.

    /// Checks that the application object exists.
    bool checkStarted(const char* caller) const;
    /// Checks that every step before the launch has succeeded.
    bool checkReadyToLaunch() const;
    /// Checks that there is a surface; it is called before each frame. It also warns once if the game has
    /// run for a while and the app has not pulled any sound.
    bool checkReadyToDraw(const char* caller);

private:
    HostSetup() = default;

    /// Guards the two paths, which are empty until their steps have succeeded.
    mutable std::mutex mutex_;
    std::string writableFolder_;
    std::string assets_;

    std::atomic<bool> hasContext_ = false;
    std::atomic<bool> audioPulled_ = false;
    int64_t framesWithoutAudio_ = 0;
};

}  // namespace engine
