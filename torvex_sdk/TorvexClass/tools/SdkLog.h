#pragma once

#include <string>
#include <utility>

#include <fmt/format.h>
#include <spdlog/logger.h>

#include "engine/base/LogOnce.h"

namespace torvex {

/// Returns the logger to which the SDK's services write: "torvex" in "log.json". Its lines reach the platform
/// log. After setLogMode(false), which the game calls at its start, only errors do. Any thread may log, and
/// the logger lives until the process ends.
spdlog::logger& sdkLog();

/// Logs an error unless the same line has been logged before. Use it for what goes wrong again and again with
/// the same cause: a mistake in a settings file, or a server that refuses every request. Any thread may call
/// it.
template <typename... Arguments>
void logErrorOnce(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    const std::string line = fmt::format(format, std::forward<Arguments>(arguments)...);
    if (engine::isNewLogLine(line))
        sdkLog().error(line);
}

}  // namespace torvex
