#pragma once

#include <span>
#include <string>

#include "host/Options.h"

/// The desktop program's interface to the game library. The program does not link the library: like an app,
/// it calls the Java class EngineRenderer, which documents the contracts.
class GameLibrary {
public:
    enum class TouchPhase { Began, Moved, Ended };

    /// The depth and stencil buffer sizes that the game needs, in bits.
    struct BufferBits {
        int depth = 0;
        int stencil = 0;
    };

    static constexpr int sampleRate = 44100;
    static constexpr int channels = 2;

    /// Starts the Java virtual machine, loads the library, sets its folders and creates the application.
    /// Returns false and prints the reason to standard error if a step fails.
    static bool start(const std::string& dataFolder, const std::string& assets);
    /// Returns the buffer sizes to create the drawing surface with.
    static BufferBits getBufferBits();
    /// Launches the game in the current GL context. Returns whether the game is running. On a surface that is
    /// wider than high, the game is shown upright in the middle.
    static bool launch(int width, int height, const ScreenEdges& edges);
    /// Notifies the game of its surface's new size in pixels.
    static void resize(int width, int height);

    /// Runs one frame, advancing by the real time elapsed. Returns false once the game has ended.
    static bool drawFrame();
    /// Runs one frame, advancing by exactly `seconds`. Returns false once the game has ended.
    static bool stepFrame(float seconds);
    /// Returns false while drawing is suspended, for example in the background.
    static bool isAnimating();
    /// Sends the game to the background, which makes it save its state.
    static void pause();
    /// Brings the game back to the foreground.
    static void resume();

    /// Posts a touch, in pixels from the upper left corner.
    static void touch(int finger, TouchPhase phase, float x, float y);
    /// Posts a release of the back key.
    static void releaseBackKey();
    /// Fills `samples` with the next block of mixed audio. Any thread may call this.
    static void mixAudio(std::span<float> samples);
};
