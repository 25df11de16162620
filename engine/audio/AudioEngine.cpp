#include "engine/audio/AudioEngine.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/app/MainThread.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundCache.h"
#include "engine/audio/Voice.h"
#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/java/JavaCall.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/WorkerThread.h"

namespace engine {

namespace {

using LoadCallback = std::function<void(bool)>;

// For the sounds that were played without being preloaded. It holds about as many as one level plays.
constexpr size_t cacheBudgetBytes = size_t{3} << 20;

float clampVolume(float volume) {
    return volume > 0 ? std::min(volume, 1.0f) : 0;
}

// Calls `callback` with the result on the main thread, in a later frame.
void report(LoadCallback callback, bool success) {
    performOnMainThread([callback = std::move(callback), success] { callback(success); });
}

// Old devices have too little memory to cache decoded sounds. Without a Java side they are always cached.
bool keepsDecodedSounds() {
    constexpr int32_t newest = std::numeric_limits<int32_t>::max();
    return java::callInt(java::engineHelperClass, "getApiLevel", {}, newest) >=
           EngineConfig::minAudioCacheSupportAndroidSystemVersion();
}

// A sound started by play2d().
struct Playing {
    int id;
    std::string path;
    bool loop;
    float volume;
    bool paused;
    // Null until the file is loaded.
    std::unique_ptr<Voice> voice;

    void start(const std::shared_ptr<const Sound>& sound) { voice = std::make_unique<Voice>(sound, loop); }
};

// The state shared by the main thread, the loader thread and the audio output. enter() and mix() take the
// lock themselves; everything else requires that it is held.
class Player {
public:
    static Player& instance() {
        static Player* const player = new Player();
        return *player;
    }

    // Takes the lock and removes the sounds that have ended since the last call.
    std::unique_lock<std::mutex> enter() {
        std::unique_lock lock(mutex_);
        advanceByClock();
        return lock;
    }

    Playing* find(int id) {
        const auto found =
            std::find_if(playing.begin(), playing.end(), [=](const Playing& each) { return each.id == id; });
        return found == playing.end() ? nullptr : &*found;
    }

    int play(const std::string& path, bool loop, float volume);
    void preload(const std::string& path, LoadCallback callback);
    void mix(float* samples, int frames);

    std::vector<Playing> playing;
    SoundCache cache{cacheBudgetBytes};
    AudioOutput* output = nullptr;

private:
    void load(const std::string& path, LoadCallback callback);
    void finishLoading(const std::string& path, const std::shared_ptr<const Sound>& sound);
    // Calls `step` for every sound that is loaded and not paused, and removes those for which it
    // returns false.
    template <typename Step>
    void moveOn(Step step);
    void advanceByClock();
    // Turns the mix down while it is too loud, as when a blast starts many sounds at once. Cutting off its
    // peaks would crackle.
    void limit(float* samples, int frames);

