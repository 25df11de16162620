#pragma once

#include <spdlog/logger.h>

namespace torvex {

/// Returns the logger to which the SDK's services write: "torvex" in "log.json". Its lines reach the platform
/// log. After setLogMode(false), which the game calls at its start, only errors do. Any thread may log, and
/// the logger lives until the process ends.
spdlog::logger& sdkLog();

}  // namespace torvex
