#include "torvex_sdk/TorvexClass/Classes_Ad/units/PreloadLimiter.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"

namespace ad {
namespace {

constexpr float taskInterval = 0.6F;

}  // namespace

PreloadLimiter* PreloadLimiter::getInstance() {
    static auto* const instance = new PreloadLimiter();
    return instance;
}

void PreloadLimiter::addTask(std::function<void()> task) {
    tasks_.push_back(std::move(task));
    if (!engine::mainScheduler().isScheduled(&PreloadLimiter::processTask, this))
        engine::mainScheduler().schedule(&PreloadLimiter::processTask, this, taskInterval,
                                         engine::Scheduler::repeatForever, 0);
}

void PreloadLimiter::processTask(float) {
    const std::function<void()> task = std::move(tasks_.front());
    tasks_.pop_front();
    task();
    if (tasks_.empty())
        engine::mainScheduler().unschedule(&PreloadLimiter::processTask, this);
}

}  // namespace ad
