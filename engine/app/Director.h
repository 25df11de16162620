#pragma once

#include <cstdint>
#include <memory>

#include "engine/math/Geometry.h"
#include "engine/math/Mat4.h"

namespace engine {

class ActionManager;
class EventDispatcher;
class Renderer;
class Scene;
class Scheduler;
class TextureCache;
class View;

/// Runs the frame loop and owns the engine's global services. It is created on first use, which may be in a
/// static initialiser, and is never destroyed.
class Director {
public:
    static Director* getInstance();

    /// Runs one frame: closures posted to the main thread, actions, per-frame updates, timers, visiting and
    /// drawing the scene, the event "director_after_draw", and draining the release pool. `dt` is the frame
    /// time in seconds. It is replaced by 0 in the first frame, and in the first frame after returning from
    /// the background.
    void mainLoop(float dt);
    /// Runs one frame, using the clock time since the last frame as the frame time.
    void mainLoop();
    /// Marks the start of a frame. Call it before delivering input, so that actions and timers started by the
    /// input also wait for the next frame. mainLoop() calls it if it has not been called yet.
    void beginFrame();

    /// Retains and shows `scene`. The previous scene exits and is cleaned up. The game uses one scene for
    /// its whole run.
    void runWithScene(Scene* scene);
    Scene* getRunningScene() const;

    void setView(View* view);
    /// Returns the view, or null until the application has set one at launch.
    View* getView() const;
    Size getWinSize() const;
    Size getWinSizeInPixels() const;
    Size getVisibleSize() const;
    /// Returns 1: one texture pixel is always one point.
    float getContentScaleFactor() const { return 1; }

    /// Sets the intended time between frames in seconds, 1/60 by default.
    void setAnimationInterval(float seconds);
    float getAnimationInterval() const;
    /// Returns the current frame's delta time in seconds. It does not change during the frame.
    float getDeltaTime() const;
    /// Returns the sum of all frames' delta times so far, in seconds. It is the time that actions and timers
    /// see: it never decreases, and stands still in the background.
    double getTotalTime() const;
    /// Sets the next frame's delta time to 0.
    void setNextDeltaTimeZero();

    /// Suspends frames, and with them timers, actions and posted closures, until startAnimation(). Clocks
    /// keep running.
    void stopAnimation();
    void startAnimation();
    bool isAnimating() const;
    /// Ends the main loop: the host closes after this frame.
    void end();
    bool hasEnded() const;

    Scheduler* getScheduler() const;
    ActionManager* getActionManager() const;
    EventDispatcher* getEventDispatcher() const;
    TextureCache* getTextureCache() const;
    Renderer* getRenderer() const;

    // Model-view and projection stacks, read when a draw command is queued or run.
    void pushMatrix();
    void popMatrix();
    void loadMatrix(const Mat4& modelView);
    const Mat4& getMatrix() const;
    void pushProjection(const Mat4& projection);
    void popProjection();
    const Mat4& getProjection() const;

private:
    Director();
    void drawScene();

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
