#pragma once

#include <string>

namespace engine {

/// Writes a line to the engine log as log() does, unless the same line has been written before. Use it where
/// the game may ask again and again for a file that cannot be used. Any thread may call it.
[[gnu::format(printf, 1, 2)]] void logOnce(const char* format, ...);

/// Returns whether the line is new to logOnce(), which then knows it. For lines that go through another
/// logger.
bool isNewLogLine(const std::string& line);

}  // namespace engine
