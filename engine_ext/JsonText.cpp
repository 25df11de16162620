#include "engine_ext/JsonText.h"

#include <cmath>

#include <nlohmann/json.hpp>

#include "engine/base/Strings.h"

using nlohmann::json;
using nlohmann::ordered_json;

namespace {

// Writing a value is recursive, so a deeper one could overflow the stack.
constexpr int deepestNesting = 200;

/// Appends `value` to `*text`, with `blank` behind each comma and colon.
template <typename Value>
void write(const Value& value, const char* blank, std::string* text) {
    if (value.is_number_float()) {
        const double number = value.template get<double>();
        *text += std::isfinite(number) ? engine::format("%.17g", number) : "null";
        return;
    }
    if (!value.is_structured()) {
        *text += value.dump(-1, ' ', false, Value::error_handler_t::replace);
        return;
    }

    *text += value.is_object() ? '{' : '[';
    bool isFirst = true;
    for (const auto& [name, item] : value.items()) {
        if (!isFirst)
            text->append(",").append(blank);
        isFirst = false;
        if (value.is_object()) {
            write(Value(name), blank, text);
            text->append(":").append(blank);
        }
        write(item, blank, text);
    }
    *text += value.is_object() ? '}' : ']';
}

template <typename Value>
std::string written(const Value& value, const char* blank) {
    std::string text;
    write(value, blank, &text);
    return text;
}

template <typename Value>
bool parse(std::string_view text, Value* value) {
    bool isTooDeep = false;
    const auto watchDepth = [&isTooDeep](int depth, typename Value::parse_event_t, Value&) {
        isTooDeep |= depth > deepestNesting;
        return !isTooDeep;
    };
    *value = Value::parse(text, watchDepth, false);
    if (!value->is_discarded() && !isTooDeep)
        return true;
    *value = nullptr;
    return false;
}

}  // namespace

bool parseJsonText(std::string_view text, json* value) {
    return parse(text, value);
}

bool parseJsonText(std::string_view text, ordered_json* value) {
    return parse(text, value);
}

std::string spacedJsonText(const json& value) {
    return written(value, " ");
}

std::string compactJsonText(const json& value) {
    return written(value, "");
}

std::string compactJsonText(const ordered_json& value) {
    return written(value, "");
}
