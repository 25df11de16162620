#pragma once

#include <cstddef>
#include <vector>

#include "behaviour/OperationTable.h"

namespace behaviour {

/// A call of an operation as it stands in a tree. Each argument is a constant or the result of an inner call.
struct Call {
    /// Runs the inner calls in the order of their arguments, then the operation, and returns its result.
    engine::Value run(Agent& agent) const;

    const Operation* operation = nullptr;
    /// The arguments, already of the operation's types. One that an inner call computes is empty.
    std::vector<engine::Value> arguments;
    std::vector<Call> innerCalls;
    /// For an inner call: the index of the outer call's argument that it computes.
    size_t argumentIndex = 0;
};

/// Returns true if an argument of type `given` can be passed to a parameter of type `wanted`: integers and
/// floats convert to each other, and None takes anything.
bool isConvertible(Operation::Type given, Operation::Type wanted);
/// Converts between integers and floats. Any other value is returned unchanged.
engine::Value convert(engine::Value value, Operation::Type wanted);

}  // namespace behaviour
