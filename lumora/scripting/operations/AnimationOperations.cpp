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
using orv::OrvBehaviacTree;

// ---- Rotation and scale. `start` is the function that starts the animation in that form.

template <auto start>
void play(Node& node, TemporaryNumber duration, TemporaryNumber value, const std::string& ease) {
    start(&node, duration, value, ease);
}

template <auto start>
void playAndWait(OrvBehaviacTree& tree, Node& node, TemporaryNumber duration, TemporaryNumber value,
                 const std::string& ease, QuorvelErrorInfo& error) {
    start(&tree, &node, duration, value, ease, error);
}

template <auto start>
void playAndCall(OrvBehaviacTree& tree, Node& node, TemporaryNumber duration, TemporaryNumber value,
                 const std::string& ease, const std::string& callbackTree, QuorvelErrorInfo& error) {
    start(tree.getQuorvelOrvManager(), &node, duration, value, ease, callbackTree, error);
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
