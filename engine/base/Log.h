#pragma once

namespace engine {

/// Writes one line to the engine log (printf style); the line break is added.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Writes one line to the platform log under `tag`. Priorities are Android's: 2 verbose to 7 fatal.
[[gnu::format(printf, 3, 4)]] void platformLog(int priority, const char* tag, const char* format, ...);

/// A function that receives log lines. The default writes to standard error; tests and hosts
/// install their own.
using LogSink = void (*)(int priority, const char* tag, const char* line);
/// Installs `sink` and returns the previous one. Passing null restores the default.
LogSink setLogSink(LogSink sink);

/// Logs a failed assertion and returns; it does not abort.
void reportFailedAssertion(const char* condition, const char* file, const char* function, int line);

}  // namespace engine

/// Logs a failed condition with its source location and continues. Use it for mistakes that a
/// caller can make.
#define ENGINE_ASSERT(condition) \
    ((condition) ? (void)0 : ::engine::reportFailedAssertion(#condition, __FILE__, __func__, __LINE__))
