/*
 * Wraps an animation in a one-step sequence that reports its end at most once, with true when it
 * reaches its end and false when it is stopped before. runAnimation() first makes older wrappers
 * with the same tag on the node give way, then starts the new one. Both waiters run their action
 * through it, keep only a weak reference to the wrapper, and turn the report into the state of the
 * waiting tree or into a run of the callback tree.
 */
#include "lumora/scripting/waiters/ActionWaiters.h"

#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionManager.h"
#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "lumora/actions/AnimFileAction.h"

namespace lumora {
namespace {

/// Runs an animation, and tells once how it has ended.
class WatchedAnimation : public engine::Sequence {
public:
    bool init(engine::FiniteTimeAction* animation, std::function<void(bool)> onEnd) {
        animation_ = animation;
        onEnd_ = std::move(onEnd);
        // The wrapper takes over the tag, because runAnimation() looks for older animations by the
        // tag of the action that runs on the node.
        setTag(animation->getTag());
        engine::RefVector<engine::FiniteTimeAction> steps;
        steps.pushBack(animation);
        return Sequence::init(steps);
    }
    void update(float progress) override {
        Sequence::update(progress);
        // Reporting here empties onEnd_, so a stop() that follows the last update tells nothing
        // more.
        if (progress == 1)
            end(true);
    }
    void stop() override {
        Sequence::stop();
        end(false);
    }
    /// Stops what a newer animation of the same kind replaces. The end is still told when it was due.
    void giveWayTo(const engine::FiniteTimeAction* newer) {
        // An animation from a file is not stopped as a whole. It keeps its wrapper and so its own
        // end, and goes on unchanged if the newer one is not from a file.
        if (auto* const file = dynamic_cast<AnimFileAction*>(animation_.get())) {
            if (const auto* const newerFile = dynamic_cast<const AnimFileAction*>(newer))
                file->giveWayTo(*newerFile);
            return;
        }
        engine::Node* const node = getTarget();
        // With a duration of 2 and 0.5 elapsed, a delay of 1.5 takes over the callback, which is
        // then told true at the time the old animation would have ended.
        const auto rest = static_cast<float>(getDuration() - elapsed_);
        // The callback is taken out before stopAction(), since stop() would otherwise report false
        // at once. The locals also stay valid if stopping releases this object.
        std::function<void(bool)> onEnd = std::exchange(onEnd_, nullptr);
        node->stopAction(this);
        if (onEnd)
            runAnimation(node, engine::DelayTime::create(rest), std::move(onEnd));
    }

private:
    void end(bool isComplete) {
        // Emptying the member before the call keeps a stop() from inside the callback from
        // reporting again.
        if (const std::function<void(bool)> onEnd = std::exchange(onEnd_, nullptr))
            onEnd(isComplete);
    }

    engine::RefPtr<engine::FiniteTimeAction> animation_;
    std::function<void(bool)> onEnd_;
};

// Does nothing if the animation is gone or no longer has a target. Stopping a wrapper that has not
// reported yet makes it report false to its waiter.
void stopAbandoned(engine::Action* animation, AbandonedAction abandoned, const char* message) {
    if (!animation || !animation->getTarget() || abandoned == AbandonedAction::Continues)
        return;
    animation->getTarget()->stopAction(animation);
    engine::log("%s", message);
}

}  // namespace

engine::Action* runAnimation(engine::Node* node, engine::FiniteTimeAction* animation,
                             std::function<void(bool)> onEnd) {
    const int tag = animation->getTag();
    if (tag != engine::Action::invalidTag) {
        const engine::ActionManager* const actions = engine::Director::getInstance()->getActionManager();
        // The older ones give way before the new animation runs, so it cannot find itself here.
        // Actions that were started without a wrapper are left alone, even with the same tag.
        for (engine::Action* const action : actions->getActionsByTag(tag, node)) {
            if (auto* const older = dynamic_cast<WatchedAnimation*>(action))
                older->giveWayTo(animation);
        }
    }
    return node->runAction(engine::create<WatchedAnimation>(animation, std::move(onEnd)));
}

void runActionAndCall(engine::Node* node, engine::FiniteTimeAction* action, std::function<void()> callback) {
    runAnimation(node, action, [callback = std::move(callback)](bool isComplete) {
        if (isComplete && callback)
            callback();
    });
}

ActionWaiter::ActionWaiter(orv::OrvBehaviacTree* father, engine::Node* node, engine::FiniteTimeAction* action,
                           AbandonedAction abandoned)
    : WaitableStateBase(father), node_(node), action_(action), abandoned_(abandoned) {}

ActionWaiter::~ActionWaiter() = default;

void ActionWaiter::run(QuorvelErrorInfo& /*error*/) {
    // The waiter gives up its reference, and the local one keeps the action alive until the
    // wrapper holds it.
    const engine::RefPtr<engine::FiniteTimeAction> action = std::exchange(action_, nullptr);
    if (!action) {
        onFailureEnd();
        return;
    }
    running_ = runAnimation(node_.get(), action.get(),
                            [weak = engine::WeakPtr<ActionWaiter>(this)](bool isComplete) {
                                // The strong reference keeps the waiter alive while the tree
                                // executes, which may release it. A stop only sets the state and
                                // does not execute the tree, as the node may be in destruction;
                                // the tree finds the failure when it next polls.
                                const engine::RefPtr<ActionWaiter> self = weak.get();
                                if (self && isComplete)
                                    self->onSuccessEnd();
                                else if (self)
                                    self->setRunningState(behaviour::Status::Failure);
                            });
}

void ActionWaiter::cancel() {
    stopAbandoned(running_.get(), abandoned_, "[behav] NodeAnimWaiter::~NodeAnimWaiter()");
}

ActionAsyncWaiter::ActionAsyncWaiter(QuorvelOrvManager* manager, const std::string& callbackTree,
                                     engine::Node* node, engine::FiniteTimeAction* action,
                                     AbandonedAction abandoned)
    : AsyncWaiter(manager, callbackTree), node_(node), action_(action), abandoned_(abandoned) {}

ActionAsyncWaiter::~ActionAsyncWaiter() = default;

void ActionAsyncWaiter::run(QuorvelErrorInfo& /*error*/) {
    const engine::RefPtr<engine::FiniteTimeAction> action = std::exchange(action_, nullptr);
    if (!action) {
        // start() has already added the waiter to the manager, so it has to leave even though no
        // work began. The callback tree does not run.
        onEnd();
        return;
    }
    running_ = runAnimation(node_.get(), action.get(),
                            [weak = engine::WeakPtr<ActionAsyncWaiter>(this)](bool isComplete) {
                                const engine::RefPtr<ActionAsyncWaiter> self = weak.get();
                                if (self && isComplete)
                                    self->onComplete();
                                else if (self)
                                    self->onEnd();
                            });
}

void ActionAsyncWaiter::cancel() {
    stopAbandoned(running_.get(), abandoned_, "[behav] NodeAnimAsyncWaiter::~NodeAnimAsyncWaiter()");
}

}  // namespace lumora
