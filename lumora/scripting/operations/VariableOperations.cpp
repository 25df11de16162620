#include <algorithm>
#include <cmath>

#include "engine/base/Strings.h"
#include "lumora/scripting/BTManger.h"
#include "lumora/scripting/NotifyDevelopmentDelegate.h"
#include "lumora/scripting/ScriptNumbers.h"
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

using orv::OrvBehaviacTree;
using List = std::vector<ScriptText>;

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

/// Returns true if the list has an item at the index. Otherwise sets `error`, whose text begins with
/// `purpose`.
bool hasItem(const List& list, int index, const char* purpose, const std::string& name,
             QuorvelErrorInfo& error) {
    if (index >= 0 && static_cast<size_t>(index) < list.size())
        return true;
    error = {QuorvelErrorInfo::target, engine::format("%s下标【%d】超出的全局数组【%s】的上限【%zu】",
                                                      purpose, index, name.c_str(), list.size())};
    return false;
}

float findItem(QuorvelOrvManager& scene, const std::string& name, const std::string& value,
               QuorvelErrorInfo& error) {
    const List& list = scene.getGlobalVector(name);
    const auto found = std::find(list.begin(), list.end(), value);
    if (found != list.end())
        return static_cast<float>(found - list.begin());
    error = {QuorvelErrorInfo::target, "数组【" + name + "】中没有找到【" + value + "】"};
    return 0;
}

}  // namespace

OperationFamily getVariableOperations() {
    OperationFamily family;

    family.steps = {
        {"setGlobalDataVar",
         [](const std::string& name, const std::string& value) {
             BTManger::getInstance()->setGlobalDataVar(name, value);
         }},
        {"setCustomDataVar", &QuorvelOrvManager::setCustomDataVar},
        {"setCoderDataVar", "setSubQuorvelCoderDataVar", &QuorvelOrvManager::setCoderDataVar},
        {"addCustomDataVar",
         [](QuorvelOrvManager& scene, const std::string& name, float amount, QuorvelErrorInfo& error) {
             const float number = readScriptNumber(scene.getCustomString(name, error));
             scene.setCustomDataVar(name, addUp(number, amount));
         }},
        {"updateSubQuorvelVariables", updateSubSceneVariables},

        {"globalListVarAdd", [](QuorvelOrvManager& scene, const std::string& list,
                                const std::string& value) { scene.getGlobalVector(list).push_back(value); }},
        {"globalListVarDeleteAll",
         [](QuorvelOrvManager& scene, const std::string& list) { scene.getGlobalVector(list).clear(); }},
        {"globalListVarDeleteOne",
         [](QuorvelOrvManager& scene, const std::string& name, int index, QuorvelErrorInfo& error) {
             List& list = scene.getGlobalVector(name);
             if (hasItem(list, index, "删除的", name, error))
                 list.erase(list.begin() + index);
         }},
        {"globalListVarInsertBefore",
         [](QuorvelOrvManager& scene, const std::string& name, int index, const std::string& value,
            QuorvelErrorInfo& error) {
             List& list = scene.getGlobalVector(name);
             if (hasItem(list, index, "插入时，", name, error))
                 list.insert(list.begin() + index, value);
         }},
        {"globalListVarReplace",
         [](QuorvelOrvManager& scene, const std::string& name, int index, const std::string& value,
            QuorvelErrorInfo& error) {
             List& list = scene.getGlobalVector(name);
             if (hasItem(list, index, "替换时，", name, error))
                 list[static_cast<size_t>(index)] = value;
         }},
    };

    family.values = {
        {"getGlobalString",
         [](const std::string& name, QuorvelErrorInfo& error) {
             return BTManger::getInstance()->getGlobalDataVar(name, error);
         }},
        {"getGlobalFloat",
         [](const std::string& name, QuorvelErrorInfo& error) {
             return readScriptNumber(BTManger::getInstance()->getGlobalDataVar(name, error));
         }},
        {"getCustomString", &QuorvelOrvManager::getCustomString},
        {"getCustomFloat",
         [](QuorvelOrvManager& scene, const std::string& name, QuorvelErrorInfo& error) {
             return readScriptNumber(scene.getCustomString(name, error));
         }},
        {"getCoderString", &QuorvelOrvManager::getCoderString},
        {"getCoderFloat",
         [](QuorvelOrvManager& scene, const std::string& name, QuorvelErrorInfo& error) {
             return readScriptNumber(scene.getCoderString(name, error));
         }},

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

        {"globalListVarCount",
         [](QuorvelOrvManager& scene, const std::string& list) {
             return static_cast<float>(scene.getGlobalVector(list).size());
         }},
        {"globalListVarHasValue",
         [](QuorvelOrvManager& scene, const std::string& name, const std::string& value) {
             const List& list = scene.getGlobalVector(name);
             return std::find(list.begin(), list.end(), value) != list.end();
         }},
        {"globalListVarIndexValue",
         [](QuorvelOrvManager& scene, const std::string& name, int index, QuorvelErrorInfo& error) {
             const List& list = scene.getGlobalVector(name);
             return hasItem(list, index, "取值时", name, error) ? list[static_cast<size_t>(index)]
                                                                : ScriptText();
         }},
        {"globalListVarFindValueID", findItem},
    };
    return family;
}

}  // namespace lumora
