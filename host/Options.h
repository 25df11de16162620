#pragma once

#include <optional>
#include <string>
#include <vector>

/// A tap at a given time. The position is in pixels from the upper left corner of the surface.
struct ScriptedTap {
    float x = 0;
    float y = 0;
    float seconds = 0;
};

struct ScriptedShot {
    float seconds = 0;
    std::string file;
};

/// The command-line options.
struct Options {
    int width = 0;
    int height = 0;
    /// Whether to run without a window, in steps of 1/60 second and as fast as possible.
    bool offscreen = false;
    /// The time after which the game exits, or 0 if no limit was given.
    float seconds = 0;
    /// The folder that stores settings and progress.
    std::string dataFolder;
    /// The folder or zip archive that stands in for the app's packaged assets.
    std::string assets;
    std::vector<ScriptedTap> taps;
    std::vector<ScriptedShot> shots;

    static const char* const help;

    /// Parses the command line. Prints a message to standard error and returns nullopt if an option is
    /// unknown or malformed.
    static std::optional<Options> parse(int count, char** arguments);
};
