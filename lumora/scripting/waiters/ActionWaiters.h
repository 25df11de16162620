#pragma once

#include <functional>
#include <string>

#include "engine/base/RefPtr.h"
#include "lumora/scripting/waiters/AsyncWaiter.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"

namespace engine {
class Action;
class FiniteTimeAction;
class Node;
}  // namespace engine

namespace lumora {

/// The tags of the animations that scripts start, one for each kind. A new one replaces the older of its
/// kind, which would otherwise end last and leave its value. An animation from a file replaces only the
/// tracks that it has itself, so that a fade goes on while another file moves the node.
enum AnimationTag { rotationTag = 52001, scaleTag, progressTag, countTag, fileTag };

/// Runs the animation on the node, where it replaces an older one with the same tag. Returns the running
/// action.
///
/// Calls `onEnd`, which may be empty, with true when the animation ends, or was to end if it has been
/// replaced. Scripts thus go on in time whatever others do with the node. Calls it with false when the
/// animation is stopped before. That may be while the node is being destroyed, so `onEnd` must not execute
/// scripts then.
engine::Action* runAnimation(engine::Node* node, engine::FiniteTimeAction* animation,
                             std::function<void(bool isComplete)> onEnd);
/// Works like runAnimation(), but calls `callback` only after the end.
void runActionAndCall(engine::Node* node, engine::FiniteTimeAction* action, std::function<void()> callback);

/// What becomes of an action that nobody waits for any more.
enum class AbandonedAction {
    Continues,
    /// This is how animations from files end.
    Stops,
};

/// Has a tree wait for an animation of a node. Fails at once if there is none, and fails if it is stopped.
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
    engine::WeakPtr<engine::Action> running_;
    AbandonedAction abandoned_;
};

/// Runs a tree after an animation of a node, unless that is stopped. Does nothing if there is none.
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
    engine::WeakPtr<engine::Action> running_;
    AbandonedAction abandoned_;
};

}  // namespace lumora
