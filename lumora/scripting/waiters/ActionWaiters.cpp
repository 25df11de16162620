#include "lumora/scripting/waiters/ActionWaiters.h"

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/base/Log.h"
#include "engine/scene/Node.h"

namespace lumora {
namespace {

void stopAbandoned(engine::Node* node, AbandonedAction abandoned, const char* message) {
    if (!node || abandoned == AbandonedAction::Continues)
        return;
    node->stopAllActions();
    engine::log("%s", message);
}

}  // namespace

void runActionAndCall(engine::Node* node, engine::FiniteTimeAction* action, std::function<void()> callback) {
    node->runAction(engine::Sequence::create({action, engine::CallFunc::create(std::move(callback))}));
}

ActionWaiter::ActionWaiter(orv::OrvBehaviacTree* father, engine::Node* node, engine::FiniteTimeAction* action,
                           AbandonedAction abandoned)
    : WaitableStateBase(father), node_(node), action_(action), abandoned_(abandoned) {}

ActionWaiter::~ActionWaiter() = default;

void ActionWaiter::run(QuorvelErrorInfo& /*error*/) {
    const engine::RefPtr<engine::FiniteTimeAction> action = std::exchange(action_, nullptr);
    if (!action) {
        onFailureEnd();
        return;
    }
    runActionAndCall(node_.get(), action.get(), [weak = engine::WeakPtr<ActionWaiter>(this)] {
        if (const engine::RefPtr<ActionWaiter> self = weak.get())
            self->onSuccessEnd();
    });
}

void ActionWaiter::cancel() {
    stopAbandoned(node_.get(), abandoned_, "[behav] NodeAnimWaiter::~NodeAnimWaiter()");
}

ActionAsyncWaiter::ActionAsyncWaiter(QuorvelOrvManager* manager, const std::string& callbackTree,
                                     engine::Node* node, engine::FiniteTimeAction* action,
                                     AbandonedAction abandoned)
    : AsyncWaiter(manager, callbackTree), node_(node), action_(action), abandoned_(abandoned) {}

ActionAsyncWaiter::~ActionAsyncWaiter() = default;

void ActionAsyncWaiter::run(QuorvelErrorInfo& /*error*/) {
    const engine::RefPtr<engine::FiniteTimeAction> action = std::exchange(action_, nullptr);
    if (!action) {
        onEnd();
        return;
    }
    runActionAndCall(node_.get(), action.get(), [weak = engine::WeakPtr<ActionAsyncWaiter>(this)] {
        if (const engine::RefPtr<ActionAsyncWaiter> self = weak.get())
            self->onComplete();
    });
}

void ActionAsyncWaiter::cancel() {
    stopAbandoned(node_.get(), abandoned_, "[behav] NodeAnimAsyncWaiter::~NodeAnimAsyncWaiter()");
}

}  // namespace lumora
