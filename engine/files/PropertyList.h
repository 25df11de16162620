#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

#include "engine/base/Value.h"

namespace engine {

/// A hundred times the game's longest list. The values take much more memory than the text.
constexpr size_t longestPropertyList = 4 << 20;

/// Parses an XML property list and returns its root, or a null Value if the input is not a valid one or
/// longer than that. Then `*fault` tells why, for the log, unless it is null.
Value parsePropertyList(const char* bytes, size_t length, std::string* fault = nullptr);

/// Returns the value stored under `key`, or a null Value if there is none.
const Value& entryOf(const ValueMap& dictionary, std::string_view key);

/// Parses the numbers in a string such as "{{1,2},{3,4}}". Missing and non-finite numbers become 0.
void readNumbers(const Value& value, float* numbers, size_t count);
template <size_t count>
std::array<float, count> numbersOf(const Value& value) {
    std::array<float, count> numbers;
    readNumbers(value, numbers.data(), count);
    return numbers;
}

/// Serialises `root` as an XML property list. Null values are written as empty strings, because the
/// format has no null.
std::string formatPropertyList(const Value& root);

}  // namespace engine
