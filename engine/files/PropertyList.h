#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "engine/base/Value.h"

namespace engine {

/// The root of an XML property list, or an empty value when the text is not one.
Value parsePropertyList(const char* bytes, size_t length);

/// What the dictionary holds under that key, or an empty value.
const Value& entryOf(const ValueMap& dictionary, std::string_view key);

/// The value as an XML property list. Empty values become empty texts, since the format knows none.
std::string formatPropertyList(const Value& root);

}  // namespace engine
