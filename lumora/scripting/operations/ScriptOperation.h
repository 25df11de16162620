#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "behaviour/OperationTable.h"
#include "engine/base/Value.h"
#include "engine/scene/Node.h"
#include "lumora/scripting/OrvBehaviacTree.h"
#include "lumora/scripting/QuorvelErrorInfo.h"
#include "lumora/scripting/QuorvelOrvManager.h"

namespace lumora {

/// The value of the tree's temporary number or text whose name is the argument.
struct TemporaryNumber {
    float value = 0;
    operator float() const { return value; }
};
struct TemporaryText : std::string {
    using std::string::string;
    TemporaryText(std::string text) : std::string(std::move(text)) {}
};

/// One call of an operation. It gives the parameters of the operation's body their values.
class ScriptCall {
public:
    using Type = engine::Value::Type;

    /// Begins with the argument at index `first`. The arguments must outlive the call.
    ScriptCall(orv::OrvBehaviacTree& tree, const std::vector<engine::Value>& arguments, size_t first)
        : tree_(tree), arguments_(arguments), next_(first) {}

    /// Makes the call act on the embedded scene whose path is the next argument.
    void enterSubScene() { subScenePath_ = takeText(); }

    /// Returns the value for the next parameter of the body. For a reference to a node, a scene or another
    /// object that is a pointer. Once one of them is missing, nothing more is looked up.
    template <typename Parameter>
    auto take() {
        using T = std::remove_cvref_t<Parameter>;
        if constexpr (std::is_same_v<T, orv::OrvBehaviacTree>) {
            return &tree_;
        } else if constexpr (std::is_same_v<T, QuorvelErrorInfo>) {
            return &error_;
        } else if constexpr (std::is_same_v<T, QuorvelOrvManager>) {
            return require(findScene());
        } else if constexpr (std::is_same_v<T, QuorvelOrvManager*>) {
            return findScene();
        } else if constexpr (std::derived_from<T, engine::Node>) {
            return require(findNode<T>());
        } else if constexpr (std::is_pointer_v<T>) {
            return findNode<std::remove_pointer_t<T>>();
        } else if constexpr (std::is_same_v<T, TemporaryNumber>) {
            const std::string name = takeText();
            return TemporaryNumber{isTargetMissing_ ? 0 : tree_.getLocalTreeFloat(name)};
        } else if constexpr (std::is_same_v<T, TemporaryText>) {
            const std::string name = takeText();
            return TemporaryText(isTargetMissing_ ? std::string() : tree_.getLocalTreeString(name));
        } else if constexpr (std::is_same_v<T, bool>) {
            return takeValue().asBool();
        } else if constexpr (std::is_same_v<T, int>) {
            return takeValue().asInt();
        } else if constexpr (std::is_same_v<T, float>) {
            return takeValue().asFloat();
        } else {
            static_assert(std::is_same_v<T, std::string>,
                          "see OperationFamilies.h for the types of parameters");
            return takeText();
        }
    }

    /// Returns the type of the argument that take() takes for the parameter, or None if it takes none.
    template <typename Parameter>
    static constexpr Type getArgumentType() {
        using T = std::remove_cvref_t<Parameter>;
        if constexpr (std::is_same_v<T, orv::OrvBehaviacTree> || std::is_same_v<T, QuorvelErrorInfo> ||
                      std::is_same_v<std::remove_pointer_t<T>, QuorvelOrvManager>)
            return Type::None;
        if constexpr (std::is_same_v<T, bool>)
            return Type::Boolean;
        if constexpr (std::is_same_v<T, int>)
            return Type::Integer;
        if constexpr (std::is_same_v<T, float>)
            return Type::Float;
        return Type::String;
    }

