#pragma once

namespace engine {

/// Writes one line to the engine log (printf style); the line break is added.
[[gnu::format(printf, 1, 2)]] void log(const char* format, ...);

/// Writes one line to the platform log under `tag`. Priorities are Android's: 2 verbose to 7 fatal.
[[gnu::format(printf, 3, 4)]] void platformLog(int priority, const char* tag, const char* format, ...);

/// Where log lines go. The default writes to standard error; a test or a host installs its own.
using LogSink = void (*)(int priority, const char* tag, const char* line);
/// Returns the previous sink. Null restores the default.
LogSink setLogSink(LogSink sink);

/// Reports a failed assertion; the program goes on.
void reportFailedAssertion(const char* condition, const char* file, const char* function, int line);

}  // namespace engine

/// Logs a failed condition with its place and goes on: for states that a caller can bring about.
#define ENGINE_ASSERT(condition) \
    ((condition) ? (void)0 : ::engine::reportFailedAssertion(#condition, __FILE__, __func__, __LINE__))
