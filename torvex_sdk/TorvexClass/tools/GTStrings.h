#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// What the statistics do with texts. Any thread may use these.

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

/// Return the text with `to` in place of every `from`. Without `from` it stays as it is.
std::string replaceString(std::string_view text, std::string_view from, std::string_view to);
std::string GTReplace(std::string_view text, std::string_view from, std::string_view to);

/// Returns the number with zeros before it, and before its sign, until the text has `width` characters.
std::string rt_num2string(int64_t number, int width);

/// Replaces the file at a full path, whose folder must exist, with one that has the text and a line feed.
/// Returns 0, or -1 if that fails.
int write_string_to_file_append(const std::string& path, const std::string& text);
/// Returns the content of a file without its line feeds, or "" if it cannot be read.
std::string readFileWithPath(const std::string& path);
