#pragma once

#include <optional>
#include <string>
#include <vector>

/// A tap at a moment of the game, in pixels of the picture from its upper left corner.
struct ScriptedTap {
    float x = 0;
    float y = 0;
    float seconds = 0;
};

struct ScriptedShot {
    float seconds = 0;
    std::string file;
};

/// What the command line asks for.
struct Options {
    int width = 0;
    int height = 0;
    /// Without a window, in steps of 1/60 second, as fast as it goes.
    bool offscreen = false;
    /// Ends by itself after this time; 0 plays on.
    float seconds = 0;
    /// Where settings and progress are kept.
    std::string dataFolder;
    /// The folder or zip archive that stands for the app's packaged assets.
    std::string assets;
    std::vector<ScriptedTap> taps;
    std::vector<ScriptedShot> shots;

    static const char* const help;

    /// Nothing, with a message on standard error, when an option is unknown or malformed.
    static std::optional<Options> parse(int count, char** arguments);
};
