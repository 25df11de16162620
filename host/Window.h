#pragma once

#include "host/GameLibrary.h"
#include "host/KeyboardEntry.h"
#include "host/Options.h"

struct SDL_Window;
union SDL_Event;

/// A desktop window that runs the game. Mouse and touchscreen input become touches, and Escape is the back
/// key. Hiding the window or taking its focus away sends the game to the background.
class Window {
public:
    /// Returns whether a display is available to open a window on.
    static bool isAvailable();

    explicit Window(const Options& options) : options_(options) {}
    ~Window();

    /// Runs the game until it ends or the user closes the window. Returns the process's exit code.
    int play();

private:
    bool open();
    /// Handles one event. Returns false if the user closed the window.
    bool handle(const SDL_Event& event);
    void handleWindow(int windowEvent);
    void postMouse(GameLibrary::TouchPhase phase, int x, int y);

    const Options& options_;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    KeyboardEntry textEntry_;
    // The size of the drawing surface in pixels.
    int width_ = 0;
    int height_ = 0;
    // The number of surface pixels per unit of window coordinates.
    float pixelScale_ = 1;
    bool mouseDown_ = false;
};
