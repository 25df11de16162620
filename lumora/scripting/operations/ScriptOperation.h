#pragma once

#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "behaviour/OperationTable.h"
#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Node.h"
#include "lumora/scripting/OrvBehaviacTree.h"
#include "lumora/scripting/QuorvelErrorInfo.h"
#include "lumora/scripting/QuorvelOrvManager.h"

namespace lumora {

/// One call of an operation. Its body looks up here what the arguments name.
///
/// The order of the lookups is the order in which scripts get their errors. So give each its own statement,
/// or put them in braces: C++ does not order the arguments of a function.
class ScriptCall {
public:
    /// The call acts on the embedded scene at `subScenePath`, or without a path on the tree's own scene.
    ScriptCall(orv::OrvBehaviacTree& caller, std::optional<std::string> subScenePath)
        : tree(caller), subScenePath_(std::move(subScenePath)) {}

    /// Returns the node with that key if it is a T. Otherwise returns null and sets `error`.
    template <typename T = engine::Node>
    T* findNode(const std::string& key) {
        const QuorvelOrvManager& own = getOwnScene();
        return subScenePath_ ? own.getSuborvNodeByKey<T>(*subScenePath_, key, error)
                             : own.getNodeByKey<T>(key, error);
    }
    /// Returns the manager of the scene that the call acts on. If there is no such embedded scene, returns
    /// null and sets `error`.
    QuorvelOrvManager* findScene();
    /// Returns the manager of the tree's own scene.
    QuorvelOrvManager& getOwnScene() const { return *tree.getQuorvelOrvManager(); }

    /// Return the tree's temporary number or text of that name. A missing one reads as 0 or "", and is
    /// reported at once.
    float getNumber(const std::string& name) const { return tree.getLocalTreeFloat(name); }
    std::string getText(const std::string& name) const { return tree.getLocalTreeString(name); }
    /// Returns the point that two temporary numbers make. Reads `x` first.
    engine::Vec2 getPoint(const std::string& x, const std::string& y) const {
        return {getNumber(x), getNumber(y)};
    }

    /// The agent of the tree that makes the call.
    orv::OrvBehaviacTree& tree;
    /// What went wrong. It is reported when the operation ends, with the id of its block.
    QuorvelErrorInfo error;

private:
    std::optional<std::string> subScenePath_;
};

/// An entry in the table of an operation family. OperationFamilies.h tells how to write one.
class ScriptOperation {
public:
    template <typename Body>
    ScriptOperation(const char* name, Body body) : ScriptOperation(name, "", body) {}
    template <typename Body>
    ScriptOperation(const char* name, const char* subSceneName, Body body)
        : name_(name), subSceneName_(subSceneName) {
        setBody(std::function(body));
    }

    /// Adds the operation to the table, and its second form if it has one. A step has a block id.
    void addTo(behaviour::OperationTable& table, bool isStep) const;

private:
    using Value = engine::Value;

    template <typename Result, typename... Arguments>
    void setBody(const std::function<Result(ScriptCall&, Arguments...)>& body) {
        parameters_ = {toValue(std::remove_cvref_t<Arguments>()).getType()...};
        if constexpr (!std::is_void_v<Result>)
            result_ = toValue(Result()).getType();
        run_ = [body](ScriptCall& call, const Value* arguments) {
            return run(body, call, arguments, std::index_sequence_for<Arguments...>());
        };
    }
    template <typename Result, typename... Arguments, size_t... index>
    static Value run(const std::function<Result(ScriptCall&, Arguments...)>& body, ScriptCall& call,
                     [[maybe_unused]] const Value* arguments, std::index_sequence<index...>) {
        if constexpr (std::is_void_v<Result>) {
            body(call, fromValue<std::remove_cvref_t<Arguments>>(arguments[index])...);
            return Value();
        } else {
            return toValue(body(call, fromValue<std::remove_cvref_t<Arguments>>(arguments[index])...));
        }
    }

    template <typename T>
    static T fromValue(const Value& value) {
        if constexpr (std::is_same_v<T, bool>)
            return value.asBool();
        else if constexpr (std::is_same_v<T, int>)
            return value.asInt();
        else if constexpr (std::is_same_v<T, float>)
            return value.asFloat();
        else
            return value.asString();
    }
    template <typename T>
    static Value toValue(const T& value) {
        if constexpr (std::is_same_v<T, behaviour::Status>)
            return Value(static_cast<int32_t>(value));
        else
            return Value(value);
    }

    behaviour::Operation makeOperation(const std::string& name, bool isStep, bool isInSubScene) const;

    std::string name_;
    std::string subSceneName_;
    std::vector<Value::Type> parameters_;
    Value::Type result_ = Value::Type::None;
    std::function<Value(ScriptCall&, const Value* arguments)> run_;
};

/// The operations of one subject.
struct OperationFamily {
    /// Those that a block of the editor stands for. Their first argument is the block's id, which the trace
    /// delegate gets before the operation and with its error.
    std::vector<ScriptOperation> steps;
    /// Those that are arguments of others. They have no block id.
    std::vector<ScriptOperation> values;
};

}  // namespace lumora
