#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include <nlohmann/json.hpp>

namespace mtp {

/// A JSON object in memory, with typed reads that return the caller's default for a missing value or one of
/// another type. Reading a missing key adds it with the value null.
class Json11Utils {
public:
    virtual ~Json11Utils() = default;

    /// Replaces the document with the members of the parsed text, which are none if it is not an object.
    /// Returns false, and changes nothing, if the text is not valid JSON or is nested too deeply.
    bool initWithString(const std::string& text);
    /// Replaces the document with the members of `json`. Returns false, and changes nothing, if it is
    /// not an object.
    bool initWithJson(const nlohmann::json& json);
    /// Returns the document as one line of JSON, sorted by key.
    std::string dumpString() const;

    /// Returns the number rounded towards zero, or the nearest int if it is out of range.
    int getIntegerForKey(const std::string& key, int defaultValue);
    float getFloatForKey(const std::string& key, float defaultValue);
    /// Returns the value, which is null if the key was missing. The reference is valid until the document
    /// is replaced.
    const nlohmann::json& getJsonForKey(const std::string& key);
    /// Returns the bytes of a Base64 text, or `defaultData` if the value is not one.
    virtual std::vector<uint8_t> getDataForKey(const std::string& key,
                                               const std::vector<uint8_t>& defaultData);
    /// Stores `value` and marks the document as changed.
    void setJsonForKey(const std::string& key, nlohmann::json value);

protected:
    /// True if something was stored since the owner last cleared the mark.
    bool dirty_ = false;

private:
    nlohmann::json data_ = nlohmann::json::object();
};

/// Adds the elements of a JSON array to `*set`; those that are not strings count as "". Returns false, and
/// changes nothing, if `json` is not an array.
bool json2SetString(const nlohmann::json& json, std::set<std::string>* set);

}  // namespace mtp
