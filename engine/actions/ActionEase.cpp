/*
 * Starts and stops an inner action together with its easing wrapper, which takes on the inner
 * duration and refuses a null action.
 */
#include "engine/actions/ActionEase.h"

namespace engine {

bool ActionEase::initWithAction(ActionInterval* inner) {
    if (!inner)
        return false;
    inner_ = inner;
    return initWithDuration(inner->getDuration());
}

void ActionEase::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    inner_->startWithTarget(target);
}

void ActionEase::stop() {
    inner_->stop();
    ActionInterval::stop();
}

}  // namespace engine
