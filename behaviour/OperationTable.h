#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"

namespace behaviour {

class Agent;

/// A function that trees call by its name.
struct Operation {
    using Type = engine::Value::Type;

    std::string name;
    /// The type of each argument: Boolean, Integer, Float or String.
    std::vector<Type> parameters;
    /// The type of the result, or None if there is none. An Integer is a Status.
    Type result = Type::None;
    /// Receives the agent whose tree makes the call, and a value of the right type for each parameter.
    std::function<engine::Value(Agent&, const std::vector<engine::Value>&)> call;
};

/// The operations that the trees of one class of agents can call.
class OperationTable {
public:
    /// Adds the operation. Its name must not be taken.
    void add(Operation operation);

    /// Returns the operation, which lives as long as the table, or null if there is none of that name.
    const Operation* find(std::string_view name) const;
    /// Returns all operations by name.
    const std::map<std::string, Operation, std::less<>>& getAll() const { return operations_; }

private:
    std::map<std::string, Operation, std::less<>> operations_;
};

}  // namespace behaviour
