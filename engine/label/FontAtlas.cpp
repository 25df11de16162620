#include "engine/label/FontAtlas.h"

namespace engine {

const FontLetter* FontAtlas::findGlyph(uint32_t glyph) {
    const auto [entry, isNew] = letters_.try_emplace(glyph);
    FontLetter& letter = entry->second;
    if (isNew)
        letter.letter.validDefinition = makeLetter(glyph, &letter);
    return letter.letter.validDefinition ? &letter : nullptr;
}

std::vector<ShapedLetter> FontAtlas::shape(std::u32string_view text, TextDirection direction) {
    const bool isRightToLeft = direction != TextDirection::LeftToRight;
    std::vector<ShapedLetter> letters(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        letters[i].letter = findLetter(text[i]);
        letters[i].cluster = i;
        letters[i].level = isRightToLeft ? 1 : 0;
        if (!letters[i].letter)
            continue;
        letters[i].advance = static_cast<float>(letters[i].letter->letter.xAdvance);
        const size_t next = isRightToLeft ? i - 1 : i + 1;
        if (next < text.size())
            letters[i].advance += getKerning(text[i], text[next]);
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
