/*
 * Gives short access to the director's scheduler and forwards closures to it, creating the
 * director if necessary.
 */
#include "engine/app/MainThread.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/schedule/Scheduler.h"

namespace engine {

Scheduler& mainScheduler() {
    return *Director::getInstance()->getScheduler();
}

void performOnMainThread(std::function<void()> closure) {
    mainScheduler().performOnMainThread(std::move(closure));
}

}  // namespace engine
