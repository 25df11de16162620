/*
 * Lets scripts read and write variables in two places: the scene manager holds the global, custom
 * and coder variables and the lists, and the tree holds temporary and function-local ones. The
 * manager's setters used here take texts, so a number is formatted before it is stored. Most
 * bodies pass straight on to the manager or the tree, and hand over the call's error where the
 * function accepts one.
 */
#include <cmath>

#include "engine/base/Strings.h"
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

/// Returns the sum with six decimals. Further ones are cut, not rounded.
std::string addUp(float number, float amount) {
    // Below 16 the sum is scaled to a whole number under 16,000,000, which fits an int and which a
    // float still holds exactly. The conversion drops the rest: 0.0000019 scales to about 1.9,
    // becomes 1 and ends as "0.000001", where formatting alone would round up to "0.000002".
    const float sum = number + amount;
    // From 16 on a float has no seventh decimal to cut, and scaling would change the others.
    if (std::abs(sum) < 16)
        return engine::format("%f", static_cast<int>(sum * 1000000) / 1000000.0);
    // NaN also arrives here, since it fails the comparison above, and is written as zero. A sum of
    // 20.5 gives "20.500000".
    return engine::format("%f", std::isnan(sum) ? 0.0 : double(sum));
}

// ---- Variables. `read` and `set` are the manager's functions for one kind of them.

template <auto read>
auto readVariable(ScriptCall& call, const std::string& name) {
    // The getter's own return type, text or float, becomes the result type that the operation
    // declares to the tree. The variable is read from the tree's own scene.
    return (call.getOwnScene().*read)(name, call.error);
}

template <auto set>
void setVariable(ScriptCall& call, const std::string& name, const std::string& value) {
    (call.getOwnScene().*set)(name, value);
}

// Reads the variable as a float and stores the sum as a text: 1.5 plus 0.25 is stored as
// "1.750000".
void addToVariable(ScriptCall& call, const std::string& name, float amount) {
    QuorvelOrvManager& scene = call.getOwnScene();
    scene.setCustomDataVar(name, addUp(scene.getCustomFloat(name, call.error), amount));
}

// Unlike the other setters, this one can write to an embedded scene. The coder getters in the
// table below read from the tree's own scene.
void setCoderVariable(ScriptCall& call, const std::string& name, const std::string& value) {
    if (QuorvelOrvManager* const scene = call.findScene())
        scene->setCoderDataVar(name, value);
}

void updateSubSceneVariables(ScriptCall& call, const std::string& path, const std::string& displayName) {
    QuorvelOrvManager& scene = call.getOwnScene();
    // The delegate is checked first. Without one, the path is not looked up, so a wrong path shows
    // only as the missing delegate.
    if (NotifyDevelopmentDelegate* const delegate = scene.getNotifyDevelopmentDelegate()) {
        // A path that leads to no scene sets the error but does not hold back the call, so a
        // delegate has to expect a null second manager.
        delegate->onUpdateSubQuorvelVariables(
            {&scene, scene.getQuorvelOrvManagerByPath(path, call.error), displayName});
    } else {
        call.error = {QuorvelErrorInfo::parameter,
                      "没有找到更新子quorvel的所有程序变量的代理:displayName" + displayName};
    }
}

}  // namespace

