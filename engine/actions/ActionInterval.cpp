#include "engine/actions/ActionInterval.h"

namespace engine {

bool ActionInterval::initWithDuration(float seconds) {
    duration_ = seconds > 0 ? seconds : 0;
    return true;
}

void ActionInterval::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    elapsed_ = 0;
    done_ = false;
}

void ActionInterval::step(float dt) {
    elapsed_ += dt;
    // Allow for rounding errors, so that an action lasting n frames ends in frame n and not one frame later.
    const double tolerance = dt * 0.01;
    done_ = elapsed_ + tolerance >= duration_;
    update(done_ ? 1.0f : static_cast<float>(elapsed_ / duration_));
}

void ActionInstant::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    done_ = false;
}

void ActionInstant::step(float) {
    done_ = true;
    update(1);
}

}  // namespace engine
