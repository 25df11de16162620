/*
 * Formats log lines and passes them to a single replaceable sink. The sink is atomic, so one
 * thread can replace it while others log. Failed assertions take the same path, with error
 * priority.
 */
#include "engine/base/Log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>

#include "engine/base/LogPriority.h"
#include "engine/base/Strings.h"

namespace engine {
namespace {

constexpr const char* engineTag = "engine";

void writeToStandardError(int, const char* tag, const char* line) {
    std::fprintf(stderr, "[%s] %s\n", tag, line);
}

std::atomic<LogSink> sink = writeToStandardError;

}  // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatList(format, arguments);
    va_end(arguments);
    // The text belongs to this call, so a sink that keeps it must copy it.
    sink.load()(LogPriority::debug, engineTag, line.c_str());
}

void platformLog(int priority, const char* tag, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatList(format, arguments);
    va_end(arguments);
    sink.load()(priority, tag, line.c_str());
}

LogSink setLogSink(LogSink newSink) {
    // Null is replaced before the exchange, so the loggers can call the sink without a check.
    return sink.exchange(newSink ? newSink : writeToStandardError);
}

void reportFailedAssertion(const char* condition, const char* file, const char* function, int line) {
    platformLog(LogPriority::error, engineTag, "assertion failed: %s (%s, %s:%d)", condition, function, file,
                line);
}

}  // namespace engine
