#include "lumora/scripting/ActionRunners.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/ActionWaiters.h"

/// Operations that animate nodes. Each animation comes in three forms: the tree goes on at once, waits for
/// the end, or has another tree run after it.
namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;
using engine::Vec2;

// ---- Rotation and scale. `start` is the function that starts the animation in that form.

/// Calls `run` with the node of that key and two temporary numbers. Does nothing without a node.
template <typename Run>
void startOnNode(ScriptCall& call, const std::string& key, const std::string& durationName,
                 const std::string& valueName, Run run) {
    Node* const node = call.findNode(key);
    if (!node)
        return;
    const float duration = call.getNumber(durationName);
    const float value = call.getNumber(valueName);
    run(node, duration, value);
}

template <auto start>
void play(ScriptCall& call, const std::string& key, const std::string& duration, const std::string& value,
          const std::string& ease) {
    startOnNode(call, key, duration, value,
                [&](Node* node, float seconds, float end) { start(node, seconds, end, ease); });
}

template <auto start>
void playAndWait(ScriptCall& call, const std::string& key, const std::string& duration,
                 const std::string& value, const std::string& ease) {
    startOnNode(call, key, duration, value, [&](Node* node, float seconds, float end) {
        start(&call.tree, node, seconds, end, ease, call.error);
    });
}

template <auto start>
void playAndCall(ScriptCall& call, const std::string& key, const std::string& duration,
                 const std::string& value, const std::string& ease, const std::string& callbackTree) {
    startOnNode(call, key, duration, value, [&](Node* node, float seconds, float end) {
        start(&call.getOwnScene(), node, seconds, end, ease, callbackTree, call.error);
    });
}

// ---- Animations from files. The coordinates are temporary numbers. They are read, and reported if they are
// missing, before the node is looked up.

void playFile(ScriptCall& call, const std::string& key, const std::string& file, const std::string& fromX,
              const std::string& fromY, const std::string& toX, const std::string& toY) {
    const Vec2 from = call.getPoint(fromX, fromY);
    const Vec2 to = call.getPoint(toX, toY);
    call.getOwnScene().nodeSetAnimAction(key, file, from, to, call.tree.getTemporaryBool(), call.error);
}

/// Calls `run` with the node of that key and its animation, which may be null. Does nothing without a node.
template <typename Run>
void startFromFile(ScriptCall& call, const std::string& key, const std::string& file,
                   const std::string& fromX, const std::string& fromY, const std::string& toX,
                   const std::string& toY, Run run) {
    const Vec2 from = call.getPoint(fromX, fromY);
    const Vec2 to = call.getPoint(toX, toY);
    if (Node* const node = call.findNode(key))
        run(node, QuorvelOrvManager::createAnimFileAction(*node, file, from, to, call.tree.getTemporaryBool(),
                                                          call.error));
}

void playFileAndWait(ScriptCall& call, const std::string& key, const std::string& file,
                     const std::string& fromX, const std::string& fromY, const std::string& toX,
                     const std::string& toY) {
    call.tree.clearPolled();
    startFromFile(call, key, file, fromX, fromY, toX, toY, [&](Node* node, FiniteTimeAction* action) {
        call.tree.startWaiting(
            engine::adopt(new ActionWaiter(&call.tree, node, action, AbandonedAction::Stops)), call.error);
    });
}

void playFileAndCall(ScriptCall& call, const std::string& key, const std::string& file,
                     const std::string& callbackTree, const std::string& fromX, const std::string& fromY,
                     const std::string& toX, const std::string& toY) {
    startFromFile(call, key, file, fromX, fromY, toX, toY, [&](Node* node, FiniteTimeAction* action) {
        engine::adopt(
            new ActionAsyncWaiter(&call.getOwnScene(), callbackTree, node, action, AbandonedAction::Stops))
            ->start(call.error);
    });
}

}  // namespace

OperationFamily getAnimationOperations() {
    using Rotation = NodeRotationToQuorvelManager;
    using Scale = NodeScaleToQuorvelManager;

    OperationFamily family;
    family.steps = {
        {"playRotationAnim", "playSuborvRotationAnim", play<Rotation::NodeRotationToAsyn>},
        {"playRotationAnimWait", "playSuborvRotationAnimWait", playAndWait<Rotation::NodeRotationToSync>},
        {"playRotationAnimWithCallBack", "playSuborvRotationAnimWithCallBack",
         playAndCall<Rotation::NodeRotationToWithCallback>},
        {"playScaleAnim", "playSuborvScaleAnim", play<Scale::NodeScaleToAsyn>},
        {"playScaleAnimWait", "playSuborvScaleAnimWait", playAndWait<Scale::NodeScaleToSync>},
        {"playScaleAnimWithCallBack", "playSuborvScaleAnimWithCallBack",
         playAndCall<Scale::NodeScaleToWithCallback>},

        {"nodeSetAnimAction", playFile},
        {"nodeSetAnimWaitAction", playFileAndWait},
        {"nodeSetAnimActionWithCallBack", playFileAndCall},
    };
    return family;
}

}  // namespace lumora
