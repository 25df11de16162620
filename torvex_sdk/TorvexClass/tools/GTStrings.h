#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// How the statistics read and write their texts. Any thread may use these.

/// Returns the string that printf would print, cut to 102399 characters.
[[gnu::format(printf, 1, 2)]] std::string GTFormat(const char* format, ...);

/// Return the text with each occurrence of `pattern` replaced, from left to right. An empty pattern occurs
/// nowhere.
std::string replaceString(const std::string& text, const std::string& pattern,
                          const std::string& replacement);
inline std::string GTReplace(const std::string& text, const std::string& pattern,
                             const std::string& replacement) {
    return replaceString(text, pattern, replacement);
}
/// Returns the text after `piece` was removed again and again until none is left: "aabb" without "ab" is "".
/// An empty piece removes nothing.
std::string deleteSubString(const std::string& text, const std::string& piece);

/// Split the text at each character that is in `delimiters`, and keep empty pieces: "" gives one. rt_split()
/// appends the pieces to `out`.
std::vector<std::string> split1(std::string_view text, std::string_view delimiters);
void rt_split(std::string_view text, std::string_view delimiters, std::vector<std::string>& out);

/// Return the number at the start of the text, or 0 if there is none.
int string2Int(const std::string& text);
float string2Float(const std::string& text);
std::string int2String(int number);
std::string long2String(int64_t number);
