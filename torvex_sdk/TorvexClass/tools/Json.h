#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "engine_ext/JsonText.h"

/// How the SDK reads and writes JSON. parseJsonText() parses a text and compactJsonText() writes one; the
/// functions below read values from outside. None of them throws. A header that only mentions JSON includes
/// <nlohmann/json_fwd.hpp> instead of this file.

using Json = nlohmann::json;
/// Is written with its members in the order in which they were added, whereas Json sorts them by name.
using OrderedJson = nlohmann::ordered_json;

/// Returns the member `name` of an object or the element `index` of an array, or null if `value` has none.
/// The reference lives as long as `value`, so none of the functions that return one takes a temporary.
const Json& jsonAt(const Json& value, std::string_view name);
const Json& jsonAt(const Json& value, size_t index);
template <typename Key>
const Json& jsonAt(const Json&& temporary, const Key& key) = delete;

/// Return `value` as the named type, or "", 0, false or an empty container if it has another type. A number
/// is cut to a whole one where necessary and limited to the range of the result. A container lives as long as
/// `value`.
std::string jsonString(const Json& value);
int jsonInt(const Json& value);
int64_t jsonInt64(const Json& value);
double jsonDouble(const Json& value);
bool jsonBool(const Json& value);
const Json::array_t& jsonArray(const Json& value);
const Json::array_t& jsonArray(const Json&& temporary) = delete;
const Json::object_t& jsonObject(const Json& value);
const Json::object_t& jsonObject(const Json&& temporary) = delete;

/// Read a member by its name or an element by its index in the same way: jsonString(reply, "url").
template <typename Key>
std::string jsonString(const Json& parent, const Key& key) {
    return jsonString(jsonAt(parent, key));
}
template <typename Key>
int jsonInt(const Json& parent, const Key& key) {
    return jsonInt(jsonAt(parent, key));
}
template <typename Key>
int64_t jsonInt64(const Json& parent, const Key& key) {
    return jsonInt64(jsonAt(parent, key));
}
template <typename Key>
double jsonDouble(const Json& parent, const Key& key) {
    return jsonDouble(jsonAt(parent, key));
}
template <typename Key>
bool jsonBool(const Json& parent, const Key& key) {
    return jsonBool(jsonAt(parent, key));
}
template <typename Key>
const Json::array_t& jsonArray(const Json& parent, const Key& key) {
    return jsonArray(jsonAt(parent, key));
}
template <typename Key>
const Json::array_t& jsonArray(const Json&& temporary, const Key& key) = delete;
template <typename Key>
const Json::object_t& jsonObject(const Json& parent, const Key& key) {
    return jsonObject(jsonAt(parent, key));
}
template <typename Key>
const Json::object_t& jsonObject(const Json&& temporary, const Key& key) = delete;
