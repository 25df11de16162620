/*
 * Collects the code points of UTF-8 texts in ordered sets, turns sets back into text and tests
 * whether a set covers a text.
 */
#include "engine_ext/texmerge/CharSet.h"

#include <algorithm>

#include "engine/base/Utf8.h"

namespace mtp {

void stringInsertToUtf32CodePoint(const std::string& text, CharSet* set) {
    std::u32string characters;
    if (engine::utf8ToUtf32(text, &characters)) {
        set->insert(characters.begin(), characters.end());
        return;
    }
    // In UTF-8, a byte below 0x80 is a whole character. The cast is needed because char may be
    // signed.
    for (const char byte : text) {
        if (static_cast<unsigned char>(byte) < 0x80)
            set->insert(static_cast<char32_t>(byte));
    }
}

std::string codePointSetToUtf8String(const CharSet& set) {
    std::string text;
    for (const char32_t character : set) {
        std::string encoded;
        if (engine::utf32ToUtf8({&character, 1}, &encoded))
            text += encoded;
    }
    return text;
}

bool isInCharSet(const std::string& text, const CharSet& set) {
    CharSet characters;
    stringInsertToUtf32CodePoint(text, &characters);
    // std::includes needs both ranges sorted alike, as the sets are. An empty text is covered by
    // any set.
    return std::includes(set.begin(), set.end(), characters.begin(), characters.end());
}

}  // namespace mtp