    /// Returns true once a node or scene that the body needs was not found. The body must not run then.
    bool isTargetMissing() const { return isTargetMissing_; }
    const QuorvelErrorInfo& getError() const { return error_; }

private:
    template <typename T>
    T* findNode() {
        const std::string key = takeText();
        if (isTargetMissing_)
            return nullptr;
        const QuorvelOrvManager& manager = *tree_.getQuorvelOrvManager();
        return subScenePath_ ? manager.getSuborvNodeByKey<T>(*subScenePath_, key, error_)
                             : manager.getNodeByKey<T>(key, error_);
    }
    template <typename T>
    T* require(T* target) {
        isTargetMissing_ = isTargetMissing_ || !target;
        return target;
    }
    QuorvelOrvManager* findScene();
    const engine::Value& takeValue() { return arguments_[next_++]; }
    std::string takeText() { return takeValue().asString(); }

    orv::OrvBehaviacTree& tree_;
    const std::vector<engine::Value>& arguments_;
    size_t next_;
    std::optional<std::string> subScenePath_;
    QuorvelErrorInfo error_;
    bool isTargetMissing_ = false;
};

/// An entry in the table of an operation family. OperationFamilies.h tells how to write one.
class ScriptOperation {
public:
    template <typename Body>
    ScriptOperation(const char* name, Body body) : ScriptOperation(name, "", body) {}
    template <typename Body>
    ScriptOperation(const char* name, const char* subSceneName, Body body)
        : name_(name), subSceneName_(subSceneName) {
        if constexpr (std::is_class_v<Body>)
            setBody(body, withoutClass(&Body::operator()));
        else
            setBody(body, signatureOf(body));
    }

    /// Adds the operation to the table, and its second form if it has one. A step has a block id.
    void addTo(behaviour::OperationTable& table, bool isStep) const;

private:
    template <typename Result, typename... Parameters>
    struct Signature {};
    template <typename Result, typename Class, typename... Parameters>
    static Signature<Result, Parameters...> withoutClass(Result (Class::*)(Parameters...) const) {
        return {};
    }
    template <typename Result, typename Class, typename... Parameters>
    static Signature<Result, Class&, Parameters...> signatureOf(Result (Class::*)(Parameters...) const) {
        return {};
    }
    template <typename Result, typename Class, typename... Parameters>
    static Signature<Result, Class&, Parameters...> signatureOf(Result (Class::*)(Parameters...)) {
        return {};
    }
    template <typename Result, typename... Parameters>
    static Signature<Result, Parameters...> signatureOf(Result (*)(Parameters...)) {
        return {};
    }

    /// Passes a value that ScriptCall::take() returned for this type of parameter.
    template <typename Parameter, typename Value>
    static decltype(auto) pass(Value& value) {
        if constexpr (std::is_pointer_v<Value> && std::is_reference_v<Parameter>)
            return *value;
        else
            return static_cast<Value&>(value);
    }

    template <typename Body, typename Result, typename... Parameters>
    void setBody(Body body, Signature<Result, Parameters...>) {
        for (const ScriptCall::Type type :
             {ScriptCall::getArgumentType<Parameters>()..., ScriptCall::Type::None}) {
            if (type != ScriptCall::Type::None)
                parameters_.push_back(type);
        }
        if constexpr (!std::is_void_v<Result>)
            result_ = toValue(Result()).getType();
        run_ = [body](ScriptCall& call) {
            // The braces have the values taken in the order of the parameters.
            std::tuple<decltype(call.take<Parameters>())...> values{call.take<Parameters>()...};
            return std::apply(
                [&](auto&... value) {
                    if constexpr (std::is_void_v<Result>) {
                        if (!call.isTargetMissing())
                            std::invoke(body, pass<Parameters>(value)...);
                        return engine::Value();
                    } else {
                        return toValue(call.isTargetMissing()
                                           ? Result()
                                           : std::invoke(body, pass<Parameters>(value)...));
                    }
                },
                values);
        };
    }

    static engine::Value toValue(behaviour::Status status) {
        return engine::Value(static_cast<int32_t>(status));
    }
    template <typename T>
    static engine::Value toValue(const T& result) {
        return engine::Value(result);
    }

    behaviour::Operation makeOperation(const std::string& name, bool isStep, bool isInSubScene) const;

    std::string name_;
    std::string subSceneName_;
    std::vector<ScriptCall::Type> parameters_;
    ScriptCall::Type result_ = ScriptCall::Type::None;
    std::function<engine::Value(ScriptCall&)> run_;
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
