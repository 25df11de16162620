/*
 * Connects the native callbacks to the engine through one shared State. Touches, keys and
 * acceleration become closures in a queue, which drawFrame() empties on its own thread before it
 * runs the frame. Surface and life cycle calls act immediately instead. The application hears of
 * background and foreground changes only once it has been launched by the first surface that is
 * not empty.
 */
#include "engine/app/Platform.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/events/Event.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

struct State {
    // Guards `input`. The other fields, apart from the atomic `launched`, must stay on the main
    // thread.
    std::mutex mutex;
    std::vector<std::function<void()>> input;
    Size surface;
    bool hasSurface = false;
    float density = 160;
    Platform::Insets insets;
    std::atomic<bool> launched = false;
    bool inBackground = false;
};

State& state() {
    // Never deleted, so a thread that still posts input during exit finds a valid queue.
    static State* const instance = new State;
    return *instance;
}

void post(std::function<void()> input) {
    const std::lock_guard lock(state().mutex);
    state().input.push_back(std::move(input));
}

void deliverInput() {
    std::vector<std::function<void()>> input;
    {
        const std::lock_guard lock(state().mutex);
        // Takes the whole queue under the lock and runs it outside. A closure that posts more
        // input would otherwise deadlock on the mutex; its input now waits for the next delivery.
        input.swap(state().input);
    }
    for (const std::function<void()>& deliver : input)
        deliver();
}

}  // namespace

bool Platform::surfaceChanged(int width, int height) {
    state().surface = Size(float(width), float(height));
    state().hasSurface = true;
    // The view gets the new size first, so that applicationSurfaceChanged() can already work with
    // it.
    if (View* const view = Director::getInstance()->getView())
        view->setFrameSize(state().surface);
    // An empty surface is recorded but launches nothing. It is not a failure, so the result is
    // true.
    if (width <= 0 || height <= 0)
        return true;
    if (state().launched) {
        Application::getInstance()->applicationSurfaceChanged();
        return true;
    }

    // Set before the call, so isLaunched() is already true inside it, and a launch that fails is
    // not tried again.
    state().launched = true;
    const bool started = Application::getInstance()->applicationDidFinishLaunching();
    // The app may have been paused while its surface was still being created.
    if (state().inBackground)
        Application::getInstance()->enterBackground();
    return started;
}

bool Platform::hasSurface() {
    return state().hasSurface;
}

bool Platform::isLaunched() {
    return state().launched;
}

Size Platform::getSurfaceSize() {
    return state().surface;
}

void Platform::contextRecreated() {
    Director::getInstance()->getRenderer()->handleContextLost();
}

bool Platform::drawFrame(float dt) {
    Director* const director = Director::getInstance();
    // While the animation is stopped, input stays queued until it resumes, and mainLoop() below
    // returns without running a frame.
    if (director->isAnimating()) {
        director->beginFrame();
        deliverInput();
    }
    if (dt < 0)
        director->mainLoop();
    else
        director->mainLoop(dt);
    return !director->hasEnded();
}

void Platform::postTouch(int id, EventDispatcher::TouchPhase phase, float x, float y) {
    post([=] {
        // Looked up at delivery, so the position is converted by the view of that moment. A touch
        // delivered while there is no view is dropped.
        const View* const view = Director::getInstance()->getView();
        if (view)
            Director::getInstance()->getEventDispatcher()->dispatchTouch(id, phase,
                                                                         view->pixelsToPoints(x, y));
    });
}

void Platform::postKeyReleased(int keyCode) {
    post([=] { Director::getInstance()->getEventDispatcher()->dispatchKeyReleased(keyCode); });
}

void Platform::postAcceleration(const Acceleration& acceleration) {
    post([=] { Director::getInstance()->getEventDispatcher()->dispatchAcceleration(acceleration); });
}

void Platform::enterBackground() {
    // The flag is recorded even before launch, where surfaceChanged() reads it to notify the
    // application afterwards. Repeated calls do nothing.
    if (std::exchange(state().inBackground, true) || !state().launched)
        return;
    Director::getInstance()->getEventDispatcher()->cancelAllTouches();
    Application::getInstance()->enterBackground();
}

void Platform::enterForeground() {
    // Needs a preceding enterBackground(), so the application's two handlers stay paired. A pause
    // that ends before launch only clears the flag, and the application hears of neither change.
    if (!std::exchange(state().inBackground, false) || !state().launched)
        return;
    Application::getInstance()->enterForeground();
}

void Platform::setScreenDensity(float dotsPerInch) {
    state().density = dotsPerInch;
}

float Platform::getScreenDensity() {
    return state().density;
}

void Platform::setSafeAreaInsets(const Insets& insets) {
    state().insets = insets;
}

const Platform::Insets& Platform::getSafeAreaInsets() {
    return state().insets;
}

}  // namespace engine
