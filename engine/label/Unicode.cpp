/*
 * Sorts characters into scripts by fixed code point ranges, and asks FriBidi for what depends on
 * Unicode's own data: mirrored characters and the embedding levels of a paragraph. The functions
 * share no state, so they can be called in any order.
 */
#include "engine/label/Unicode.h"

#include <fribidi.h>

#include <algorithm>

namespace engine {

bool isCJKUnicode(char32_t c) {
    struct Range {
        char32_t first;
        char32_t last;
    };
    static constexpr Range ranges[] = {{0x2E80, 0x2FDF},  {0x2FF0, 0x4DFF}, {0x4E00, 0x9FBF},
                                       {0xAC00, 0xD7AF},  {0xF900, 0xFAFF}, {0xFE30, 0xFE4F},
                                       {0x1F004, 0x1F682}};
    for (const Range& range : ranges) {
        if (c >= range.first && c <= range.last)
            return true;
    }
    return false;
}

bool isArabicUnicode(char32_t c) {
    return c >= 0x600 && c <= 0x6F0;
}

bool isRussianUnicode(char32_t c) {
    return c >= 0x400 && c <= 0x52F;
}

char32_t getMirrorImage(char32_t c) {
    FriBidiChar image = c;
    fribidi_get_mirror_char(c, &image);
    return image;
}

std::vector<int8_t> findEmbeddingLevels(std::u32string_view paragraph, bool isRightToLeft) {
    const std::vector<FriBidiChar> characters(paragraph.begin(), paragraph.end());
    const auto length = static_cast<FriBidiStrIndex>(characters.size());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    fribidi_get_bidi_types(characters.data(), length, types.data());
    // Brackets are classified with the help of the bidi types, so this call has to follow the one
    // that fills `types`.
    fribidi_get_bracket_types(characters.data(), length, types.data(), brackets.data());

    // Either value fixes the base direction, so FriBidi does not derive it from the text.
    FriBidiParType direction = isRightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    std::vector<int8_t> levels(characters.size());
    // FriBidi returns the highest level plus one, so 0 means failure. The whole paragraph then
    // gets its base level, 1 for right to left and 0 otherwise.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                            levels.data()) == 0)
        std::fill(levels.begin(), levels.end(), static_cast<int8_t>(isRightToLeft));
    return levels;
}

}  // namespace engine
