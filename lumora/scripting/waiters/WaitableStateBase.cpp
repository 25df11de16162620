/*
 * Records the end of a wait and has the waiting tree updated.
 */
#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace lumora {

WaitableStateBase::~WaitableStateBase() = default;

void WaitableStateBase::abandon() {
    // Cleared first, so that an end reported during cancel() does not execute the tree.
    father_ = nullptr;
    if (state_ == behaviour::Status::Running)
        cancel();
}

void WaitableStateBase::end(behaviour::Status state) {
    if (state_ != behaviour::Status::Running)
        return;
    state_ = state;
    if (father_)
        father_->updateBySubTree();
}

}  // namespace lumora
