/*
 * Moves a progress bar with the action clock: init() stores both end values, and update() blends
 * them linearly.
 */
#include "engine/sprite/ActionProgress.h"

#include "engine/sprite/ProgressTimer.h"

namespace engine {

ProgressFromTo* ProgressFromTo::create(float duration, float from, float to) {
    return engine::create<ProgressFromTo>(duration, from, to);
}

bool ProgressFromTo::init(float duration, float from, float to) {
    from_ = from;
    to_ = to;
    return initWithDuration(duration);
}

void ProgressFromTo::update(float progress) {
    // With from_ 20 and to_ 80, a progress of 0.25 gives 20 * 0.75 + 80 * 0.25 = 35.
    if (auto* bar = dynamic_cast<ProgressTimer*>(target_))
        bar->setPercentage(from_ * (1 - progress) + to_ * progress);
}

}  // namespace engine
