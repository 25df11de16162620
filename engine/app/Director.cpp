/*
 * Runs the frame loop on one State object, which holds the services, view, running scene, timing
 * and two matrix stacks. A frame passes from mainLoop() through posted closures, actions and the
 * scheduler to drawScene(), and ends by draining the release pool. Callbacks in a frame may
 * replace the scene, stop the animation or end the loop, so these only swap a reference or set a
 * flag that the next mainLoop() call checks.
 */
#include "engine/app/Director.h"

#include <algorithm>
#include <vector>

#include "engine/actions/ActionManager.h"
#include "engine/app/View.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/ReleasePool.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/TextureCache.h"

namespace engine {

struct Director::State {
    Scheduler scheduler;
    ActionManager actionManager;
    EventDispatcher eventDispatcher;
    // Created on first use, because both may need the director.
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<TextureCache> textureCache;

    RefPtr<View> view;
    RefPtr<Scene> scene;

    float interval = 1.0f / 60;
    float deltaTime = 0;
    double totalTime = 0;
    int64_t lastFrameMicroseconds = 0;
    // Starts as true, so that the first frame has a delta time of 0.
    bool nextDeltaTimeZero = true;
    bool frameBegun = false;
    bool inMainLoop = false;
    bool animating = true;
    bool ended = false;

