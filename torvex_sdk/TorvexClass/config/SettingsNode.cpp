#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

#include <algorithm>
#include <utility>

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

/// Returns the place of what is called `name` in `parent`. Names from outside can have any length and depth,
/// and each of thousands of values has a place.
std::string placeIn(const std::string& parent, std::string_view name) {
    constexpr size_t longEnough = 300;
    return parent.size() < longEnough ? fmt::format("{}/{:.100}", parent, name) : parent;
}

void logMistake(const std::string& place, const std::string& mistake) {
    torvex::logErrorOnce("The settings have a mistake at {}: {:.100}", place, mistake);
}

}  // namespace

SettingsNode::SettingsNode(const Json& value, std::string place) : value_(value), place_(std::move(place)) {}

std::vector<SettingsNode> SettingsNode::elements() const {
    if (!value_.is_array() && !value_.is_null())
        reject("this is not a list");
    std::vector<SettingsNode> nodes;
    for (const Json& element : jsonArray(value_))
        nodes.emplace_back(element, placeIn(place_, std::to_string(nodes.size())));
    return nodes;
}

bool SettingsNode::contains(std::string_view name) const {
    knownNames_.emplace(name);
    return !jsonAt(value_, name).is_null();
}

SettingsNode SettingsNode::at(std::string_view name) const {
    knownNames_.emplace(name);
    return {jsonAt(value_, name), placeIn(place_, name)};
}

/// Returns the member, which must be there. Rejects the object if it has another type.
const Json& SettingsNode::read(std::string_view name, bool (Json::*isWanted)() const noexcept,
                               const char* wanted) const {
    const Json& member = jsonAt(value_, name);
    if (!(member.*isWanted)())
        reject(fmt::format("\"{}\" is not {}", name, wanted));
    return member;
}

int SettingsNode::getInt(std::string_view name, int fallback) const {
    return contains(name) ? jsonInt(read(name, &Json::is_number, "a number")) : fallback;
}

double SettingsNode::getDouble(std::string_view name, double fallback) const {
    return contains(name) ? jsonDouble(read(name, &Json::is_number, "a number")) : fallback;
}

bool SettingsNode::getBool(std::string_view name, bool fallback) const {
    if (!contains(name))
        return fallback;
    const Json& flag = jsonAt(value_, name);
    if (!isFlag(flag))
        logMistake(place_, fmt::format("\"{}\" is not true or false", name));
    return jsonBool(flag);
}

std::string SettingsNode::getString(std::string_view name) const {
    return contains(name) ? jsonString(read(name, &Json::is_string, "a text")) : std::string();
}

bool SettingsNode::require(std::string_view name) const {
    const bool isThere = contains(name);
    if (!isThere)
        reject(fmt::format("\"{}\" is missing", name));
    return isThere;
}

void SettingsNode::checkNames(std::initializer_list<std::string_view> others) const {
    for (const auto& [name, member] : jsonObject(value_))
        if (!knownNames_.contains(name) && std::find(others.begin(), others.end(), name) == others.end())
            logUnknown(name);
}

void SettingsNode::logUnknown(const Json& word) const {
    torvex::logErrorOnce("The settings have a mistake at {}: {:.100} is unknown", place_,
                         compactJsonText(word));
}

void SettingsNode::tolerate(const std::string& mistake) const {
    hasMistake_ = true;
    logMistake(place_, mistake);
}

void SettingsNode::reject(const std::string& reason) const {
    isUsable_ = false;
    logMistake(place_, reason);
}
