#pragma once

#include <cstdarg>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The text that printf would print.
[[gnu::format(printf, 1, 2)]] std::string format(const char* format, ...);
[[gnu::format(printf, 1, 0)]] std::string formatList(const char* format, va_list arguments);

/// The parts between the separators, empty ones included: "a,,b" gives "a", "", "b", and "" gives "".
std::vector<std::string> split(std::string_view text, char separator);

/// What follows the last "/", or the whole path.
std::string_view lastPathComponent(std::string_view path);

/// The path up to and with its last "/", or "".
std::string_view directoryOf(std::string_view path);

}  // namespace engine
