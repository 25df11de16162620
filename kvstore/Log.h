#pragma once

#include <string_view>

namespace kv {

enum class LogLevel { Info, Warning, Error, None };

/// Messages below `level` are dropped.
void setLogLevel(LogLevel level);

void log(LogLevel level, std::string_view message);

}  // namespace kv
