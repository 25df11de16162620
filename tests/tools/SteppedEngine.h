#pragma once

#include <functional>

#include "engine/base/RefPtr.h"
#include "engine/events/EventDispatcher.h"
#include "engine/scene/Scene.h"
#include "engine/schedule/TaskPool.h"
#include "tests/tools/FakeClock.h"

/// A running engine with an empty scene on a view of 640 x 1136 points. It behaves the same in every run:
/// frames pass only in step(), the clock is a FakeClock and the random generators have a fixed seed. It needs
/// no GPU; add a Picture to see what is drawn.
///
/// Declare it after the members that the nodes of its scene use, so that the nodes are destroyed first.
class SteppedEngine {
public:
    using TouchPhase = engine::EventDispatcher::TouchPhase;
    static constexpr engine::Size viewSize{640, 1136};
    static constexpr float frameSeconds = 1.0f / 60;
    static constexpr int framesPerMinute = 3600;

    SteppedEngine();
    ~SteppedEngine();

    /// Returns the scene that the test adds its nodes to.
    const engine::RefPtr<engine::Scene>& scene() const { return scene_; }
    /// Returns the clock that the engine and the game read.
    FakeClock& clock() { return clock_; }

    /// Runs whole frames of `dt` seconds each. The clock does not move.
    void step(int frames = 1, float dt = frameSeconds);
    /// Runs frames until `isDone` returns true, to wait for the work of another thread. Returns false if that
    /// has not happened after a minute of real time.
    [[nodiscard]] bool stepUntil(const std::function<bool()>& isDone);
    /// Runs frames until the tasks that `queue` has so far are done, and one more for what they have posted.
    /// Returns false if that takes longer than a minute of real time.
    [[nodiscard]] bool finishTasks(engine::TaskPool::Queue queue);

    /// Sends one phase of a touch of the finger `id`.
    void touch(TouchPhase phase, engine::Vec2 worldPoint, int id = 0);
    /// Puts a finger down and lifts it again, with no frame between.
    void tap(engine::Vec2 worldPoint);

    /// Runs `scene` in place of the current one, without stepping.
    void replaceScene(engine::Scene* scene);
    /// Cancels all touches, replaces the scene with an empty one and steps a frame. This destroys every node
    /// that the test does not retain itself.
    void clear();

    /// Is called after each frame, with the milliseconds of processor time that this thread has spent on it
    /// and on the touches before it.
    std::function<void(double milliseconds)> onFrameEnd;

private:
    FakeClock clock_;
    engine::RefPtr<engine::Scene> scene_;
    double touchMilliseconds_ = 0;
};
