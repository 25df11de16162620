#pragma once

namespace engine {

/// Returns true for Chinese, Japanese and Korean characters, their punctuation, and emoji.
bool isCJKUnicode(char32_t c);
bool isArabicUnicode(char32_t c);
/// Returns true for any Cyrillic letter.
bool isRussianUnicode(char32_t c);

}  // namespace engine
