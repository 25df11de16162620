#include <algorithm>
#include <cmath>

#include "engine/base/Strings.h"
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

using orv::OrvBehaviacTree;

/// Returns the sum with six decimals. Further ones are cut, not rounded.
std::string addUp(float number, float amount) {
    constexpr float scale = 1000000;
    constexpr double limit = 9223372036854775807.0;
    const double scaled = (number + amount) * scale;
    const double whole = std::isnan(scaled) ? 0 : std::trunc(std::clamp(scaled, -limit, limit));
    return engine::format("%f", static_cast<double>(static_cast<float>(whole / scale)));
}

void updateSubSceneVariables(QuorvelOrvManager& scene, const std::string& path,
                             const std::string& displayName, QuorvelErrorInfo& error) {
    if (NotifyDevelopmentDelegate* const delegate = scene.getNotifyDevelopmentDelegate()) {
        delegate->onUpdateSubQuorvelVariables(
            {&scene, scene.getQuorvelOrvManagerByPath(path, error), displayName});
    } else {
        error = {QuorvelErrorInfo::parameter,
                 "没有找到更新子quorvel的所有程序变量的代理:displayName" + displayName};
    }
}

}  // namespace

OperationFamily getVariableOperations() {
    OperationFamily family;

    family.steps = {
        {"setGlobalDataVar", &QuorvelOrvManager::setGlobalDataVar},
        {"setCustomDataVar", &QuorvelOrvManager::setCustomDataVar},
        {"setCoderDataVar", "setSubQuorvelCoderDataVar", &QuorvelOrvManager::setCoderDataVar},
        {"addCustomDataVar",
         [](QuorvelOrvManager& scene, const std::string& name, float amount, QuorvelErrorInfo& error) {
             scene.setCustomDataVar(name, addUp(scene.getCustomFloat(name, error), amount));
         }},
        {"updateSubQuorvelVariables", updateSubSceneVariables},

        {"globalListVarAdd", &QuorvelOrvManager::listVarAdd},
        {"globalListVarDeleteAll", &QuorvelOrvManager::listVarDeleteAll},
        {"globalListVarDeleteOne", &QuorvelOrvManager::listVarDeleteOne},
        {"globalListVarInsertBefore", &QuorvelOrvManager::listVarInsertBefore},
        {"globalListVarReplace", &QuorvelOrvManager::listVarReplace},
    };

    family.values = {
        {"getGlobalString", &QuorvelOrvManager::getGlobalString},
        {"getGlobalFloat", &QuorvelOrvManager::getGlobalFloat},
        {"getCustomString", &QuorvelOrvManager::getCustomString},
        {"getCustomFloat", &QuorvelOrvManager::getCustomFloat},
        {"getCoderString", &QuorvelOrvManager::getCoderString},
        {"getCoderFloat", &QuorvelOrvManager::getCoderFloat},

        {"storageTemporaryVariables", &OrvBehaviacTree::storageTemporaryVariables},
        {"storageTemporaryVariablesString", &OrvBehaviacTree::storageTemporaryVariablesString},
        {"storageTemporaryVariableBool", &OrvBehaviacTree::storageTemporaryVariableBool},
        {"getLocalTreeFloat", &OrvBehaviacTree::getLocalTreeFloat},
        {"getLocalTreeString", &OrvBehaviacTree::getLocalTreeString},

        {"getFunBoolVar", &OrvBehaviacTree::getFunBoolVar},
        {"getFunStringVar", &OrvBehaviacTree::getFunStringVar},
        {"addFunLocalBoolToMap", &OrvBehaviacTree::addFunLocalBoolToMap},
        {"addFunLocalStringToMap", &OrvBehaviacTree::addFunLocalStringToMap},
        {"clearFunLocalMap", &OrvBehaviacTree::clearFunLocalMap},

        {"globalListVarCount", &QuorvelOrvManager::listVarCount},
        {"globalListVarHasValue", &QuorvelOrvManager::listVarHasValue},
        {"globalListVarIndexValue", &QuorvelOrvManager::listVarIndexValue},
        {"globalListVarFindValueID", &QuorvelOrvManager::listVarFindValueID},
    };
    return family;
}

}  // namespace lumora
