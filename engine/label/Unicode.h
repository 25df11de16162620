#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// Returns true for Chinese, Japanese and Korean characters, their punctuation, and emoji.
bool isCJKUnicode(char32_t c);
bool isArabicUnicode(char32_t c);
/// Returns true for any Cyrillic letter.
bool isRussianUnicode(char32_t c);

/// Returns the character that stands for `c`, such as ")" for "(", where text runs from right to left. Most
/// characters stand for themselves.
char32_t getMirrorImage(char32_t c);

/// Returns the embedding level of each character of a paragraph: even where the text runs from left to right,
/// and odd where it runs from right to left. A level is higher than that of the text around it if the
/// direction changes there. `isRightToLeft` is the direction of the whole paragraph.
std::vector<int8_t> findEmbeddingLevels(std::u32string_view paragraph, bool isRightToLeft);

}  // namespace engine
