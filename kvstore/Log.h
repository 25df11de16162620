#pragma once

#include <string_view>

namespace kv {

enum class LogLevel { Info, Warning, Error, None };

/// Sets the lowest level that is logged. Messages below it are dropped.
void setLogLevel(LogLevel level);

/// Receives the messages that are not dropped, on the thread that logs them.
using LogSink = void (*)(LogLevel level, std::string_view message);
/// Sends messages to `sink` from now on. Null restores the default, which writes to standard error.
void setLogSink(LogSink sink);

/// Hands `message` to the sink, unless its level is too low.
void log(LogLevel level, std::string_view message);

}  // namespace kv
