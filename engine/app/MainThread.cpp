#include "engine/app/MainThread.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/schedule/Scheduler.h"

namespace engine {

void performOnMainThread(std::function<void()> closure) {
    Director::getInstance()->getScheduler()->performOnMainThread(std::move(closure));
}

}  // namespace engine
