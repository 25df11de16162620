#include "engine/actions/ActionInterval.h"
#include "engine/actions/ActionTransform.h"
#include "lumora/scripting/BTCurveActionFactory.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/ActionWaiters.h"

/// Operations that animate nodes. Each animation comes in three forms: the tree goes on at once, waits for
/// the end, or has another tree run after it.
namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;
using engine::Vec2;
using orv::OrvBehaviacTree;

// ---- Rotation and scale: `Action` brings the node to a value.

template <typename Action>
engine::ActionInterval* createEased(float duration, float value, const std::string& ease) {
    return BTCurveActionFactory::createEaseAction(Action::create(duration, value), ease, 0);
}

template <typename Action>
void play(Node& node, TemporaryNumber duration, TemporaryNumber value, const std::string& ease) {
    node.runAction(createEased<Action>(duration, value, ease));
}

template <typename Action>
void playAndWait(OrvBehaviacTree& tree, Node& node, TemporaryNumber duration, TemporaryNumber value,
                 const std::string& ease, QuorvelErrorInfo& error) {
    tree.startWaiting(
        engine::adopt(new ActionWaiter(&tree, &node, createEased<Action>(duration, value, ease))), error);
}

template <typename Action>
void playAndCall(OrvBehaviacTree& tree, Node& node, TemporaryNumber duration, TemporaryNumber value,
                 const std::string& ease, const std::string& callbackTree, QuorvelErrorInfo& error) {
    engine::adopt(new ActionAsyncWaiter(tree.getQuorvelOrvManager(), callbackTree, &node,
                                        createEased<Action>(duration, value, ease)))
        ->start(error);
}

// ---- Animations from files. Their points are read, and reported if they are missing, before the node is
// looked up.

void playFile(const OrvBehaviacTree& tree, const std::string& key, const std::string& file,
              TemporaryNumber fromX, TemporaryNumber fromY, TemporaryNumber toX, TemporaryNumber toY,
              QuorvelErrorInfo& error) {
    tree.getQuorvelOrvManager()->nodeSetAnimAction(key, file, {fromX, fromY}, {toX, toY},
                                                   tree.getTemporaryBool(), error);
}

/// Calls `start` with the node of that key and its animation, which may be null. Does nothing without a node.
template <typename Start>
void startFromFile(const OrvBehaviacTree& tree, const std::string& key, const std::string& file, Vec2 from,
                   Vec2 to, QuorvelErrorInfo& error, Start start) {
    if (Node* const node = tree.getQuorvelOrvManager()->getNodeByKey(key, error))
        start(node,
              QuorvelOrvManager::createAnimFileAction(*node, file, from, to, tree.getTemporaryBool(), error));
}

void playFileAndWait(OrvBehaviacTree& tree, const std::string& key, const std::string& file,
                     TemporaryNumber fromX, TemporaryNumber fromY, TemporaryNumber toX, TemporaryNumber toY,
                     QuorvelErrorInfo& error) {
    tree.clearPolled();
    startFromFile(
        tree, key, file, {fromX, fromY}, {toX, toY}, error, [&](Node* node, FiniteTimeAction* action) {
            tree.startWaiting(engine::adopt(new ActionWaiter(&tree, node, action, AbandonedAction::Stops)),
                              error);
        });
}

void playFileAndCall(OrvBehaviacTree& tree, const std::string& key, const std::string& file,
                     const std::string& callbackTree, TemporaryNumber fromX, TemporaryNumber fromY,
                     TemporaryNumber toX, TemporaryNumber toY, QuorvelErrorInfo& error) {
    startFromFile(tree, key, file, {fromX, fromY}, {toX, toY}, error,
                  [&](Node* node, FiniteTimeAction* action) {
                      engine::adopt(new ActionAsyncWaiter(tree.getQuorvelOrvManager(), callbackTree, node,
                                                          action, AbandonedAction::Stops))
                          ->start(error);
                  });
}

}  // namespace

OperationFamily getAnimationOperations() {
    using engine::RotateTo;
    using engine::ScaleTo;

    OperationFamily family;
    family.steps = {
        {"playRotationAnim", "playSuborvRotationAnim", play<RotateTo>},
        {"playRotationAnimWait", "playSuborvRotationAnimWait", playAndWait<RotateTo>},
        {"playRotationAnimWithCallBack", "playSuborvRotationAnimWithCallBack", playAndCall<RotateTo>},
        {"playScaleAnim", "playSuborvScaleAnim", play<ScaleTo>},
        {"playScaleAnimWait", "playSuborvScaleAnimWait", playAndWait<ScaleTo>},
        {"playScaleAnimWithCallBack", "playSuborvScaleAnimWithCallBack", playAndCall<ScaleTo>},

        {"nodeSetAnimAction", playFile},
        {"nodeSetAnimWaitAction", playFileAndWait},
        {"nodeSetAnimActionWithCallBack", playFileAndCall},
    };
    return family;
}

}  // namespace lumora
