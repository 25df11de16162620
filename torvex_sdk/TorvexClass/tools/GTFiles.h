#pragma once

#include <string>

/// Replaces the file's content with the text and a line break. Returns 0, even if that fails.
int write_string_to_file_append(const std::string& path, const std::string& text);
/// Returns the file's content without its line breaks, or "" if it cannot be read.
std::string readFileWithPath(const std::string& path);
