#include "torvex_sdk/TorvexClass/tools/Json.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

/// Cuts a number to a whole one and limits it to the range of `Integer`.
template <typename Integer>
Integer wholeNumber(const Json& value) {
    using Limits = std::numeric_limits<Integer>;
    if (value.is_number_unsigned())
        return static_cast<Integer>(std::min<uint64_t>(value.get<uint64_t>(), Limits::max()));
    if (value.is_number_integer())
        return static_cast<Integer>(std::clamp<int64_t>(value.get<int64_t>(), Limits::min(), Limits::max()));

    const double number = jsonDouble(value);
    if (std::isnan(number))
        return 0;
    // The highest integer may round up as a double, which is then out of range itself.
    if (number >= static_cast<double>(Limits::max()))
        return Limits::max();
    return static_cast<Integer>(std::max(number, static_cast<double>(Limits::min())));
}

const Json& null() {
    static const Json value;
    return value;
}

}  // namespace

const Json& jsonAt(const Json& value, std::string_view name) {
    const Json::object_t& members = jsonObject(value);
    const auto found = members.find(name);
    return found == members.end() ? null() : found->second;
}

const Json& jsonAt(const Json& value, size_t index) {
    const Json::array_t& elements = jsonArray(value);
    return index < elements.size() ? elements[index] : null();
}

std::string jsonString(const Json& value) {
    return value.is_string() ? value.get<std::string>() : std::string();
}

int jsonInt(const Json& value) {
    return wholeNumber<int>(value);
}

int64_t jsonInt64(const Json& value) {
    return wholeNumber<int64_t>(value);
}

double jsonDouble(const Json& value) {
    return value.is_number() ? value.get<double>() : 0;
}

bool jsonBool(const Json& value) {
    return value.is_boolean() && value.get<bool>();
}

const Json::array_t& jsonArray(const Json& value) {
    static const Json::array_t none;
    return value.is_array() ? value.get_ref<const Json::array_t&>() : none;
}

const Json::object_t& jsonObject(const Json& value) {
    static const Json::object_t none;
    return value.is_object() ? value.get_ref<const Json::object_t&>() : none;
}
