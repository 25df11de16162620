#pragma once

#include <set>
#include <string>

namespace mtp {

/// The characters that an area shows in one font. It is ordered, so that stored states and fonts made from it
/// are repeatable.
using CharSet = std::set<char32_t>;

/// Adds the characters of the UTF-8 text to `*set`. Of a malformed text, only the ASCII characters are added.
void stringInsertToUtf32CodePoint(const std::string& text, CharSet* set);
/// Returns the characters as UTF-8 text, leaving out values that are not characters.
std::string codePointSetToUtf8String(const CharSet& set);
/// Returns true if the set has every character of the text.
bool isInCharSet(const std::string& text, const CharSet& set);

}  // namespace mtp
