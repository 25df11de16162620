#include "engine/label/FontAtlas.h"

namespace engine {

const FontLetter* FontAtlas::findLetter(char32_t character) {
    const auto [entry, isNew] = letters_.try_emplace(character);
    FontLetter& letter = entry->second;
    if (isNew)
        letter.letter.validDefinition = makeLetter(character, &letter);
    return letter.letter.validDefinition ? &letter : nullptr;
}

bool FontAtlas::getLetterDefinitionForChar(char32_t character, LetterDefinition* definition) {
    const FontLetter* letter = findLetter(character);
    if (letter)
        *definition = letter->letter;
    return letter != nullptr;
}

}  // namespace engine
