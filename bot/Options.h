#pragma once

#include <optional>
#include <span>

#include "Classes/board/level/LevelFormat.h"

namespace bot {

enum class Mode { Play, Monkey, Measure };

/// The command-line options.
struct Options {
    int firstLevel = 1;
    int lastLevel = level_format::levelCount;
    /// The type of one level set, or 0 for all.
    int set = 0;
    /// The seed of the first try. Each further try has the next one.
    unsigned seed = 1;
    int tries = 5;
    /// The most levels that one process plays.
    int batch = 20;
    Mode mode = Mode::Play;
    bool handMadeOnly = false;
    /// Whether the monkey's game runs with the whole SDK, which needs servers.
    bool services = false;
    /// Whether ./playtest has chosen the build with the sanitizers.
    bool sanitize = false;

    /// Prints a message to standard error and returns nullopt if an option is unknown or malformed.
    static std::optional<Options> parse(std::span<const char* const> arguments);
};

}  // namespace bot
