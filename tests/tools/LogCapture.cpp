/*
 * Routes the engine's log into the newest living capture. Captures form a stack linked by
 * `previousCapture_`, so they have to end in the reverse order of their creation.
 */
#include "tests/tools/LogCapture.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <mutex>
#include <utility>

namespace {

/// Guards `newest` and the lines of every capture.
std::mutex mutex;
LogCapture* newest = nullptr;

std::string join(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines)
        text += line + '\n';
    return text;
}

}  // namespace

LogCapture::LogCapture() {
    const std::lock_guard lock(mutex);
    previousCapture_ = std::exchange(newest, this);
    previousSink_ = engine::setLogSink(collect);
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(mutex);
    // For a nested capture the previous sink is collect() again, which then serves the outer one.
    engine::setLogSink(previousSink_);
    newest = previousCapture_;
    if (testing::Test::HasFailure() && !lines_.empty())
        std::printf("The log of the failed test:\n%s", join(lines_).c_str());
}

std::vector<std::string> LogCapture::lines() const {
    const std::lock_guard lock(mutex);
    return lines_;
}

std::string LogCapture::text() const {
    // Takes no lock itself, because lines() does and the mutex is not recursive.
    return join(lines());
}

std::string LogCapture::take() {
    const std::lock_guard lock(mutex);
    return join(std::exchange(lines_, {}));
}

void LogCapture::collect(int, const char*, const char* line) {
    const std::lock_guard lock(mutex);
    // Null if a thread was still on its way into collect() when the last capture ended; its line
    // is dropped.
    if (newest)
        newest->lines_.push_back(line);
}
