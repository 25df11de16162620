#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace lumora {

WaitableStateBase::~WaitableStateBase() = default;

void WaitableStateBase::abandon() {
    father_ = nullptr;
    cancel();
}

void WaitableStateBase::end(behaviour::Status state) {
    state_ = state;
    if (father_)
        father_->updateBySubTree();
}

}  // namespace lumora
