#pragma once

#include <string>
#include <utility>

#include "engine/base/Log.h"

/// Collects what is logged while it lives. There is one at a time.
class LogLines {
public:
    LogLines() {
        text().clear();
        previous_ =
            engine::setLogSink([](int, const char*, const char* line) { text().append(line) += '\n'; });
    }
    ~LogLines() { engine::setLogSink(previous_); }
    LogLines(const LogLines&) = delete;
    LogLines& operator=(const LogLines&) = delete;

    /// All lines since the last call.
    std::string take() { return std::exchange(text(), {}); }

private:
    static std::string& text() {
        static std::string lines;
        return lines;
    }

    engine::LogSink previous_;
};
