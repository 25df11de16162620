#pragma once

#include "engine/app/Application.h"
#include "engine/events/EventDispatcher.h"

namespace engine {

/// Forwards surface changes, frames, input and life cycle events from the native methods to the engine.
///
/// The surface functions and drawFrame() must be called on the main thread, which is the one with the GL
/// context. Input may be posted from any thread; the next frame delivers it in order.
class Platform {
public:
    /// Reports the size in pixels of a new or resized surface. The first surface that is not empty launches
    /// the application. Returns false if that fails, and true otherwise.
    static bool surfaceChanged(int width, int height);
    /// Returns whether surfaceChanged() has been called. The surface may still be empty.
    static bool hasSurface();
    /// Returns whether surfaceChanged() has launched the application.
    static bool isLaunched();
    /// Returns the surface size in pixels, from which the application creates its view at launch.
    static Size getSurfaceSize();
    /// Notifies the renderer that the GL context was lost and a new one is current.
    static void contextRecreated();
    /// Delivers posted input and runs one frame. A negative `dt` means the clock time since the last frame.
    /// Returns false once the game has ended.
    static bool drawFrame(float dt = -1);

    /// Queues a touch event. The position is in surface pixels, with y pointing down.
    static void postTouch(int id, EventDispatcher::TouchPhase phase, float x, float y);
    static void postKeyReleased(int keyCode);
    static void postAcceleration(const Acceleration& acceleration);

    /// Notify the application immediately, and must be called on the main thread. They cannot be posted like
    /// input, because no frames run in the background.
    static void enterBackground();
    static void enterForeground();

    // ---- Screen properties. The app sets them on the main thread, before it reports the surface's size.

    static void setScreenDensity(float dotsPerInch);
    static float getScreenDensity();
    /// The pixels at each edge of the surface that notches, rounded corners and the phone's bars cover.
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
