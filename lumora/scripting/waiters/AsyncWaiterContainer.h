#pragma once

#include "engine/base/RefVector.h"
#include "lumora/scripting/waiters/AsyncWaiter.h"

namespace lumora {

/// Keeps the AsyncWaiters whose work is in progress, in the order in which they were added.
class AsyncWaiterContainer {
public:
    void addAsyncWaiter(AsyncWaiter* waiter) { asyncWaiters_.pushBack(waiter); }
    void removeAsyncWaiter(AsyncWaiter* waiter) { asyncWaiters_.eraseObject(waiter); }
    const engine::RefVector<AsyncWaiter>& getAsyncWaiters() const { return asyncWaiters_; }

protected:
    /// Cancels the work that is still in progress.
    ~AsyncWaiterContainer() {
        for (AsyncWaiter* const waiter : asyncWaiters_)
            waiter->cancel();
    }

private:
    engine::RefVector<AsyncWaiter> asyncWaiters_;
};

}  // namespace lumora
