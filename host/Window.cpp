/*
 * Runs the game in an SDL window with an OpenGL ES 2 context. play() opens the window, launches
 * the game at the size of its drawing surface and then loops: events, scripted input, a frame,
 * screenshots, swap. Mouse, touchscreen and script all end in GameLibrary::touch(), kept apart by
 * their finger ids. isAvailable() must have succeeded before, since it initializes SDL's video
 * subsystem, which open() uses.
 */
#include "host/Window.h"

#include <SDL.h>

#include <cstdio>

#include "host/Picture.h"
#include "host/Script.h"

using TouchPhase = GameLibrary::TouchPhase;

namespace {

constexpr int defaultWidth = 540;
constexpr int defaultHeight = 960;
constexpr int mouseFinger = 0;
constexpr int firstRealFinger = 1;
constexpr double frameSeconds = 1.0 / 60;

}  // namespace

bool Window::isAvailable() {
    if (!SDL_getenv("DISPLAY") && !SDL_getenv("WAYLAND_DISPLAY"))
        return false;
    // The variable may name a display that is gone. SDL would then choose a video driver that shows nothing.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

// Either pointer is null if open() failed or never ran. The context goes before the window it
// draws to.
Window::~Window() {
    if (context_)
        SDL_GL_DeleteContext(context_);
    if (window_)
        SDL_DestroyWindow(window_);
}

bool Window::open() {
    // SDL applies these attributes when it creates the window and the context, so they must be set
    // first.
    const GameLibrary::BufferBits bits = GameLibrary::getBufferBits();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, bits.depth);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, bits.stencil);

    const int width = options_.width ? options_.width : defaultWidth;
    const int height = options_.height ? options_.height : defaultHeight;
    window_ = SDL_CreateWindow("Brisvale", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    // This covers both failures, because without a window the context stays null.
    if (!context_) {
        std::fprintf(stderr, "Window: %s\n", SDL_GetError());
        return false;
    }
    SDL_GL_SetSwapInterval(1);
    return true;
}

int Window::play() {
    if (!open())
        return 1;
    SDL_GL_GetDrawableSize(window_, &width_, &height_);
    int windowWidth = 0;
    SDL_GetWindowSize(window_, &windowWidth, nullptr);
    // Mouse positions come in window units but the game counts pixels. A window 540 units wide
    // with a surface of 1080 pixels gives 2.
    pixelScale_ = static_cast<float>(width_) / static_cast<float>(windowWidth);
    // The launch follows open(), which has made the GL context current on this thread.
    if (!GameLibrary::launch(width_, height_, options_.edges))
        return 1;

    Script script(options_);
    const double ticks = static_cast<double>(SDL_GetPerformanceFrequency());
    const uint64_t start = SDL_GetPerformanceCounter();
    for (;;) {
        const uint64_t frameStart = SDL_GetPerformanceCounter();
        const float seconds = static_cast<float>(static_cast<double>(frameStart - start) / ticks);
        textEntry_.update();
        SDL_Event event;
        bool closed = false;
        // Closing stops the polling, but the current frame still runs and its due screenshots are
        // saved before the loop ends.
        while (!closed && SDL_PollEvent(&event))
            closed = !handle(event);
        script.advance(seconds);
        const bool playing = GameLibrary::drawFrame();
        // The edges go over the finished frame. Both they and the screenshots need the back buffer
        // before the swap, which leaves its contents undefined.
        drawScreenEdges(options_.edges, width_, height_);
        for (const std::string& file : script.takeShots(seconds))
            savePicture(file, width_, height_);
        // In a window, a limit of 0 means none, so it must not be compared with the time.
        if (closed || !playing || (script.endsAfter() > 0 && seconds >= script.endsAfter()))
            break;
        // The wait below ends at the next event, which stays queued for SDL_PollEvent because no
        // event is passed in. The timeout of 100 ms keeps scripted input and the time limit going
        // meanwhile.
        if (!GameLibrary::isAnimating()) {
            // Nothing was drawn, so keep showing the last frame until the user returns.
            SDL_WaitEventTimeout(nullptr, 100);
            continue;
        }
        SDL_GL_SwapWindow(window_);

        // Limit the frame rate, in case the display refreshes faster than the game or the driver
        // ignores vsync.
        const double spent = static_cast<double>(SDL_GetPerformanceCounter() - frameStart) / ticks;
        // A frame that took 5 ms has about 11.7 ms left, which is cut to a delay of 11. With less
        // than 2 ms left there is no delay, since SDL_Delay may sleep longer than asked.
        if (spent < frameSeconds - 0.002)
            SDL_Delay(static_cast<uint32_t>((frameSeconds - spent) * 1000));
    }
    // Pause before exiting, as a phone does, so that the game saves its state.
    GameLibrary::pause();
    return 0;
}

// Text entry sees each event first, and what it consumes does not reach the game.
bool Window::handle(const SDL_Event& event) {
    if (textEntry_.handle(event))
        return true;
    switch (event.type) {
        case SDL_QUIT:
            return false;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // SDL can also report a touchscreen finger as a mouse. Those events are skipped, or
            // one finger would touch twice.
            if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID) {
                mouseDown_ = event.type == SDL_MOUSEBUTTONDOWN;
                // Capturing the mouse delivers the release even outside the window, so the touch
                // does not stay down.
                SDL_CaptureMouse(mouseDown_ ? SDL_TRUE : SDL_FALSE);
                postMouse(mouseDown_ ? TouchPhase::Began : TouchPhase::Ended, event.button.x, event.button.y);
            }
            return true;
        case SDL_MOUSEMOTION:
            // The game knows touches but no hovering pointer, so movement counts only while the
            // button is down.
            if (mouseDown_)
                postMouse(TouchPhase::Moved, event.motion.x, event.motion.y);
            return true;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                                     : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                                  : TouchPhase::Moved;
            // SDL gives finger positions as fractions of the window, hence the surface size as
            // factor instead of pixelScale_. The remainder keeps ids below those of the script:
            // finger 130 becomes 1 + 2 = 3.
            GameLibrary::touch(firstRealFinger + static_cast<int>(event.tfinger.fingerId % 64), phase,
                               event.tfinger.x * static_cast<float>(width_),
                               event.tfinger.y * static_cast<float>(height_));
            return true;
        }
        case SDL_KEYUP:
            if (event.key.keysym.sym == SDLK_ESCAPE)
                GameLibrary::releaseBackKey();
            return true;
        case SDL_WINDOWEVENT:
            handleWindow(event.window.event);
            return true;
        default:
            return true;
    }
}

void Window::handleWindow(int event) {
    switch (event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            SDL_GL_GetDrawableSize(window_, &width_, &height_);
            GameLibrary::resize(width_, height_);
            break;
        // One user action can send several of these events, so pause() and resume() may be called
        // repeatedly in a row.
        case SDL_WINDOWEVENT_FOCUS_LOST:
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED:
            GameLibrary::pause();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED:
            GameLibrary::resume();
            break;
    }
}

void Window::postMouse(TouchPhase phase, int x, int y) {
    GameLibrary::touch(mouseFinger, phase, static_cast<float>(x) * pixelScale_,
                       static_cast<float>(y) * pixelScale_);
}
