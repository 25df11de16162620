#include "engine_ext/JsonText.h"

#include <cmath>

#include <nlohmann/json.hpp>

#include "engine/base/Strings.h"

using nlohmann::json;
using nlohmann::ordered_json;

namespace {

// Writing a value is recursive, so a deeper one could overflow the stack.
constexpr int deepestNesting = 200;

// Each value takes up to a hundred bytes, and most are parsed between two frames. The longest list has the
// price of each ad unit in each of 240 countries.
constexpr int mostValues = 500'000;

/// Returns whether a text is worth parsing. It counts brackets and commas, and leaves the rest to the parser.
/// The parser's own callback could watch the limits too, but it makes a list of many objects take minutes.
bool isWithinLimits(std::string_view text) {
    int depth = 0;
    int values = 0;
    bool isInString = false;
    for (size_t i = 0; i < text.size() && depth <= deepestNesting && values <= mostValues; i++) {
        const char character = text[i];
        if (character == '"') {
            isInString = !isInString;
        } else if (isInString) {
            i += character == '\\';  // skips what is escaped
        } else if (character == '[' || character == '{') {
            depth++;
            values++;
        } else if (character == ']' || character == '}') {
            depth--;
        } else if (character == ',') {
            values++;
        }
    }
    return depth <= deepestNesting && values <= mostValues;
}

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
    if (isWithinLimits(text)) {
        *value = Value::parse(text, nullptr, false);
        if (!value->is_discarded())
            return true;
    }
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

std::string findJsonFault(std::string_view text) {
    if (!isWithinLimits(text))
        return "It is nested too deeply or has too many values.";
    try {
        const json value = json::parse(text);
    } catch (const json::exception& error) {
        // It also quotes what was read last, which can be a key or a token.
        const std::string fault = error.what();
        return fault.substr(0, fault.find("; last read"));
    }
    return {};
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
