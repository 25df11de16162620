#include "engine_ext/JsonText.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

std::string compactText(const json& value) {
    return value.dump(-1, ' ', false, json::error_handler_t::replace);
}

}  // namespace

std::string spacedJsonText(const json& value) {
    if (!value.is_structured())
        return compactText(value);

    std::string text;
    for (const auto& [name, item] : value.items()) {
        if (!text.empty())
            text += ", ";
        if (value.is_object())
            text += compactText(name) + ": ";
        text += spacedJsonText(item);
    }
    return value.is_object() ? '{' + text + '}' : '[' + text + ']';
}
