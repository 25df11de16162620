/*
 * Keeps one table, shared by all threads under a mutex, of files that were read in vain and how
 * many bytes that cost. Adding a file drops the entries that are ten seconds old and carries over
 * the bytes of an earlier failure that still counts. A lookup reports a file only if its sum has
 * reached the limit and its size and time of change are still the same.
 */
#include "engine/files/FailedFiles.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>

#include "engine/files/FileUtils.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
constexpr int64_t mostBytesInVain = 1 << 20;

struct Failure {
    Clock::time_point time;
    int64_t size = 0;
    /// When the file was changed last. Packaged files never change, and have no such time.
    std::filesystem::file_time_type changed;
    int64_t bytesInVain = 0;
};

struct State {
    std::mutex mutex;
    /// By full path.
    std::map<std::string, Failure> failures;
};

State& state() {
    static auto* const instance = new State();
    return *instance;
}

// The error code keeps last_write_time() from throwing. For a path that is not on the disk it
// returns a fixed minimum, so two failures of a packaged file compare as equal.
Failure describe(const std::string& path) {
    std::error_code isPackaged;
    return {.time = Clock::now(),
            .size = FileUtils::getInstance()->getFileSize(path),
            .changed = std::filesystem::last_write_time(path, isPackaged)};
}

bool isRecent(const Failure& failure, Clock::time_point now) {
    constexpr std::chrono::seconds memory(10);
    return now - failure.time < memory;
}

/// Returns whether an earlier failure still counts.
bool counts(const Failure& earlier, const Failure& now) {
    return isRecent(earlier, now.time) && earlier.size == now.size && earlier.changed == now.changed;
}

void add(const std::string& name, bool isDamaged) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    Failure failure = describe(path);
    // A damaged file reaches the limit at once. An incomplete one of 300 KB reaches it with the
    // fourth failure, if each comes within ten seconds of the one before.
    failure.bytesInVain = isDamaged ? mostBytesInVain : failure.size;
    const std::lock_guard lock(state().mutex);
    std::map<std::string, Failure>& failures = state().failures;
    std::erase_if(failures, [&](const auto& entry) { return !isRecent(entry.second, failure.time); });
    if (const auto earlier = failures.find(path);
        earlier != failures.end() && counts(earlier->second, failure))
        failure.bytesInVain += earlier->second.bytesInVain;
    failures[path] = failure;
}

}  // namespace

void FailedFiles::add(const std::string& name) {
    engine::add(name, true);
}

void FailedFiles::addIncomplete(const std::string& name) {
    engine::add(name, false);
}

bool FailedFiles::contains(const std::string& name) {
    const std::lock_guard lock(state().mutex);
    // Spares the lookup and the disk access while nothing has failed.
    if (state().failures.empty())
        return false;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    const auto found = state().failures.find(path);
    return found != state().failures.end() && found->second.bytesInVain >= mostBytesInVain &&
           counts(found->second, describe(path));
}

}  // namespace engine
