#pragma once

#include <functional>
#include <string>

#include "engine/actions/ActionInterval.h"
#include "engine/scene/Node.h"
#include "lumora/scripting/BTCurveActionFactory.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/waiters/ActionWaiters.h"

/// The animations that scripts start on nodes. There is a class for each kind, whose functions start it in
/// the four ways of ActionRunner.
namespace lumora {

/// Starts the action that `create` returns for a duration in seconds and some values. It replaces the one
/// with the same tag that the node may still run; see runAnimation(). `ease` is one of the names that
/// BTCurveActionFactory knows.
template <AnimationTag tag, auto create>
class ActionRunner;

template <AnimationTag tag, typename... Values,
          engine::ActionInterval* (*create)(float duration, Values... values)>
class ActionRunner<tag, create> {
protected:
    /// Calls `completion` when the action has ended, unless it is stopped.
    static void runAndCall(engine::Node* node, float duration, Values... values, const std::string& ease,
                           std::function<void()> completion) {
        runActionAndCall(node, createEased(duration, values..., ease), std::move(completion));
    }
    /// Has the tree wait for the end.
    static void runAndWait(orv::OrvBehaviacTree* tree, engine::Node* node, float duration, Values... values,
                           const std::string& ease, QuorvelErrorInfo& error) {
        tree->startWaiting(
            engine::adopt(new ActionWaiter(tree, node, createEased(duration, values..., ease))), error);
    }
    /// Does not tell when the action ends.
    static void run(engine::Node* node, float duration, Values... values, const std::string& ease) {
        runAnimation(node, createEased(duration, values..., ease), nullptr);
    }
    /// Has the manager run the tree `callbackTree` after the end.
    static void runAndStartTree(QuorvelOrvManager* manager, engine::Node* node, float duration,
                                Values... values, const std::string& ease, const std::string& callbackTree,
                                QuorvelErrorInfo& error) {
        engine::adopt(
            new ActionAsyncWaiter(manager, callbackTree, node, createEased(duration, values..., ease)))
            ->start(error);
    }

private:
    static engine::ActionInterval* createEased(float duration, Values... values, const std::string& ease) {
        engine::ActionInterval* action = create(duration, values...);
        // A number must not swing past its ends, as some eases do.
        if (tag != countTag)
            action = BTCurveActionFactory::createEaseAction(action, ease, 0);
        action->setTag(tag);
        return action;
    }
};

engine::ActionInterval* createRotation(float duration, float angle);
engine::ActionInterval* createScaling(float duration, float scale);
engine::ActionInterval* createProgress(float duration, float from, float to);
engine::ActionInterval* createCount(float duration, float from, float to);

/// Turns a node to an angle in degrees.
struct NodeRotationToQuorvelManager : ActionRunner<rotationTag, createRotation> {
    static constexpr auto RunAnimRotationTo = runAndCall;
    static constexpr auto NodeRotationToSync = runAndWait;
    static constexpr auto NodeRotationToAsyn = run;
    static constexpr auto NodeRotationToWithCallback = runAndStartTree;
};

/// Scales a node, by the same factor on both axes.
struct NodeScaleToQuorvelManager : ActionRunner<scaleTag, createScaling> {
    static constexpr auto RunAnimScaleTo = runAndCall;
    static constexpr auto NodeScaleToSync = runAndWait;
    static constexpr auto NodeScaleToAsyn = run;
    static constexpr auto NodeScaleToWithCallback = runAndStartTree;
};

/// Moves a ProgressTimer from one percentage to another.
struct ProgressFromToQuorvelManager : ActionRunner<progressTag, createProgress> {
    static constexpr auto RunAnimProgressFromTo = runAndCall;
    static constexpr auto ProgressFromToSync = runAndWait;
    static constexpr auto ProgressFromToAsyn = run;
    static constexpr auto ProgressFromToAsynWithCallback = runAndStartTree;
};

/// Counts evenly on a label from one number to another, without their fractions. The ease has no effect.
struct LBNumberIncreaseQuorvelManager : ActionRunner<countTag, createCount> {
    static constexpr auto RunAnimLBNumberIncrease = runAndCall;
    static constexpr auto LBNumberIncreaseSync = runAndWait;
    static constexpr auto LBNumberIncreaseAsyn = run;
    static constexpr auto LBNumberIncreaseAsynWithCallback = runAndStartTree;
};

}  // namespace lumora
