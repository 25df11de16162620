#pragma once

namespace engine {

/// Writes a line to the engine log as log() does, unless the same line has been written before. Use it where
/// the game may ask again and again for a file that cannot be used. Any thread may call it.
[[gnu::format(printf, 1, 2)]] void logOnce(const char* format, ...);

}  // namespace engine
