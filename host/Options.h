#pragma once

#include <optional>
#include <string>
#include <vector>

/// A finger that goes down, moves in a straight line and is lifted. A tap is one that does not move.
/// Positions are in pixels from the upper left corner of the surface.
struct ScriptedTouch {
    float fromX = 0;
    float fromY = 0;
    float toX = 0;
    float toY = 0;
    float seconds = 0;
    /// How long the finger stays down.
    float duration = 0;
};

struct ScriptedShot {
    float seconds = 0;
    std::string file;
};

/// The pixels at the edges of a phone's screen that the game cannot rely on.
struct ScreenEdges {
    /// What the camera covers.
    float notch = 0;
    /// What the bar covers from which the player swipes to the home screen.
    float gestureBar = 0;
};

/// The command-line options.
struct Options {
    int width = 0;
    int height = 0;
    ScreenEdges edges;
    /// Whether to run without a window, in steps of 1/60 second and as fast as possible.
    bool offscreen = false;
    /// The time after which the game exits, or 0 if no limit was given.
    float seconds = 0;
    /// The folder that stores settings and progress.
    std::string dataFolder;
    /// The folder or zip archive that stands in for the app's packaged assets.
    std::string assets;
    /// The level that the player has reached in a temporary data folder, or 0 to use `dataFolder`.
    int level = 0;
    /// The level set of that player.
    int levelSet = 0;
    /// The seed of the game's random numbers, if they are to be the same in every run.
    std::optional<unsigned> seed;
    std::vector<ScriptedTouch> touches;
    /// The times at which the back key is pressed.
    std::vector<float> backKeys;
    std::vector<ScriptedShot> shots;

    /// Parses the command line. Prints a message to standard error and returns nullopt if an option is
    /// unknown or malformed.
    static std::optional<Options> parse(int count, char** arguments);
};