OperationFamily getVariableOperations() {
    OperationFamily family;

    family.steps = {
        {"setGlobalDataVar", setVariable<&QuorvelOrvManager::setGlobalDataVar>},
        {"setCustomDataVar", setVariable<&QuorvelOrvManager::setCustomDataVar>},
        {"setCoderDataVar", "setSubQuorvelCoderDataVar", setCoderVariable},
        {"addCustomDataVar", addToVariable},
        {"updateSubQuorvelVariables", updateSubSceneVariables},

        {"globalListVarAdd", [](ScriptCall& call, const std::string& list,
                                const std::string& value) { call.getOwnScene().listVarAdd(list, value); }},
        {"globalListVarDeleteAll",
         [](ScriptCall& call, const std::string& list) { call.getOwnScene().listVarDeleteAll(list); }},
        {"globalListVarDeleteOne",
         [](ScriptCall& call, const std::string& list, int index) {
             // The list steps that take an index hand the call's error to the manager, while
             // adding a value and emptying the list do not. What the manager sets there is
             // reported with this block's id.
             call.getOwnScene().listVarDeleteOne(list, index, call.error);
         }},
        {"globalListVarInsertBefore",
         [](ScriptCall& call, const std::string& list, int index, const std::string& value) {
             call.getOwnScene().listVarInsertBefore(list, index, value, call.error);
         }},
        {"globalListVarReplace",
         [](ScriptCall& call, const std::string& list, int index, const std::string& value) {
             call.getOwnScene().listVarReplace(list, index, value, call.error);
         }},
    };

    // Being a value means having no block id, not being free of side effects: several of these
    // write to the tree's variables. Those that return nothing give the calling expression an
    // empty value.
    family.values = {
        {"getGlobalString", readVariable<&QuorvelOrvManager::getGlobalString>},
        {"getGlobalFloat", readVariable<&QuorvelOrvManager::getGlobalFloat>},
        {"getCustomString", readVariable<&QuorvelOrvManager::getCustomString>},
        {"getCustomFloat", readVariable<&QuorvelOrvManager::getCustomFloat>},
        {"getCoderString", readVariable<&QuorvelOrvManager::getCoderString>},
        {"getCoderFloat", readVariable<&QuorvelOrvManager::getCoderFloat>},

        {"storageTemporaryVariables", [](ScriptCall& call, const std::string& name,
                                         float value) { call.tree.storageTemporaryVariables(name, value); }},
        {"storageTemporaryVariablesString",
         [](ScriptCall& call, const std::string& name, const std::string& value) {
             call.tree.storageTemporaryVariablesString(name, value);
         }},
        {"storageTemporaryVariableBool",
         [](ScriptCall& call, bool value) { call.tree.storageTemporaryVariableBool(value); }},
        {"getLocalTreeFloat", [](ScriptCall& call, const std::string& name) { return call.getNumber(name); }},
        {"getLocalTreeString", [](ScriptCall& call, const std::string& name) { return call.getText(name); }},

        {"getFunBoolVar",
         [](ScriptCall& call, const std::string& name) { return call.tree.getFunBoolVar(name); }},
        {"getFunStringVar",
         [](ScriptCall& call, const std::string& name) { return call.tree.getFunStringVar(name); }},
        {"addFunLocalBoolToMap", [](ScriptCall& call, const std::string& name,
                                    bool value) { call.tree.addFunLocalBoolToMap(name, value); }},
        {"addFunLocalStringToMap",
         [](ScriptCall& call, const std::string& name, const std::string& value) {
             // Function-local variables are stored in the tree and not in a scene, so these
             // operations have no form for embedded scenes.
             call.tree.addFunLocalStringToMap(name, value);
         }},
        {"clearFunLocalMap", [](ScriptCall& call) { call.tree.clearFunLocalMap(); }},

        {"globalListVarCount",
         [](ScriptCall& call, const std::string& list) { return call.getOwnScene().listVarCount(list); }},
        {"globalListVarHasValue",
         [](ScriptCall& call, const std::string& list, const std::string& value) {
             // No error is passed on here, unlike in the two lookups below, so a script can use
             // this to test for a value first.
             return call.getOwnScene().listVarHasValue(list, value);
         }},
        {"globalListVarIndexValue",
         [](ScriptCall& call, const std::string& list, int index) {
             return call.getOwnScene().listVarIndexValue(list, index, call.error);
         }},
        {"globalListVarFindValueID",
         [](ScriptCall& call, const std::string& list, const std::string& value) {
             return call.getOwnScene().listVarFindValueID(list, value, call.error);
         }},
    };
    return family;
}

}  // namespace lumora
