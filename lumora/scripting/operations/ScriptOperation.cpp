#include "lumora/scripting/operations/ScriptOperation.h"

namespace lumora {

QuorvelOrvManager* ScriptCall::findScene() {
    QuorvelOrvManager* const manager = tree_.getQuorvelOrvManager();
    return subScenePath_ ? manager->getQuorvelOrvManagerByPath(*subScenePath_, error_) : manager;
}

void ScriptOperation::addTo(behaviour::OperationTable& table, bool isStep) const {
    table.add(makeOperation(name_, isStep, false));
    if (!subSceneName_.empty())
        table.add(makeOperation(subSceneName_, isStep, true));
}

behaviour::Operation ScriptOperation::makeOperation(const std::string& name, bool isStep,
                                                    bool isInSubScene) const {
    const size_t textsBefore = size_t{isStep} + size_t{isInSubScene};
    std::vector<ScriptCall::Type> parameters(textsBefore, ScriptCall::Type::String);
    parameters.insert(parameters.end(), parameters_.begin(), parameters_.end());

    const auto call = [run = run_, isStep, isInSubScene](behaviour::Agent& agent,
                                                         const std::vector<engine::Value>& arguments) {
        orv::OrvBehaviacTree& tree = static_cast<orv::OrvBehaviacTree&>(agent);
        const std::string blockId = isStep ? arguments.front().asString() : std::string();
        if (isStep)
            tree.onTreeStepStart(blockId);
        ScriptCall call(tree, arguments, isStep ? 1 : 0);
        if (isInSubScene)
            call.enterSubScene();
        const engine::Value result = run(call);
        tree.processError(blockId, call.getError());
        tree.endIfTooMuchIsStored();
        return result;
    };
    return {name, parameters, result_, call};
}

}  // namespace lumora
