#pragma once

#include <string>
#include <string_view>
#include <vector>

/// How the statistics take their stored texts apart. Any thread may use these.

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
