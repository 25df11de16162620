#include "tests/tools/SteppedEngine.h"

#include <chrono>
#include <cstdlib>
#include <memory>
#include <thread>
#include <utility>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/math/Random.h"
#include "tests/tools/ThreadTime.h"

using namespace std::chrono_literals;

namespace {

constexpr unsigned randomSeed = 1;
/// Long enough for a machine under heavy load, and shorter than CTest's time-out.
constexpr auto patience = 1min;

engine::Director& director() {
    return *engine::Director::getInstance();
}

}  // namespace

SteppedEngine::SteppedEngine() {
    engine::seedRandom(randomSeed);
    std::srand(randomSeed);
    director().setView(engine::View::create(viewSize));
    // The first frame of a process has a delta time of zero. Running such a frame here gives all of the
    // test's own frames their full duration, whether or not another test ran before.
    director().setNextDeltaTimeZero();
    clear();
}

SteppedEngine::~SteppedEngine() {
    clear();
    director().setView(nullptr);
}

void SteppedEngine::step(int frames, float dt) {
    for (int i = 0; i < frames; i++) {
        const double start = getThreadMilliseconds();
        director().mainLoop(dt);
        const double spent = getThreadMilliseconds() - start + std::exchange(touchMilliseconds_, 0);
        if (onFrameEnd)
            onFrameEnd(spent);
    }
}

bool SteppedEngine::stepUntil(const std::function<bool()>& isDone) {
    const auto deadline = std::chrono::steady_clock::now() + patience;
    while (!isDone()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(1ms);
        step();
    }
    return true;
}

bool SteppedEngine::finishTasks(engine::TaskPool::Queue queue) {
    const auto done = std::make_shared<bool>(false);
    engine::TaskPool::getInstance()->enqueue(
        queue, [] {}, [done] { *done = true; });
    const bool finished = stepUntil([&done] { return *done; });
    step();
    return finished;
}

void SteppedEngine::touch(TouchPhase phase, engine::Vec2 worldPoint, int id) {
    const double start = getThreadMilliseconds();
    director().getEventDispatcher()->dispatchTouch(id, phase, worldPoint);
    touchMilliseconds_ += getThreadMilliseconds() - start;
}

void SteppedEngine::tap(engine::Vec2 worldPoint) {
    touch(TouchPhase::Began, worldPoint);
    touch(TouchPhase::Ended, worldPoint);
}

void SteppedEngine::replaceScene(engine::Scene* scene) {
    director().runWithScene(scene);
    scene_ = scene;
}

void SteppedEngine::clear() {
    director().getEventDispatcher()->cancelAllTouches();
    replaceScene(engine::Scene::create());
    director().startAnimation();
    step();
}
