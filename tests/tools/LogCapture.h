#pragma once

#include <string>
#include <vector>

#include "engine/base/Log.h"

/// Collects the lines that any thread logs during its lifetime, and keeps them off the console unless the
/// test fails. If there are several captures, only the newest one collects.
class LogCapture {
public:
    LogCapture();
    /// Restores the previous log sink. If the test has failed, prints the lines that were not taken.
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    /// Returns the collected lines, oldest first.
    std::vector<std::string> lines() const;
    /// Returns the collected lines as one string, each followed by a line break.
    std::string text() const;
    /// Returns the same as text() and forgets those lines.
    std::string take();

private:
    static void collect(int priority, const char* tag, const char* line);

    std::vector<std::string> lines_;
    LogCapture* previousCapture_;
    engine::LogSink previousSink_;
};
