#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/label/FontAtlas.h"

namespace engine {

/// What a bitmap font's text file says: lines of key=value pairs, one for each letter.
struct BitmapFontFile {
    /// False when the text is no bitmap font. Unknown lines and keys are skipped.
    bool parse(std::string_view text);

    std::string faceName;
    int fontSize = 0;
    int spacingX = 0;
    int spacingY = 0;
    int lineHeight = 0;
    /// Top of the line to the baseline.
    int base = 0;
    /// Picture files, beside the font file.
    std::vector<std::string> pages;
    std::vector<std::pair<char32_t, LetterDefinition>> letters;
    std::map<std::pair<char32_t, char32_t>, int> kernings;
};

}  // namespace engine
