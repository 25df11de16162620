/*
 * Keeps a waiter with its manager while its work runs, then removes it and, on completion, starts
 * the callback tree.
 */
#include "lumora/scripting/waiters/AsyncWaiter.h"

#include "engine/base/RefPtr.h"
#include "lumora/scripting/QuorvelOrvManager.h"

namespace lumora {

AsyncWaiter::AsyncWaiter(QuorvelOrvManager* manager, std::string callbackTree)
    : manager_(manager), callbackTree_(std::move(callbackTree)) {}

AsyncWaiter::~AsyncWaiter() = default;

void AsyncWaiter::start(QuorvelErrorInfo& error) {
    // Work that ends within run() removes the waiter from the manager, which may hold the only
    // other reference.
    const engine::RefPtr<AsyncWaiter> self(this);
    manager_->addAsyncWaiter(this);
    run(error);
}

void AsyncWaiter::onEnd() {
    if (manager_)
        manager_->removeAsyncWaiter(this);
}

void AsyncWaiter::onComplete() {
    // Both are copied because onEnd() may destroy this waiter.
    const engine::RefPtr<QuorvelOrvManager> manager(manager_.get());
    const std::string callbackTree = callbackTree_;
    onEnd();
    if (manager)
        manager->runBehaviacTree(callbackTree);
}

}  // namespace lumora
