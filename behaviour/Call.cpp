/*
 * Evaluates a call from the inside out: the inner calls run first, and their results are converted
 * and put among the constants before the operation itself is called.
 */
#include "behaviour/Call.h"

namespace behaviour {

using Type = Operation::Type;

bool isConvertible(Type given, Type wanted) {
    const auto isNumber = [](Type type) { return type == Type::Integer || type == Type::Float; };
    return given == wanted || wanted == Type::None || (isNumber(given) && isNumber(wanted));
}

engine::Value convert(engine::Value value, Type wanted) {
    if (wanted == Type::Integer)
        return engine::Value(value.asInt());
    if (wanted == Type::Float)
        return engine::Value(value.asFloat());
    return value;
}

engine::Value Call::run(Agent& agent) const {
    if (innerCalls.empty())
        return operation->call(agent, arguments);
    // Agents share the tree, so the results go into a copy and the stored arguments stay as they
    // were read.
    std::vector<engine::Value> values = arguments;
    for (const Call& inner : innerCalls) {
        const size_t index = inner.argumentIndex;
        values[index] = convert(inner.run(agent), operation->parameters[index]);
    }
    return operation->call(agent, values);
}

}  // namespace behaviour
