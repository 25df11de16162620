#pragma once

#include <span>
#include <string>

/// The product's library as the desktop program sees it. Every operation calls the Java class EngineRenderer,
/// as an app does; the contracts are written there. The program does not link the library.
class GameLibrary {
public:
    enum class TouchPhase { Began, Moved, Ended };

    /// The sizes, in bits, of the buffers that the game wants beside the colours.
    struct BufferBits {
        int depth = 0;
        int stencil = 0;
    };

    static constexpr int sampleRate = 44100;
    static constexpr int channels = 2;

    /// Starts the virtual machine, loads the library, gives it its folders and creates the application.
    /// Returns false if a step fails, which is then described on standard error.
    static bool start(const std::string& dataFolder, const std::string& assets);
    /// Returns what the drawing surface is to be created with.
    static BufferBits getBufferBits();
    /// Launches the game in the GL context that is current. Returns whether it runs.
    static bool launch(int width, int height);
    /// Tells the game the new size of its surface in pixels.
    static void resize(int width, int height);

    /// Runs a frame of the time that has passed. Returns false once the game has ended.
    static bool drawFrame();
    /// Runs a frame of exactly `seconds`. Returns false once the game has ended.
    static bool stepFrame(float seconds);
    /// Returns false while frames draw nothing, as in the background.
    static bool isAnimating();
    /// Sends the game to the background, where it saves what it holds.
    static void pause();
    /// Brings the game back to the foreground.
    static void resume();

    /// Posts a touch, in pixels from the upper left corner.
    static void touch(int finger, TouchPhase phase, float x, float y);
    /// Posts a release of the back key.
    static void releaseBackKey();
    /// Fills `samples` with the next part of the sound. Any thread may call this.
    static void mixAudio(std::span<float> samples);
};
