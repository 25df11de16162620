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

/// Runs the frame loop and holds the services that there are once. Built on first use, also from static
/// initialisers, and never destroyed.
class Director {
public:
    static Director* getInstance();

    /// One frame: closures posted to the main thread, actions, per-frame updates, timers, visit and draw, the
    /// event "director_after_draw", the release pool. `dt` is the frame time in seconds; the first frame, and
    /// the first after a return from the background, take 0.
    void mainLoop(float dt);
    /// The same with the time that the clock tells since the last call.
    void mainLoop();
    /// For whoever delivers input: called before it, so that what the input starts waits for the next frame
    /// as well. The main loop calls it otherwise.
    void beginFrame();

    /// Shows `scene`; the previous one leaves. The game has one scene for the whole run.
    void runWithScene(Scene* scene);
    Scene* getRunningScene() const;

    void setView(View* view);
    /// Null until the launch handler made one.
    View* getView() const;
    Size getWinSize() const;
    Size getWinSizeInPixels() const;
    Size getVisibleSize() const;
    /// Always 1: one picture pixel is one point.
    float getContentScaleFactor() const { return 1; }

    /// Seconds between two frames, 1/60 at first.
    void setAnimationInterval(float seconds);
    float getAnimationInterval() const;
    /// Seconds of the current frame, constant within it.
    float getDeltaTime() const;
    /// The next frame counts as 0 seconds.
    void setNextDeltaTimeZero();

    /// Frames, timers, actions and posted closures stand still until startAnimation(); clocks go on.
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
