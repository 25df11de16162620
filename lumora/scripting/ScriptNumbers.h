#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace lumora {

/// Return the number that the text begins with, after any white space. What follows it is ignored.

/// Returns 0 if there is no number, or one that a float cannot hold.
float readScriptNumber(const std::string& text);
/// Returns nullopt if there is no whole number, or one that 32 bits cannot hold.
std::optional<int32_t> readScriptInteger(const std::string& text);

}  // namespace lumora
