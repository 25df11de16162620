/*
 * Holds a JSON object and reads typed values from it. The readers all go through getJsonForKey and
 * check the type before converting, so a null from a missing key ends in the default. Only
 * setJsonForKey marks the document as changed; replacing it does not.
 */
#include "engine_ext/texmerge/Json11Utils.h"

#include <algorithm>
#include <limits>

#include "engine/base/Base64.h"
#include "engine_ext/JsonText.h"

using nlohmann::json;

namespace mtp {

bool Json11Utils::initWithString(const std::string& text) {
    json parsed;
    if (!parseJsonText(text, &parsed))
        return false;
    // Valid JSON of another type, such as [1], leaves an empty object and still counts as success.
    data_ = parsed.is_object() ? std::move(parsed) : json::object();
    return true;
}

bool Json11Utils::initWithJson(const json& json) {
    if (!json.is_object())
        return false;
    data_ = json;
    return true;
}

std::string Json11Utils::dumpString() const {
    return spacedJsonText(data_);
}

int Json11Utils::getIntegerForKey(const std::string& key, int defaultValue) {
    const json& value = getJsonForKey(key);
    if (!value.is_number())
        return defaultValue;
    using Limits = std::numeric_limits<int>;
    // Clamps before the cast, which is undefined for a double out of range: 3e9 gives 2147483647,
    // and -2.9 gives -2.
    return static_cast<int>(std::clamp<double>(value.get<double>(), Limits::min(), Limits::max()));
}

float Json11Utils::getFloatForKey(const std::string& key, float defaultValue) {
    const json& value = getJsonForKey(key);
    return value.is_number() ? value.get<float>() : defaultValue;
}

const json& Json11Utils::getJsonForKey(const std::string& key) {
    // operator[] inserts null for a missing key, so this cannot be const, and the key then appears
    // in dumpString().
    return data_[key];
}

std::vector<uint8_t> Json11Utils::getDataForKey(const std::string& key,
                                                const std::vector<uint8_t>& defaultData) {
    const json& value = getJsonForKey(key);
    if (!value.is_string())
        return defaultData;
    std::vector<uint8_t> data = engine::decodeBase64(value.get<std::string>());
    // An empty result counts as no data, so a stored "" also gives the default.
    return data.empty() ? defaultData : data;
}

void Json11Utils::setJsonForKey(const std::string& key, json value) {
    data_[key] = std::move(value);
    dirty_ = true;
}

// Duplicates collapse in the set: ["a", "a", 3] adds "a" and "".
bool json2SetString(const json& json, std::set<std::string>* set) {
    if (!json.is_array())
        return false;
    for (const auto& element : json)
        set->insert(element.is_string() ? element.get<std::string>() : std::string());
    return true;
}

}  // namespace mtp
