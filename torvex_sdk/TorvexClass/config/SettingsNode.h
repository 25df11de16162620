#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <initializer_list>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "torvex_sdk/TorvexClass/tools/Json.h"

/// A value in a settings file that knows its place there. Whoever reads the settings through it has their
/// mistakes logged, each once, with the file, the place and the word. It refers to the value, which must
/// outlive it.
class SettingsNode {
public:
    /// The place of a file's whole content is the file's name.
    SettingsNode(const Json& value, std::string place = {});

    const Json& json() const { return value_; }
    const std::string& place() const { return place_; }

    /// Returns the elements of an array, or none if the value is something else.
    std::vector<SettingsNode> elements() const;

    // These ask an object for a member. Whatever is asked for may be there; see checkNames(). A member that
    // is null counts as missing.

    bool contains(std::string_view name) const;
    /// Returns null if there is no such member.
    SettingsNode at(std::string_view name) const;
    /// Return `fallback` if there is no such member. One of another type reads as 0, false or "", and the
    /// object is rejected; only a flag of another type, such as 1, is just logged.
    int getInt(std::string_view name, int fallback = 0) const;
    double getDouble(std::string_view name, double fallback = 0) const;
    bool getBool(std::string_view name, bool fallback = false) const;
    std::string getString(std::string_view name) const;
    /// Returns the same as contains(), but rejects the object if it has no such member.
    bool require(std::string_view name) const;

    /// Returns what `find` knows about the word in this place: a pointer or an optional, which is empty for a
    /// misspelt word. It is also empty if there is no word.
    template <typename Find>
    auto lookUp(const Find& find) const {
        auto found = find(jsonString(value_));
        if (!found && !value_.is_null())
            logUnknown(value_);
        return found;
    }

    /// Returns the row of a table whose `name` is the word in this place, or null if there is none.
    template <typename Row, size_t rowCount>
    const Row* lookUp(const Row (&rows)[rowCount], std::string_view Row::*name) const {
        return lookUp([&](const std::string& word) {
            const auto* const found =
                std::find_if(rows, rows + rowCount, [&](const Row& row) { return row.*name == word; });
            return found != rows + rowCount ? found : nullptr;
        });
    }

    /// Returns whether a value tells true or false. 0 can only mean false.
    static bool isFlag(const Json& value) { return value.is_boolean() || value == 0; }

    /// Logs the members that nobody has asked for, and that are none of `others`: they are misspelt.
    void checkNames(std::initializer_list<std::string_view> others = {}) const;
    /// Logs a word that means nothing in this place.
    void logUnknown(const Json& word) const;
    /// Logs a mistake in spite of which the value is used.
    void tolerate(const std::string& mistake) const;
    /// Returns whether there was such a mistake, and so something else may happen than its author wants.
    bool hasMistake() const { return hasMistake_; }
    /// Logs why the value cannot be used.
    void reject(const std::string& reason) const;
    /// Returns whether the value was never rejected. If it was, something else would happen than its author
    /// wants, so it should have no effect.
    bool isUsable() const { return isUsable_; }

private:
    const Json& read(std::string_view name, bool (Json::*isWanted)() const noexcept,
                     const char* wanted) const;

    const Json& value_;
    const std::string place_;
    // Reading finds out all of these.
    mutable std::set<std::string, std::less<>> knownNames_;
    mutable bool hasMistake_ = false;
    mutable bool isUsable_ = true;
};
