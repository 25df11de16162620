#pragma once

namespace engine {

/// Chinese, Japanese and Korean letters, their punctuation, and picture characters.
bool isCJKUnicode(char32_t c);
bool isArabicUnicode(char32_t c);
/// Cyrillic letters.
bool isRussianUnicode(char32_t c);

}  // namespace engine