    std::mutex mutex_;
    int latestId_ = 0;
    // The pending callbacks of each file that is being loaded.
    std::map<std::string, std::vector<LoadCallback>> loading_;
    WorkerThread loader_;
    // Whether the output has pulled samples since advanceByClock() last ran.
    bool mixed_ = false;
    int64_t advancedAt_ = 0;
    // The factor by which limit() is turning the mix down.
    float gain_ = 1;
};

int Player::play(const std::string& path, bool loop, float volume) {
    const int id = ++latestId_;
    Playing& started = playing.emplace_back(Playing{id, path, loop, volume, false, nullptr});
    if (const std::shared_ptr<const Sound> cached = cache.find(path))
        started.start(cached);
    else
        load(path, nullptr);
    return id;
}

void Player::preload(const std::string& path, LoadCallback callback) {
    cache.pin(path);
    if (!cache.find(path))
        load(path, std::move(callback));
    else if (callback)
        report(std::move(callback), true);
}

void Player::load(const std::string& path, LoadCallback callback) {
    const bool beingLoaded = loading_.contains(path);
    loading_[path].push_back(std::move(callback));
    if (beingLoaded)
        return;
    loader_.run([this, path, keep = keepsDecodedSounds()] {
        const std::shared_ptr<const Sound> sound = Sound::load(path);
        const std::lock_guard lock(mutex_);
        if (keep && sound && sound->isDecoded())
            cache.add(path, sound);
        finishLoading(path, sound);
    });
}

void Player::finishLoading(const std::string& path, const std::shared_ptr<const Sound>& sound) {
    const auto waits = [&](const Playing& each) { return !each.voice && each.path == path; };
    if (!sound)
        std::erase_if(playing, waits);
    for (Playing& each : playing) {
        if (waits(each))
            each.start(sound);
    }

    std::vector<LoadCallback> callbacks = std::move(loading_[path]);
    loading_.erase(path);
    const bool success = sound != nullptr;
    for (LoadCallback& callback : callbacks) {
        if (callback)
            report(std::move(callback), success);
    }
}

template <typename Step>
void Player::moveOn(Step step) {
    for (size_t i = 0; i < playing.size();) {
        Playing& each = playing[i];
        if (each.voice && !each.paused && !step(each))
            playing.erase(playing.begin() + static_cast<ptrdiff_t>(i));
        else
            i++;
    }
}

void Player::mix(float* samples, int frames) {
    std::fill_n(samples, 2 * frames, 0.0f);
    const std::lock_guard lock(mutex_);
    mixed_ = true;
    moveOn([=](Playing& each) { return each.voice->mix(samples, frames, each.volume); });
    limit(samples, frames);
}

void Player::limit(float* samples, int frames) {
    // The gain takes half a second to rise from nothing to 1.
    constexpr float recovery = 1.0f / 22050;

    for (int i = 0; i < 2 * frames; i += 2) {
        const float peak = std::max({std::abs(samples[i]), std::abs(samples[i + 1]), 1.0f});
        gain_ = std::min(gain_ + recovery, 1 / peak);
        samples[i] *= gain_;
        samples[i + 1] *= gain_;
    }
}

void Player::advanceByClock() {
    // An output that has pulled no samples for this many microseconds is treated as stalled.
    constexpr int64_t outputStalled = 1000000;

    const int64_t now = Clock::current().steadyMicroseconds();
    const int64_t passed = now - advancedAt_;
    if (output && !mixed_ && passed < outputStalled)
        return;
    advancedAt_ = now;
    if (std::exchange(mixed_, false) || passed <= 0)
        return;
    moveOn([=](Playing& each) { return each.voice->skip(static_cast<double>(passed) / 1e6); });
}

// Returns the full path of the file to play, or "" if there is none.
std::string resolve(const std::string& file) {
    FileUtils* files = FileUtils::getInstance();
    if (EngineConfig::isAndroidMp3ReplaceOgg()) {
        const size_t nameEnd = file.find_last_of("./");
        const bool hasExtension = nameEnd != std::string::npos && file[nameEnd] == '.';
        const std::string twin = file.substr(0, hasExtension ? nameEnd : file.size()) + ".ogg";
        if (files->isRegularFile(twin))
            return files->fullPathForFilename(twin);
    }
    // fullPathForFilename() returns an absolute path even if the file does not exist.
    const std::string path = files->fullPathForFilename(file);
    return files->isRegularFile(path) ? path : "";
}

void setPaused(int id, bool paused) {
    const auto lock = Player::instance().enter();
    if (Playing* found = Player::instance().find(id))
        found->paused = paused;
}

}  // namespace

int AudioEngine::play2d(const std::string& file, bool loop, float volume) {
    const std::string path = resolve(file);
    if (path.empty())
        return invalidId;
    const auto lock = Player::instance().enter();
    return Player::instance().play(path, loop, clampVolume(volume));
}

void AudioEngine::stop(int id) {
    const auto lock = Player::instance().enter();
    std::erase_if(Player::instance().playing, [=](const Playing& each) { return each.id == id; });
}

void AudioEngine::pause(int id) {
    setPaused(id, true);
}

void AudioEngine::resume(int id) {
    setPaused(id, false);
}

void AudioEngine::stopAll() {
    const auto lock = Player::instance().enter();
    Player::instance().playing.clear();
}

void AudioEngine::setVolume(int id, float volume) {
    const auto lock = Player::instance().enter();
    if (Playing* found = Player::instance().find(id))
        found->volume = clampVolume(volume);
}

float AudioEngine::getVolume(int id) {
    const auto lock = Player::instance().enter();
    const Playing* found = Player::instance().find(id);
    return found ? found->volume : 0;
}

bool AudioEngine::isPlaying(int id) {
    const auto lock = Player::instance().enter();
    const Playing* found = Player::instance().find(id);
    return found && !found->paused;
}

void AudioEngine::preload(const std::string& file, std::function<void(bool)> callback) {
    const std::string path = resolve(file);
    if (path.empty()) {
        if (callback)
            report(std::move(callback), false);
        return;
    }
    const auto lock = Player::instance().enter();
    Player::instance().preload(path, std::move(callback));
}

void AudioEngine::uncache(const std::string& file) {
    const std::string path = resolve(file);
    const auto lock = Player::instance().enter();
    Player::instance().cache.remove(path);
}

void AudioEngine::uncacheAll() {
    const auto lock = Player::instance().enter();
    Player::instance().cache.clear();
}

void installAudioOutput(AudioOutput* output) {
    Player& player = Player::instance();
    AudioOutput* previous;
    {
        const auto lock = player.enter();
        previous = std::exchange(player.output, output);
    }
    // Don't hold the lock here: an output may wait for a mix() in progress, which needs it.
    if (previous)
        previous->stop();
    if (output)
        output->start([&player](float* samples, int frames) { player.mix(samples, frames); });
}

}  // namespace engine
