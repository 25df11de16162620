/*
 * Gives scripts their variables and lists, all of which are kept as text. Global variables go
 * through BTManger, while custom and coder variables are looked up in maps of this object. The
 * float getters fetch the text first and then parse it with readScriptNumber. The list methods
 * work on what getGlobalVector returns for a name, and those that take an index have hasItem check
 * it before they touch the list.
 */
#include <algorithm>

#include "engine/base/Strings.h"
#include "lumora/scripting/BTManger.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/ScriptNumbers.h"

namespace lumora {

// ---- Variables

std::string QuorvelOrvManager::readVariable(const TextMap& variables, const std::string& name,
                                            QuorvelErrorInfo& error) const {
    const auto found = variables.find(name);
    // The cast picks the std::string base, so the caller gets a plain copy that does not count
    // towards the total of ScriptText.
    if (found != variables.end())
        return static_cast<const std::string&>(found->second);
    // A variable may itself hold an empty text, so the empty result alone does not prove that it
    // is missing.
    error = {QuorvelErrorInfo::target, "[" + quorvelId_ + "]中的没有找到[" + name + "]变量"};
    return {};
}

std::string QuorvelOrvManager::getGlobalString(const std::string& name, QuorvelErrorInfo& error) const {
    return BTManger::getInstance()->getGlobalDataVar(name, error);
}

// Parsing sets no error of its own: "12.5px" gives 12.5 and "abc" gives 0, both silently.
float QuorvelOrvManager::getGlobalFloat(const std::string& name, QuorvelErrorInfo& error) const {
    return readScriptNumber(getGlobalString(name, error));
}

void QuorvelOrvManager::setGlobalDataVar(const std::string& name, const std::string& value) {
    BTManger::getInstance()->setGlobalDataVar(name, value);
}

std::string QuorvelOrvManager::getCustomString(const std::string& name, QuorvelErrorInfo& error) const {
    return readVariable(customVariables_, name, error);
}

// A missing variable sets `error` in readVariable and comes back as an empty text, which parses to
// 0.
float QuorvelOrvManager::getCustomFloat(const std::string& name, QuorvelErrorInfo& error) const {
    return readScriptNumber(getCustomString(name, error));
}

std::string QuorvelOrvManager::getCoderString(const std::string& name, QuorvelErrorInfo& error) const {
    return readVariable(coderVariables_, name, error);
}

float QuorvelOrvManager::getCoderFloat(const std::string& name, QuorvelErrorInfo& error) const {
    return readScriptNumber(getCoderString(name, error));
}

// ---- Lists

/// Returns true if the list has an item at the index. Otherwise sets `error`, whose text begins with
/// `purpose`.
bool QuorvelOrvManager::hasItem(const std::string& list, int index, const char* purpose,
                                QuorvelErrorInfo& error) {
    // Valid indexes run from 0 to size - 1. With three items, 0 to 2 pass, while 3 and -1 fail; an
    // empty list has no valid index.
    const size_t size = getGlobalVector(list).size();
    if (index >= 0 && static_cast<size_t>(index) < size)
        return true;
    error = {QuorvelErrorInfo::target, engine::format("%s下标【%d】超出的全局数组【%s】的上限【%zu】",
                                                      purpose, index, list.c_str(), size)};
    return false;
}

void QuorvelOrvManager::setList(const std::string& name, const std::vector<std::string>& items) {
    // Replaces the former items. Each text is turned into a ScriptText, so the new contents are
    // counted and the old ones are taken off the total.
    getGlobalVector(name).assign(items.begin(), items.end());
}

void QuorvelOrvManager::listVarAdd(const std::string& name, const std::string& value) {
    // The new item adds its length plus 100 to the total of ScriptText, so a text of 5 characters
    // counts as 105.
    getGlobalVector(name).push_back(value);
}

float QuorvelOrvManager::listVarCount(const std::string& name) {
    // A float holds whole numbers exactly up to 16,777,216, so counts below that are exact.
    return static_cast<float>(getGlobalVector(name).size());
}

void QuorvelOrvManager::listVarDeleteAll(const std::string& name) {
    getGlobalVector(name).clear();
}

void QuorvelOrvManager::listVarDeleteOne(const std::string& name, int index, QuorvelErrorInfo& error) {
    std::vector<ScriptText>& list = getGlobalVector(name);
    // Later items move down by one: deleting index 1 from [a, b, c] leaves [a, c], and c is then
    // at index 1.
    if (hasItem(name, index, "删除的", error))
        list.erase(list.begin() + index);
}

// Returns the index of the first match: looking for b in [a, b, b] gives 1. The 0 for a missing
// value is also the index of the first item, so only `error` tells the two apart.
float QuorvelOrvManager::listVarFindValueID(const std::string& name, const std::string& value,
                                            QuorvelErrorInfo& error) {
    const std::vector<ScriptText>& list = getGlobalVector(name);
    const auto found = std::find(list.begin(), list.end(), value);
    if (found != list.end())
        return static_cast<float>(found - list.begin());
    error = {QuorvelErrorInfo::target, "数组【" + name + "】中没有找到【" + value + "】"};
    return 0;
}

// Sets no error, which makes it the one to ask when a missing value is an ordinary case.
bool QuorvelOrvManager::listVarHasValue(const std::string& name, const std::string& value) {
    const std::vector<ScriptText>& list = getGlobalVector(name);
    return std::find(list.begin(), list.end(), value) != list.end();
}

std::string QuorvelOrvManager::listVarIndexValue(const std::string& name, int index,
                                                 QuorvelErrorInfo& error) {
    // The check has to come first, because operator[] of a vector does not test the index.
    if (!hasItem(name, index, "取值时", error))
        return {};
    return getGlobalVector(name)[static_cast<size_t>(index)];
}

// The index must be that of an existing item: inserting b at 1 into [a, c] gives [a, b, c], but
// index 2 is refused there, as is any index for an empty list. Use listVarAdd to append.
void QuorvelOrvManager::listVarInsertBefore(const std::string& name, int index, const std::string& value,
                                            QuorvelErrorInfo& error) {
    std::vector<ScriptText>& list = getGlobalVector(name);
    if (hasItem(name, index, "插入时，", error))
        list.insert(list.begin() + index, value);
}

void QuorvelOrvManager::listVarReplace(const std::string& name, int index, const std::string& value,
                                       QuorvelErrorInfo& error) {
    // The assignment swaps in the cost of the new text along with its characters, so the total
    // stays right.
    if (hasItem(name, index, "替换时，", error))
        getGlobalVector(name)[static_cast<size_t>(index)] = value;
}

}  // namespace lumora
