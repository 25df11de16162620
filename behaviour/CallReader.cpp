/*
 * Parses a call or a condition by recursive descent and builds the Call that a tree node runs
 * later. The read methods take what they recognize off the front of text_, so a reader serves for
 * one text only. The first failure sets the error, and its false passes up through the callers.
 * Names are looked up and types checked during reading, which leaves Call::run() with nothing but
 * number conversions.
 */
#include "behaviour/CallReader.h"

#include <fast_float/fast_float.h>

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/base/Strings.h"

namespace behaviour {
namespace {

using engine::Value;
using Type = Operation::Type;

// Deeper nesting is rejected, because its only use would be to overflow the stack.
constexpr int maximumDepth = 20;

// The left side's type decides for both, because readCondition() lets a text meet only another
// text. Truth values and numbers are compared as floats.
template <typename Compare>
Value compare(Agent& /*agent*/, const std::vector<Value>& sides) {
    if (sides[0].getType() == Type::String)
        return Value(Compare()(sides[0].asString(), sides[1].asString()));
    return Value(Compare()(sides[0].asFloat(), sides[1].asFloat()));
}

// A symbol that begins like another one comes before it.
const Operation comparisons[] = {
    {"==", {Type::None, Type::None}, Type::Boolean, compare<std::equal_to<>>},
    {"!=", {Type::None, Type::None}, Type::Boolean, compare<std::not_equal_to<>>},
    {"<=", {Type::None, Type::None}, Type::Boolean, compare<std::less_equal<>>},
    {">=", {Type::None, Type::None}, Type::Boolean, compare<std::greater_equal<>>},
    {"<", {Type::None, Type::None}, Type::Boolean, compare<std::less<>>},
    {">", {Type::None, Type::None}, Type::Boolean, compare<std::greater<>>},
};

const char* nameOf(Type type) {
    switch (type) {
        case Type::Boolean:
            return "a truth value";
        case Type::Integer:
        case Type::Float:
            return "a number";
        case Type::String:
            return "a text";
        default:
            return "nothing";
    }
}

// Spelled out for ASCII, so the result does not depend on the locale.
bool isNameCharacter(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           (character >= '0' && character <= '9') || character == '_';
}

}  // namespace

// A call counts as its operation's declared result, so types can be checked before anything runs.
Type CallReader::Operand::getType() const {
    return calls.empty() ? constant.getType() : calls.front().operation->result;
}

bool CallReader::readCall(Call* call) {
    Operand operand;
    if (!readOperand(0, &operand) || !readEnd())
        return false;
    // A lone constant such as 5 is a valid operand but gives an action nothing to run.
    if (operand.calls.empty())
        return fail("a constant where a call is needed");
    *call = std::move(operand.calls.front());
    return true;
}

bool CallReader::readCondition(Call* call) {
    Operand left;
    if (!readOperand(0, &left))
        return false;
    // skip() also consumes the symbol it finds, and the search stops there. For "<= 3" the entry
    // "<=" matches first; "<" would leave "= 3" behind.
    const auto comparison = std::find_if(std::begin(comparisons), std::end(comparisons),
                                         [&](const Operation& each) { return skip(each.name); });
    if (comparison == std::end(comparisons)) {
        // A number is accepted here too, since the condition node takes the result with asBool().
        if (left.calls.empty() || left.getType() == Type::None || left.getType() == Type::String)
            return fail("a condition needs a comparison, or a call that returns a truth value");
        *call = std::move(left.calls.front());
        return readEnd();
    }
    Operand right;
    if (!readOperand(0, &right) || !readEnd())
        return false;
    // A text can only be compared with a text, and a call without a result with nothing. A truth
    // value may meet a number.
    if (left.getType() == Type::None || right.getType() == Type::None ||
        (left.getType() == Type::String) != (right.getType() == Type::String)) {
        return fail(
            engine::format("%s is compared with %s", nameOf(left.getType()), nameOf(right.getType())));
    }
    // The table of comparisons is static, so this pointer stays valid for as long as the tree.
    call->operation = &*comparison;
    addArgument(call, std::move(left));
    addArgument(call, std::move(right));
    return true;
}

bool CallReader::readOperand(int depth, Operand* operand) {
    // The outermost operand has depth 0, so 20 levels are read and an operand at depth 20 is
    // refused.
    if (depth == maximumDepth)
        return fail("calls are nested too deeply");
    skipSpace();
    if (text_.empty())
        return fail("the text ends too early");
    if (text_.front() == '\'')
        return readText(operand);
    // A number has to begin with a digit or a minus sign, so .5 is not read as one.
    if (text_.front() == '-' || (text_.front() >= '0' && text_.front() <= '9'))
        return readNumber(operand);

    const std::string name(readName());
    // These two words are taken before the operations are searched, so an operation of that name
    // could not be called.
    if (name == "true" || name == "false") {
        operand->constant = Value(name == "true");
        return true;
    }
    Call call;
    call.operation = operations_.find(name);
    if (!call.operation)
        return fail("there is no operation \"" + name + "\"");
    if (!readArguments(depth, &call))
        return false;
    operand->calls.push_back(std::move(call));
    return true;
}

bool CallReader::readArguments(int depth, Call* call) {
    const Operation& operation = *call->operation;
    // The parentheses are required even if the operation has no parameters.
    if (!skip("("))
        return fail(operation.name + " has no list of arguments");
    for (const Type wanted : operation.parameters) {
        Operand argument;
        // A comma is due before each argument but the first. If one of two arguments is missing,
        // the closing parenthesis stands here instead and the call is refused.
        if (!call->arguments.empty() && !skip(","))
            return fail(engine::format("%s needs %zu arguments", operation.name.c_str(),
                                       operation.parameters.size()));
        if (!readOperand(depth + 1, &argument))
            return false;
        if (!isConvertible(argument.getType(), wanted)) {
            return fail(engine::format("argument %zu of %s is %s and must be %s", call->arguments.size() + 1,
                                       operation.name.c_str(), nameOf(argument.getType()), nameOf(wanted)));
        }
        addArgument(call, std::move(argument));
    }
    // After the last parameter only the parenthesis may follow; a comma here means that there are
    // too many arguments.
    return skip(")") || fail(engine::format("%s takes only %zu arguments", operation.name.c_str(),
                                            operation.parameters.size()));
}

void CallReader::addArgument(Call* call, Operand operand) {
    const size_t index = call->arguments.size();
    // For a call the constant is a mere placeholder that keeps the indexes in step. In add(1,
    // count()) the inner call gets argumentIndex 1, and Call::run() puts its result there.
    call->arguments.push_back(convert(std::move(operand.constant), call->operation->parameters[index]));
    for (Call& inner : operand.calls) {
        inner.argumentIndex = index;
        call->innerCalls.push_back(std::move(inner));
    }
}

bool CallReader::readText(Operand* operand) {
    std::string text;
    for (size_t i = 1; i < text_.size(); ++i) {
        if (text_[i] == '\'') {
            text_.remove_prefix(i + 1);
            operand->constant = Value(text);
            return true;
        }
        // A backslash makes the next character part of the text, whatever it is: \' gives a quote
        // that does not end the text, and \n gives the letter n.
        if (text_[i] == '\\' && i + 1 < text_.size())
            ++i;
        text += text_[i];
    }
    return fail("a text has no closing quote");
}

bool CallReader::readNumber(Operand* operand) {
    double number = 0;
    const char* const begin = text_.data();
    const auto result = fast_float::from_chars(begin, begin + text_.size(), number);
    // The number is parsed as a double but must also fit a float: 1e39 is refused here, and so is
    // -inf, which fast_float accepts.
    if (result.ec != std::errc() || !std::isfinite(static_cast<float>(number)))
        return fail("a number cannot be read");
    const std::string_view digits = text_.substr(0, static_cast<size_t>(result.ptr - begin));
    text_.remove_prefix(digits.size());
    // 5 becomes an Integer, while 5.0 and 5e0 become Floats because of how they are written.
    // 3000000000 exceeds 32 bits and becomes a Float as well.
    const bool isInteger =
        digits.find_first_of(".eE") == std::string_view::npos && number >= INT32_MIN && number <= INT32_MAX;
    operand->constant = isInteger ? Value(static_cast<int32_t>(number)) : Value(static_cast<float>(number));
    return true;
}

bool CallReader::readEnd() {
    skipSpace();
    return text_.empty() || fail("something follows the end: " + std::string(text_));
}

void CallReader::skipSpace() {
    // If only space is left, the search returns npos, and the minimum turns that into the whole
    // length; removing more than there is would be undefined.
    text_.remove_prefix(std::min(text_.find_first_not_of(" \t\r\n"), text_.size()));
}

bool CallReader::skip(std::string_view symbol) {
    skipSpace();
    if (text_.substr(0, symbol.size()) != symbol)
        return false;
    text_.remove_prefix(symbol.size());
    return true;
}

std::string_view CallReader::readName() {
    const auto end = std::find_if_not(text_.begin(), text_.end(), isNameCharacter);
    // The name is a view into the caller's text, so it stays valid after the prefix is removed.
    const std::string_view name = text_.substr(0, static_cast<size_t>(end - text_.begin()));
    text_.remove_prefix(name.size());
    return name;
}

bool CallReader::fail(const std::string& error) {
    error_ = error;
    return false;
}

}  // namespace behaviour
