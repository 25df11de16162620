/*
 * Runs a step once by scheduling it without repeats, after unscheduling its key so that a new
 * request restarts the delay.
 */
#include "Classes/game/DelayedStep.h"

#include <utility>

#include "engine/app/MainThread.h"

void runAfter(engine::TimerTarget owner, float delay, std::string_view key, std::function<void()> step) {
    engine::Scheduler& scheduler = engine::mainScheduler();
    scheduler.unschedule(key, owner);
    scheduler.schedule([step = std::move(step)](float) { step(); }, owner, 0, 0, delay, false, key);
}
