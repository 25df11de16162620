#pragma once

#include "engine/app/Application.h"
#include "engine/events/EventDispatcher.h"

namespace engine {

/// Passes the surface, the frames, input and the life cycle from the native methods on to the engine.
///
/// The surface calls and drawFrame() belong to the main thread, which is the one with the GL context. Input
/// may be posted from any thread; the next frame delivers it in order.
class Platform {
public:
    /// The surface exists for the first time, or has a new size. The first call launches the application; its
    /// answer is returned. Sizes are in pixels.
    static bool surfaceChanged(int width, int height);
    /// Returns whether surfaceChanged() has launched the application.
    static bool isLaunched();
    /// What the launch handler makes its view from.
    static Size getSurfaceSize();
    /// The GL context was lost and a new one is current.
    static void contextRecreated();
    /// Delivers posted input and runs one frame; `dt` below 0 takes the time that passed. False once the game
    /// has ended.
    static bool drawFrame(float dt = -1);

    /// Positions are pixels of the surface, y downwards.
    static void postTouch(int id, EventDispatcher::TouchPhase phase, float x, float y);
    static void postKeyReleased(int keyCode);
    static void postAcceleration(const Acceleration& acceleration);

    /// At once, on the main thread: frames stop in the background, so nothing could be posted for them.
    static void enterBackground();
    static void enterForeground();

    // ---- The screen, told before the first surface and whenever it changes

    static void setScreenDensity(float dotsPerInch);
    static float getScreenDensity();
    /// Pixels along each edge that notches and rounded corners take.
    struct Insets {
        float left = 0;
        float bottom = 0;
        float right = 0;
        float top = 0;
    };
    static void setSafeAreaInsets(const Insets& insets);
    static const Insets& getSafeAreaInsets();
};

}  // namespace engine
