/*
 * Converts text between UTF-8, UTF-32 and UTF-16 and shortens it by characters. The UTF-32
 * functions reject bad input, the others replace it with U+FFFD. The unchecked functions of
 * utf8cpp do not validate, so each use of them here comes after a check or a replacement.
 */
#include "engine/base/Utf8.h"

#include <utf8cpp/utf8.h>

#include <algorithm>
#include <iterator>

namespace engine {
namespace {

constexpr char32_t replacementCharacter = 0xFFFD;

bool isHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}

bool isLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}

bool isCharacter(char32_t codePoint) {
    return codePoint <= 0x10FFFF && !isHighSurrogate(codePoint) && !isLowSurrogate(codePoint);
}

}  // namespace

bool utf8ToUtf32(std::string_view text, std::u32string* codePoints) {
    codePoints->clear();
    if (!utf8::is_valid(text.begin(), text.end()))
        return false;
    // A code point takes at least one byte, so the byte count is an upper bound.
    codePoints->reserve(text.size());
    utf8::unchecked::utf8to32(text.begin(), text.end(), std::back_inserter(*codePoints));
    return true;
}

bool utf32ToUtf8(std::u32string_view codePoints, std::string* text) {
    text->clear();
    if (!std::all_of(codePoints.begin(), codePoints.end(), isCharacter))
        return false;
    utf8::unchecked::utf32to8(codePoints.begin(), codePoints.end(), std::back_inserter(*text));
    return true;
}

std::u16string utf8ToUtf16(std::string_view text) {
    return utf8::utf8to16(utf8::replace_invalid(text));
}

std::string utf16ToUtf8(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    while (!units.empty()) {
        // An unpaired surrogate uses up one unit only: 0xD800 0x0041 becomes U+FFFD and then "A".
        const bool isPair = units.size() > 1 && isHighSurrogate(units[0]) && isLowSurrogate(units[1]);
        const size_t length = isPair ? 2 : 1;
        if (isPair || isCharacter(units[0]))
            utf8::unchecked::utf16to8(units.begin(), units.begin() + length, std::back_inserter(text));
        else
            utf8::append(replacementCharacter, text);
        units.remove_prefix(length);
    }
    return text;
}

std::string firstCharacters(std::string_view text, size_t count) {
    constexpr size_t longestCharacter = 4;
    // Limits the work on long texts. The cut may split a character, but in well-formed text never
    // one of the first `count`: with count 2 and characters of 1, 3, 3 and 3 bytes, 8 bytes split
    // the fourth.
    const std::string sound = utf8::replace_invalid(text.substr(0, count * longestCharacter));
    auto end = sound.begin();
    while (count-- > 0 && end != sound.end())
        utf8::unchecked::next(end);
    return {sound.begin(), end};
}

}  // namespace engine