    // Both stacks start with one matrix that is never popped, so back() is always valid.
    std::vector<Mat4> modelViews{Mat4::identity};
    std::vector<Mat4> projections{Mat4::identity};
};

Director::Director() : state_(std::make_unique<State>()) {}

Director* Director::getInstance() {
    // C++ initialises a local static only once even if threads race here, so they all get the same
    // director.
    static Director* const director = new Director();
    return director;
}

// ---- Frames

void Director::beginFrame() {
    // The platform may already have begun this frame before delivering input. The second call,
    // from mainLoop(), then does nothing.
    if (std::exchange(state_->frameBegun, true))
        return;
    state_->scheduler.beginFrame();
    state_->actionManager.beginFrame();
}

void Director::mainLoop() {
    // Before the first frame the last time is 0, so `passed` is the clock's whole reading.
    // nextDeltaTimeZero, which starts as true, discards it.
    const int64_t passed = Clock::current().steadyMicroseconds() - state_->lastFrameMicroseconds;
    mainLoop(static_cast<float>(static_cast<double>(passed) / 1e6));
}

void Director::mainLoop(float dt) {
    // Recorded before the early return, so that calls which run no frame still move the reference
    // time.
    state_->lastFrameMicroseconds = Clock::current().steadyMicroseconds();
    // inMainLoop stops a callback from running a frame inside the current one.
    if (!state_->animating || state_->ended || state_->inMainLoop)
        return;
    state_->inMainLoop = true;
    // The exchange uses up the flag, so it affects one frame only. A negative dt counts as 0,
    // which keeps the total time from running backwards.
    state_->deltaTime = std::exchange(state_->nextDeltaTimeZero, false) ? 0 : std::max(dt, 0.0f);
    state_->totalTime += state_->deltaTime;

    beginFrame();
    state_->scheduler.runPostedClosures();
    state_->actionManager.update(state_->deltaTime);
    state_->scheduler.update(state_->deltaTime);
    // Cleared only after the updates, so a beginFrame() call from a closure or timer has no
    // effect.
    state_->frameBegun = false;
    drawScene();
    // Comes last, so that pooled objects survive until the scene is drawn and the after-draw event
    // is dispatched.
    ReleasePool::instance().drain();

    state_->inMainLoop = false;
}

void Director::drawScene() {
    Renderer* const renderer = getRenderer();
    renderer->beginFrame();
    if (state_->view)
        state_->view->setViewport();
    renderer->clear({0, 0, 0, 1});

    // The local reference keeps the scene alive even if it is replaced while it is being visited
    // or rendered.
    if (const RefPtr<Scene> scene = state_->scene) {
        Camera* const camera = scene->getDefaultCamera();
        // Sets the camera up again after the view's size has changed, before its matrix is used.
        if (camera->getContentSize() != getWinSize())
            camera->init(getWinSize());
        // Must stay on the stack until render() returns, because commands may read the projection
        // when they run.
        pushProjection(camera->getViewProjectionMatrix());
        scene->visit(renderer, Mat4::identity, 0);
        renderer->render();
        popProjection();
    }

    static const std::string afterDraw = "director_after_draw";
    state_->eventDispatcher.dispatchCustomEvent(afterDraw);
}

void Director::setAnimationInterval(float seconds) {
    // Rejects 0, negative numbers and NaN, and keeps the previous interval.
    if (seconds > 0)
        state_->interval = seconds;
}

float Director::getAnimationInterval() const {
    return state_->interval;
}

float Director::getDeltaTime() const {
    return state_->deltaTime;
}

double Director::getTotalTime() const {
    return state_->totalTime;
}

void Director::setNextDeltaTimeZero() {
    state_->nextDeltaTimeZero = true;
}

void Director::stopAnimation() {
    state_->animating = false;
}

void Director::startAnimation() {
    // Resetting the clock while already running would cut time from the next frame.
    if (std::exchange(state_->animating, true))
        return;
    // The time spent stopped does not count towards the next frame.
    state_->lastFrameMicroseconds = Clock::current().steadyMicroseconds();
}

bool Director::isAnimating() const {
    return state_->animating;
}

void Director::end() {
    // A frame in progress still completes. Later mainLoop() calls return early.
    state_->ended = true;
}

bool Director::hasEnded() const {
    return state_->ended;
}

// ---- Scene and view

void Director::runWithScene(Scene* scene) {
    if (!scene) {
        log("Director: null is no scene to run");
        return;
    }
    // Without this check, the running scene would exit, be cleaned up and then be entered again.
    if (state_->scene == scene)
        return;
    // The new scene is installed before the old one exits, so getRunningScene() already returns it
    // in onExit(). `previous` keeps the old scene alive through cleanup().
    const RefPtr<Scene> previous = std::exchange(state_->scene, RefPtr<Scene>(scene));
    if (previous) {
        previous->onExit();
        previous->cleanup();
    }
    // The previous scene's onExit() or cleanup() may have started yet another scene.
    if (state_->scene == scene && !scene->isRunning())
        scene->onEnter();
}

Scene* Director::getRunningScene() const {
    return state_->scene.get();
}

void Director::setView(View* view) {
    state_->view = view;
}

View* Director::getView() const {
    return state_->view.get();
}

Size Director::getWinSize() const {
    return getVisibleSize();
}

Size Director::getWinSizeInPixels() const {
    return getWinSize() * getContentScaleFactor();
}

Size Director::getVisibleSize() const {
    // Without a view, the window sizes derived from this are also those of a default Size.
    return state_->view ? state_->view->getVisibleSize() : Size();
}

// ---- Services

Scheduler* Director::getScheduler() const {
    return &state_->scheduler;
}

ActionManager* Director::getActionManager() const {
    return &state_->actionManager;
}

EventDispatcher* Director::getEventDispatcher() const {
    return &state_->eventDispatcher;
}

TextureCache* Director::getTextureCache() const {
    // A const method can create the cache because the constness of state_ does not extend to the
    // object it points to.
    if (!state_->textureCache)
        state_->textureCache = std::make_unique<TextureCache>();
    return state_->textureCache.get();
}

Renderer* Director::getRenderer() const {
    if (!state_->renderer)
        state_->renderer = std::make_unique<Renderer>();
    return state_->renderer.get();
}

// ---- Matrices

void Director::pushMatrix() {
    // Duplicates the top, so that loadMatrix() can replace the new level and popMatrix() brings
    // back the old one.
    state_->modelViews.push_back(Mat4(state_->modelViews.back()));
}

void Director::popMatrix() {
    // An unmatched pop is ignored, since it would leave nothing for getMatrix() to return.
    if (state_->modelViews.size() > 1)
        state_->modelViews.pop_back();
}

void Director::loadMatrix(const Mat4& modelView) {
    state_->modelViews.back() = modelView;
}

const Mat4& Director::getMatrix() const {
    return state_->modelViews.back();
}

void Director::pushProjection(const Mat4& projection) {
    state_->projections.push_back(projection);
}

void Director::popProjection() {
    if (state_->projections.size() > 1)
        state_->projections.pop_back();
}

const Mat4& Director::getProjection() const {
    return state_->projections.back();
}

}  // namespace engine
