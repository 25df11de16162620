#pragma once

#include <map>
#include <string>

#include "engine/label/BitmapFont.h"
#include "engine/label/FontAtlas.h"

namespace mtp {

/// The letters of a font by character.
using LetterMap = std::map<char32_t, engine::LetterDefinition>;

/// Returns those of the UTF-8 characters that the font can show, with their places in its textures. Malformed
/// text has none.
LetterMap findLetters(const std::string& characters, engine::FontAtlas* atlas);

/// The layout of a font page.
struct CharMapResult {
    /// The letters, with their places on this page.
    LetterMap letters;
    /// The size of the page in pixels.
    int width = 0;
    int height = 0;
};

/// Arranges the letters in rows of similar length, about as many rows as there are letters in each. The
/// spacing goes to the left of each letter, above each row, and below the last one.
CharMapResult generateCharacterMapMinimum(const LetterMap& letters, int spacingX, int spacingY);

/// Returns the description file of a font that has these letters on the image `pageFile`, and everything else
/// in common with `font`.
std::string generateFNTContent(const std::string& pageFile, const engine::BitmapFont& font,
                               const CharMapResult& page);

}  // namespace mtp
