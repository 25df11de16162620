#pragma once

#include <cstdarg>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Returns the string that printf would print.
[[gnu::format(printf, 1, 2)]] std::string format(const char* format, ...);
[[gnu::format(printf, 1, 0)]] std::string formatList(const char* format, va_list arguments);

/// Splits `text` at each separator and keeps empty parts: "a,,b" gives "a", "", "b", and "" gives
/// one empty part.
std::vector<std::string> split(std::string_view text, char separator);
/// Splits `text` in the same way at each character that is in `separators`.
std::vector<std::string> splitAtAny(std::string_view text, std::string_view separators);

/// Returns `text` without the blanks, tabs and line breaks at its ends, as a part of `text`.
std::string_view trim(std::string_view text);

/// Returns the part of `path` after the last "/", or the whole path if it has none.
std::string_view lastPathComponent(std::string_view path);

/// Returns `path` up to and including its last "/", or "" if it has none.
std::string_view directoryOf(std::string_view path);

}  // namespace engine
