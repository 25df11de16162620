/*
 * Drops messages below a process-wide level and hands the rest to one replaceable sink; both
 * settings are atomics shared by all threads.
 */
#include "kvstore/Log.h"

#include <atomic>
#include <cstdio>

namespace kv {

static void writeToStandardError(LogLevel, std::string_view message) {
    // The precision bounds the print, because a string_view need not end in a null character.
    std::fprintf(stderr, "kvstore: %.*s\n", static_cast<int>(message.size()), message.data());
}

static std::atomic<LogLevel> lowestLevel = LogLevel::Info;
static std::atomic<LogSink> currentSink = writeToStandardError;

void setLogLevel(LogLevel level) {
    lowestLevel = level;
}

void setLogSink(LogSink sink) {
    currentSink = sink ? sink : writeToStandardError;
}

void log(LogLevel level, std::string_view message) {
    if (level >= lowestLevel)
        currentSink.load()(level, message);
}

}  // namespace kv
