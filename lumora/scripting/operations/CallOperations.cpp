/*
 * Each operation is a function that takes the ScriptCall and some texts, and getCallOperations
 * enters it in a table under its script name. Loops, functions and requests share one path: clear
 * what the tree has polled, adopt a new waiter and hand it to startWaiting. The end and the count
 * of a loop are then reached through the tree's getLoopWaiter. Messages are sent directly, without
 * a waiter.
 */
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/NotifyDevelopmentWaiter.h"
#include "lumora/scripting/waiters/TreeWaiters.h"

/// Operations that reach other trees and the game: loops, functions, messages and requests.
namespace lumora {
namespace {

using engine::Node;

void startLoop(ScriptCall& call, const std::string& body) {
    // The body's name serves as the block's id.
    call.tree.onTreeStepStart(body);
    // Clearing comes before startWaiting, here and in the other operations that wait, so that it
    // cannot wipe out anything the new waiter sets.
    call.tree.clearPolled();
    call.tree.startWaiting(engine::adopt(new LoopWaiter(&call.tree, &call.getOwnScene(), body)), call.error);
}

// Does nothing, and reports nothing, if the tree has no loop waiter.
void endLoop(ScriptCall& call) {
    if (LoopWaiter* const loop = call.tree.getLoopWaiter())
        loop->onLoopEnd();
}

// Gives 0 outside a loop. The count is turned into a float, like the other numbers that scripts
// get.
float getLoopTimes(ScriptCall& call) {
    const LoopWaiter* const loop = call.tree.getLoopWaiter();
    return loop ? static_cast<float>(loop->getLoopTimes()) : 0;
}

void callFunction(ScriptCall& call, const std::string& function) {
    // Uses findScene and not getOwnScene, so that one function can serve both of its names in the
    // table.
    QuorvelOrvManager* const scene = call.findScene();
    call.tree.clearPolled();
    call.tree.startWaiting(engine::adopt(new SubTreeWaiter(&call.tree, scene, function)), call.error);
}

// ---- Requests to the game. The function and its parameter are temporary texts. The game gets the request
// even if its node is missing.

void startRequest(ScriptCall& call, const std::string& function, const std::string& parameter, bool wait,
                  Node* node) {
    call.tree.clearPolled();
    // Requests that do not wait take this path too; `wait` is simply passed to the waiter.
    call.tree.startWaiting(
        engine::adopt(new NotifyDevelopmentWaiter(&call.tree, function, parameter, wait, node)), call.error);
}

// With `wait` as a template parameter, both forms have the same parameters and can be entered in
// the table without a wrapper.
template <bool wait>
void notify(ScriptCall& call, const std::string& functionName) {
    startRequest(call, call.getText(functionName), "", wait, nullptr);
}

template <bool wait>
void notifyWithParam(ScriptCall& call, const std::string& functionName, const std::string& parameterName) {
    // C++ leaves the order in which arguments are evaluated open. The locals fix it, so the
    // function is read before its parameter.
    const std::string function = call.getText(functionName);
    const std::string parameter = call.getText(parameterName);
    startRequest(call, function, parameter, wait, nullptr);
}

template <bool wait>
void notifyWithParamAndNode(ScriptCall& call, const std::string& functionName,
                            const std::string& parameterName, const std::string& key) {
    const std::string function = call.getText(functionName);
    const std::string parameter = call.getText(parameterName);
    // The node is looked up after both texts have been read, and a null result is passed on.
    startRequest(call, function, parameter, wait, call.findNode(key));
}

template <bool wait>
void notifyWithParamAndSubSceneNode(ScriptCall& call, const std::string& functionName,
                                    const std::string& parameterName, const std::string& path,
                                    const std::string& key) {
    const std::string function = call.getText(functionName);
    const std::string parameter = call.getText(parameterName);
    // The path starts from the scene that the tree belongs to, and a failed lookup is reported in
    // `call.error`.
    startRequest(call, function, parameter, wait,
                 call.getOwnScene().getSuborvNodeByKey(path, key, call.error));
}

}  // namespace

OperationFamily getCallOperations() {
    OperationFamily family;

    family.steps = {
        {"customFunc", "orvCustomFunc", callFunction},
        {"messageSend",
         [](ScriptCall& call, const std::string& key, const std::string& valueName) {
             // `key` is used as it stands, whereas `valueName` is the name of a temporary text
             // that is read first.
             call.getOwnScene().messageSend(key, call.getText(valueName));
         }},

        {"notifyDevelopment", notify<false>},
        {"notifyDevelopmentWait", notify<true>},
        {"notifyDevelopmentWithParam", notifyWithParam<false>},
        {"notifyDevelopmentWithParamWait", notifyWithParam<true>},
        {"notifyDevelopmentWithParamAndNode", notifyWithParamAndNode<false>},
        {"notifyDevelopmentWithParamAndNodeWait", notifyWithParamAndNode<true>},
        {"notifyDevelopmentWithParamAndSuborvNode", notifyWithParamAndSubSceneNode<false>},
        {"notifyDevelopmentWithParamAndSuborvNodeWait", notifyWithParamAndSubSceneNode<true>},
    };

    // This table takes functions with and without a result: only getLoopTimes returns a value.
    family.values = {
        {"startLoop", startLoop},
        {"onLoopEnd", endLoop},
        {"getLoopTimes", getLoopTimes},
    };
    return family;
}

}  // namespace lumora
