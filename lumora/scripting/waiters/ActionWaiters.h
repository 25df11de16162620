#pragma once

#include <functional>
#include <string>

#include "engine/base/RefPtr.h"
#include "lumora/scripting/waiters/AsyncWaiter.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace engine {
class FiniteTimeAction;
class Node;
}  // namespace engine

namespace lumora {

/// Runs the action on the node and then calls `callback`, unless the action is stopped before its end.
void runActionAndCall(engine::Node* node, engine::FiniteTimeAction* action, std::function<void()> callback);

/// What becomes of an action that nobody waits for any more.
enum class AbandonedAction {
    Continues,
    /// All actions of its node are stopped. This is how animations from files end.
    Stops,
};

/// Has a tree wait for an action on a node. Fails at once if there is no action.
class ActionWaiter : public WaitableStateBase {
public:
    ActionWaiter(orv::OrvBehaviacTree* father, engine::Node* node, engine::FiniteTimeAction* action,
                 AbandonedAction abandoned = AbandonedAction::Continues);
    void run(QuorvelErrorInfo& error) override;

protected:
    ~ActionWaiter() override;
    void cancel() override;

private:
    engine::WeakPtr<engine::Node> node_;
    engine::RefPtr<engine::FiniteTimeAction> action_;
    AbandonedAction abandoned_;
};

/// Runs a tree after an action on a node. Does nothing if there is no action.
class ActionAsyncWaiter : public AsyncWaiter {
public:
    ActionAsyncWaiter(QuorvelOrvManager* manager, const std::string& callbackTree, engine::Node* node,
                      engine::FiniteTimeAction* action,
                      AbandonedAction abandoned = AbandonedAction::Continues);
    void cancel() override;

protected:
    ~ActionAsyncWaiter() override;
    void run(QuorvelErrorInfo& error) override;

private:
    engine::WeakPtr<engine::Node> node_;
    engine::RefPtr<engine::FiniteTimeAction> action_;
    AbandonedAction abandoned_;
};

}  // namespace lumora
