#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/NotifyDevelopmentWaiter.h"
#include "lumora/scripting/waiters/TreeWaiters.h"

/// Operations that reach other trees and the game: loops, functions, messages and requests.
namespace lumora {
namespace {

using engine::Node;
using orv::OrvBehaviacTree;

void startLoop(OrvBehaviacTree& tree, const std::string& body, QuorvelErrorInfo& error) {
    // The body's name serves as the block's id.
    tree.onTreeStepStart(body);
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new LoopWaiter(&tree, tree.getQuorvelOrvManager(), body)), error);
}

void endLoop(const OrvBehaviacTree& tree) {
    if (LoopWaiter* const loop = tree.getLoopWaiter())
        loop->onLoopEnd();
}

float getLoopTimes(const OrvBehaviacTree& tree) {
    const LoopWaiter* const loop = tree.getLoopWaiter();
    return loop ? static_cast<float>(loop->getLoopTimes()) : 0;
}

void callFunction(OrvBehaviacTree& tree, QuorvelOrvManager* scene, const std::string& function,
                  QuorvelErrorInfo& error) {
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new SubTreeWaiter(&tree, scene, function)), error);
}

// ---- Requests to the game. The game gets them even if their node is missing.

template <bool wait>
void notifyWithParamAndNode(OrvBehaviacTree& tree, const TemporaryText& function,
                            const TemporaryText& parameter, Node* node, QuorvelErrorInfo& error) {
    tree.clearPolled();
    tree.startWaiting(engine::adopt(new NotifyDevelopmentWaiter(&tree, function, parameter, wait, node)),
                      error);
}

template <bool wait>
void notify(OrvBehaviacTree& tree, const TemporaryText& function, QuorvelErrorInfo& error) {
    notifyWithParamAndNode<wait>(tree, function, "", nullptr, error);
}

template <bool wait>
void notifyWithParam(OrvBehaviacTree& tree, const TemporaryText& function, const TemporaryText& parameter,
                     QuorvelErrorInfo& error) {
    notifyWithParamAndNode<wait>(tree, function, parameter, nullptr, error);
}

template <bool wait>
void notifyWithParamAndSubSceneNode(OrvBehaviacTree& tree, const TemporaryText& function,
                                    const TemporaryText& parameter, const std::string& path,
                                    const std::string& key, QuorvelErrorInfo& error) {
    Node* const node = tree.getQuorvelOrvManager()->getSuborvNodeByKey(path, key, error);
    notifyWithParamAndNode<wait>(tree, function, parameter, node, error);
}

}  // namespace

OperationFamily getCallOperations() {
    OperationFamily family;

    family.steps = {
        {"customFunc", "orvCustomFunc", callFunction},
        {"messageSend", [](QuorvelOrvManager& scene, const std::string& key,
                           const TemporaryText& value) { scene.messageSend(key, value); }},

        {"notifyDevelopment", notify<false>},
        {"notifyDevelopmentWait", notify<true>},
        {"notifyDevelopmentWithParam", notifyWithParam<false>},
        {"notifyDevelopmentWithParamWait", notifyWithParam<true>},
        {"notifyDevelopmentWithParamAndNode", notifyWithParamAndNode<false>},
        {"notifyDevelopmentWithParamAndNodeWait", notifyWithParamAndNode<true>},
        {"notifyDevelopmentWithParamAndSuborvNode", notifyWithParamAndSubSceneNode<false>},
        {"notifyDevelopmentWithParamAndSuborvNodeWait", notifyWithParamAndSubSceneNode<true>},
    };

    family.values = {
        {"startLoop", startLoop},
        {"onLoopEnd", endLoop},
        {"getLoopTimes", getLoopTimes},
    };
    return family;
}

}  // namespace lumora
