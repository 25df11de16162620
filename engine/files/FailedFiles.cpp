#include "engine/files/FailedFiles.h"

#include <chrono>
#include <cstdint>
#include <map>
#include <mutex>

#include "engine/files/FileUtils.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds memory(10);

struct Failure {
    int64_t size;
    Clock::time_point time;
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

bool isRecent(const Failure& failure) {
    return Clock::now() - failure.time < memory;
}

}  // namespace

void FailedFiles::add(const std::string& name) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    const Failure failure{FileUtils::getInstance()->getFileSize(path), Clock::now()};
    const std::lock_guard lock(state().mutex);
    std::erase_if(state().failures, [](const auto& entry) { return !isRecent(entry.second); });
    state().failures[path] = failure;
}

bool FailedFiles::contains(const std::string& name) {
    const std::lock_guard lock(state().mutex);
    if (state().failures.empty())
        return false;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    const auto found = state().failures.find(path);
    return found != state().failures.end() && isRecent(found->second) &&
           found->second.size == FileUtils::getInstance()->getFileSize(path);
}

}  // namespace engine
