#pragma once

#include "host/GameLibrary.h"
#include "host/KeyboardEntry.h"
#include "host/Options.h"

struct SDL_Window;
union SDL_Event;

/// A desktop window that plays the game: mouse and fingers touch, Escape is the back key, and a window out of
/// sight is an app in the background.
class Window {
public:
    /// Whether this machine can show a window now.
    static bool isAvailable();

    explicit Window(const Options& options) : options_(options) {}
    ~Window();

    /// Plays until the game or the player ends it. Returns the process's exit code.
    int play();

private:
    bool open();
    /// False when the player closes the window.
    bool handle(const SDL_Event& event);
    void handleWindow(int windowEvent);
    void postMouse(GameLibrary::TouchPhase phase, int x, int y);

    const Options& options_;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    KeyboardEntry textEntry_;
    // The drawing surface in pixels.
    int width_ = 0;
    int height_ = 0;
    // Pixels of the drawing surface for one unit of the window's own coordinates.
    float pixelScale_ = 1;
    bool mouseDown_ = false;
};
