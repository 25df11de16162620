#pragma once

#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/WeakPtr.h"
#include "lumora/scripting/QuorvelErrorInfo.h"

namespace lumora {

class QuorvelOrvManager;

/// Work that a tree has started without waiting for it. When the work is complete, another tree runs.
///
/// A subclass starts the work in run() and calls onComplete() or onEnd() when it ends. Until then the scene's
/// script manager keeps the waiter.
class AsyncWaiter : public engine::RefCounted {
public:
    /// `manager` runs the tree `callbackTree`, and is not retained.
    AsyncWaiter(QuorvelOrvManager* manager, std::string callbackTree);

    /// Adds the waiter to its manager, which retains it, and starts the work.
    void start(QuorvelErrorInfo& error);
    /// Stops the work. The manager calls it if the scene ends first.
    virtual void cancel() {}

protected:
    ~AsyncWaiter() override;

    virtual void run(QuorvelErrorInfo& error) = 0;

    /// Leaves the manager, which may destroy the waiter. Does nothing if it is not there.
    void onEnd();
    /// Works like onEnd() and then runs the callback tree.
    void onComplete();

private:
    engine::WeakPtr<QuorvelOrvManager> manager_;
    std::string callbackTree_;
};

}  // namespace lumora
