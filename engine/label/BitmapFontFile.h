#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/label/FontAtlas.h"

namespace engine {

/// The parsed description file of a bitmap font. The file has lines of key=value pairs, one per glyph.
struct BitmapFontFile {
    /// Returns false if the text does not describe a bitmap font. Skips unknown lines and keys.
    bool parse(std::string_view text);

    std::string faceName;
    int fontSize = 0;
    int spacingX = 0;
    int spacingY = 0;
    int lineHeight = 0;
    /// The distance from the top of the line to the baseline.
    int base = 0;
    /// The image files of the atlas pages, relative to the font file.
    std::vector<std::string> pages;
    std::vector<std::pair<char32_t, LetterDefinition>> letters;
    std::map<std::pair<char32_t, char32_t>, int> kernings;
};

}  // namespace engine
