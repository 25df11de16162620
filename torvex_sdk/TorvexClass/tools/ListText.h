#pragma once

#include <string>
#include <vector>

/// How the SDK stores lists as texts. Any thread may use these functions.

/// Returns the values that vector2StringNoParen() has joined. A part that is no number reads as 0. The empty
/// text holds no values. T is int, float or std::string.
template <typename T>
std::vector<T> string2Vector(const std::string& text);
/// Joins the values with "*", and with six digits of a float. A text may have any characters.
template <typename T>
std::string vector2StringNoParen(const std::vector<T>& values);
