/*
 * Turns a table entry into operations that a tree can call, and resolves the scene a call acts on.
 * Each call peels off the leading texts, runs the body on the rest and then reports its error.
 */
#include "lumora/scripting/operations/ScriptOperation.h"

namespace lumora {

QuorvelOrvManager* ScriptCall::findScene() {
    return subScenePath_ ? getOwnScene().getQuorvelOrvManagerByPath(*subScenePath_, error) : &getOwnScene();
}

void ScriptOperation::addTo(behaviour::OperationTable& table, bool isStep) const {
    table.add(makeOperation(name_, isStep, false));
    if (!subSceneName_.empty())
        table.add(makeOperation(subSceneName_, isStep, true));
}

behaviour::Operation ScriptOperation::makeOperation(const std::string& name, bool isStep,
                                                    bool isInSubScene) const {
    // A step for an embedded scene has two leading texts, the block id and then the path. A value
    // for the own scene has none.
    const size_t textsBefore = size_t{isStep} + size_t{isInSubScene};
    std::vector<Value::Type> parameters(textsBefore, Value::Type::String);
    parameters.insert(parameters.end(), parameters_.begin(), parameters_.end());

    const auto call = [run = run_, isStep, isInSubScene, textsBefore](behaviour::Agent& agent,
                                                                      const std::vector<Value>& arguments) {
        orv::OrvBehaviacTree& tree = static_cast<orv::OrvBehaviacTree&>(agent);
        const std::string blockId = isStep ? arguments.front().asString() : std::string();
        std::optional<std::string> subScenePath;
        if (isInSubScene)
            subScenePath = arguments[textsBefore - 1].asString();
        // The start is announced before the body runs, so that whatever the body reports follows
        // it.
        if (isStep)
            tree.onTreeStepStart(blockId);
        ScriptCall call(tree, std::move(subScenePath));
        const Value result = run(call, arguments.data() + textsBefore);
        // Values pass an empty block id here.
        tree.processError(blockId, call.error);
        tree.endIfTooMuchIsStored();
        return result;
    };
    return {name, parameters, result_, call};
}

}  // namespace lumora
