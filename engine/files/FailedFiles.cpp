#include "engine/files/FailedFiles.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>

#include "engine/files/FileUtils.h"
#include "engine/schedule/Clock.h"

namespace engine {

namespace {

constexpr int64_t mostBytesInVain = 1 << 20;

struct Failure {
    int64_t time = 0;
    /// What the file was like then. The second is the same for all packaged ones.
    int64_t size = 0;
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

Failure describe(const std::string& path) {
    std::error_code isPackaged;
    return {.time = Clock::current().steadyMicroseconds(),
            .size = FileUtils::getInstance()->getFileSize(path),
            .changed = std::filesystem::last_write_time(path, isPackaged)};
}

bool isRecent(const Failure& failure, int64_t now) {
    constexpr int64_t memory = 10'000'000;
    return now - failure.time < memory;
}

/// Returns whether an earlier failure still counts.
bool counts(const Failure& earlier, const Failure& now) {
    return isRecent(earlier, now.time) && earlier.size == now.size && earlier.changed == now.changed;
}

void add(const std::string& name, bool isDamaged) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    Failure failure = describe(path);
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
    if (state().failures.empty())
        return false;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    const auto found = state().failures.find(path);
    return found != state().failures.end() && found->second.bytesInVain >= mostBytesInVain &&
           counts(found->second, describe(path));
}

}  // namespace engine
