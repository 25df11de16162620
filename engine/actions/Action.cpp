/*
 * Holds an action's target from its start until it stops.
 */
#include "engine/actions/Action.h"

namespace engine {

void Action::startWithTarget(Node* target) {
    target_ = target;
}

void Action::stop() {
    target_ = nullptr;
}

}  // namespace engine
