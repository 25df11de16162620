/*
 * Makes glyphs on first request, and by default lays out text on top of that lookup, one letter
 * per character.
 */
#include "engine/label/FontAtlas.h"

namespace engine {

const FontLetter* FontAtlas::findGlyph(uint32_t glyph) {
    // Later insertions may rehash the map but never move this element, so returned pointers stay
    // valid.
    FontLetter& letter = letters_[glyph];
    // A glyph that failed stays marked invalid, so the next request tries again.
    if (!letter.letter.validDefinition)
        letter.letter.validDefinition = makeLetter(glyph, &letter);
    return letter.letter.validDefinition ? &letter : nullptr;
}

std::vector<ShapedLetter> FontAtlas::shape(std::u32string_view text, TextDirection) {
    std::vector<ShapedLetter> letters(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        letters[i].letter = findLetter(text[i]);
        letters[i].cluster = i;
        if (!letters[i].letter)
            continue;
        letters[i].advance = static_cast<float>(letters[i].letter->letter.xAdvance);
        // The left letter carries the pair's kerning: an advance of 20 with -2 becomes 18.
        if (i + 1 < text.size())
            letters[i].advance += getKerning(text[i], text[i + 1]);
    }
    return letters;
}

bool FontAtlas::getLetterDefinitionForChar(char32_t character, LetterDefinition* definition) {
    const FontLetter* letter = findLetter(character);
    if (letter)
        *definition = letter->letter;
    return letter != nullptr;
}

}  // namespace engine
