/*
 * Gates the launch and each frame on the steps that the app must take first. The two path setters
 * store a path only once it has proved usable, and attachContext() records whether GL could be
 * loaded. checkReadyToLaunch() then reads these results, so an empty path means that its step is
 * still missing. The paths are shared between threads under mutex_, while the flags are atomic.
 */
#include "engine/natives/HostSetup.h"

#include <unistd.h>

#include <filesystem>
#include <memory>

#include "engine/app/Application.h"
#include "engine/app/Platform.h"
#include "engine/base/Log.h"
#include "engine/base/LogPriority.h"
#include "engine/files/AssetArchive.h"
#include "engine/files/AssetFolder.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Gl.h"

namespace engine {
namespace {

constexpr const char* tag = "engine";

// About ten seconds.
constexpr int framesBeforeAudioWarning = 600;

// Hands isDone back, so that a check can both log and combine results in one expression.
bool require(bool isDone, const char* step, const char* caller) {
    if (!isDone)
        platformLog(LogPriority::error, tag, "%s needs a successful call of %s first", caller, step);
    return isDone;
}

// Android may create the activity again in a running process, which then repeats its calls.
bool acceptAfterLaunch(const char* caller, const std::string& path, const std::string& inUse) {
    if (path != inUse)
        platformLog(LogPriority::error, tag, "%s: the game is launched and keeps \"%s\"", caller,
                    inUse.c_str());
    return path == inUse;
}

std::unique_ptr<AssetSource> openAssets(const std::string& path) {
    std::error_code error;
    // With an error code a missing path does not throw but counts as no folder, and is then tried
    // as an archive.
    if (std::filesystem::is_directory(path, error))
        return std::make_unique<AssetFolder>(path);
    return AssetArchive::open(path);
}

}  // namespace

HostSetup* HostSetup::getInstance() {
    static HostSetup* const instance = new HostSetup();
    return instance;
}

bool HostSetup::setWritableFolder(const std::string& path) {
    const std::lock_guard lock(mutex_);
    if (Platform::isLaunched())
        return acceptAfterLaunch("nativeSetWritableFolder", path, writableFolder_);
    FileUtils* const files = FileUtils::getInstance();
    // A folder that already exists may still be read-only, hence the separate test for write
    // access. On failure the folder set before stays in use.
    if (!files->createDirectory(path) || ::access(path.c_str(), W_OK) != 0) {
        platformLog(LogPriority::error, tag, "nativeSetWritableFolder: cannot write to \"%s\"", path.c_str());
        return false;
    }
    files->setOriginWritablePath(path);
    writableFolder_ = path;
    return true;
}

bool HostSetup::setAssets(const std::string& path) {
    const std::lock_guard lock(mutex_);
    if (Platform::isLaunched())
        return acceptAfterLaunch("nativeSetAssets", path, assets_);
    std::unique_ptr<AssetSource> source = openAssets(path);
    if (!source) {
        platformLog(LogPriority::error, tag, "nativeSetAssets: there are no assets in \"%s\"", path.c_str());
        return false;
    }
    FileUtils::getInstance()->setAssetSource(std::move(source));
    assets_ = path;
    return true;
}

bool HostSetup::attachContext() {
    // A later failure clears the flag again. The functions must be loaded before
    // contextRecreated(), which needs them to rebuild resources.
    hasContext_ = gl::loadFromSystem();
    if (!hasContext_) {
        platformLog(LogPriority::error, tag, "nativeSurfaceCreated needs a current OpenGL ES 2 context");
        return false;
    }
    Platform::contextRecreated();
    return true;
}

void HostSetup::noteAudioPulled() {
    audioPulled_ = true;
}

// Takes no lock, because checkReadyToLaunch() calls it while holding mutex_, which cannot be
// locked twice by one thread.
bool HostSetup::checkStarted(const char* caller) const {
    return require(Application::getInstance() != nullptr, "nativeStart", caller);
}

bool HostSetup::checkReadyToLaunch() const {
    constexpr const char* caller = "nativeSurfaceChanged";
    const std::lock_guard lock(mutex_);
    // Run every check, so that the log names all missing steps.
    bool ready = require(!writableFolder_.empty(), "nativeSetWritableFolder", caller);
    ready &= require(!assets_.empty(), "nativeSetAssets", caller);
    ready &= checkStarted(caller);
    ready &= require(hasContext_, "nativeSurfaceCreated", caller);
    return ready;
}

bool HostSetup::checkReadyToDraw(const char* caller) {
    if (!require(Platform::hasSurface(), "nativeSurfaceChanged", caller))
        return false;
    // The comparison with == makes the warning appear once, at frame 600 and not at 601. The first
    // pull of audio stops the count for good.
    if (!audioPulled_ && ++framesWithoutAudio_ == framesBeforeAudioWarning)
        platformLog(LogPriority::warning, tag, "The game is silent because nothing calls nativeMixAudio");
    return true;
}

}  // namespace engine
