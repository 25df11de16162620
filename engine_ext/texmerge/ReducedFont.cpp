/*
 * Builds a small bitmap font from some letters of an existing one. findLetters() looks the wanted
 * characters up in the atlas, generateCharacterMapMinimum() gives each found letter a new place on
 * a single page, and generateFNTContent() writes that layout as text. The steps share no state: a
 * LetterMap goes from the first to the second, and a CharMapResult from there to the third. Only
 * positions are computed here, no pixels are copied.
 */
#include "engine_ext/texmerge/ReducedFont.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/Strings.h"
#include "engine/base/Utf8.h"

namespace mtp {

namespace {

/// Returns true if the whole letter lies within its texture.
bool isComplete(const engine::LetterDefinition& letter, engine::FontAtlas* atlas) {
    const engine::Texture* const texture = atlas->getTexture(letter.textureID);
    const auto [width, height] = letter.getSizeInTexture();
    // The null check has to stay first, because the last two conditions read the texture's size.
    return texture && letter.U >= 0 && letter.V >= 0 && width >= 0 && height >= 0 &&
           letter.U + width <= float(texture->getPixelsWide()) &&
           letter.V + height <= float(texture->getPixelsHigh());
}

}  // namespace

LetterMap findLetters(const std::string& characters, engine::FontAtlas* atlas) {
    std::u32string codePoints;
    engine::utf8ToUtf32(characters, &codePoints);
    LetterMap letters;
    // A repeated character gives one letter, as emplace() keeps the first entry. Characters that
    // fail either test are left out silently, so the result may be smaller than the text, or
    // empty.
    for (const char32_t character : codePoints) {
        engine::LetterDefinition letter;
        if (atlas->getLetterDefinitionForChar(character, &letter) && isComplete(letter, atlas))
            letters.emplace(character, letter);
    }
    return letters;
}

CharMapResult generateCharacterMapMinimum(const LetterMap& letters, int spacingX, int spacingY) {
    // Fonts are files. A negative spacing would let letters overlap, and a huge one would give a huge page.
    constexpr int mostSpacing = 64;
    spacingX = std::clamp(spacingX, 0, mostSpacing);
    spacingY = std::clamp(spacingY, 0, mostSpacing);

    struct Row {
        float letterWidths = 0;
        int letterCount = 0;
    };
    // The square root of the letter count, rounded up: 10 letters give 4 rows. Without letters
    // there are no rows, but then the loop that dereferences the shortest row does not run either.
    std::vector<Row> rows(static_cast<size_t>(std::ceil(std::sqrt(double(letters.size())))));
    float tallest = 0;
    for (const auto& [character, letter] : letters)
        tallest = std::max(tallest, letter.height);

    CharMapResult page;
    // The letter is a copy, so the caller's map keeps the old places in the font's textures.
    for (auto [character, letter] : letters) {
        const auto row = std::min_element(rows.begin(), rows.end(), [](const Row& a, const Row& b) {
            return a.letterWidths < b.letterWidths;
        });
        // Counted before U is computed, so that the first letter has a gap on its left too. With a
        // spacing of 2, letters 10 and 12 wide in one row start at 0 + 2 = 2 and 10 + 4 = 14.
        ++row->letterCount;
        letter.U = row->letterWidths + float(spacingX * row->letterCount);
        letter.V = float(spacingY) + float(row - rows.begin()) * (tallest + float(spacingY));
        letter.textureID = 0;
        letter.rotated = false;
        row->letterWidths += letter.width;
        page.width = std::max(page.width, int(letter.U + letter.width));
        page.letters.emplace(character, letter);
    }
    page.height = spacingY + int(rows.size()) * (int(tallest) + spacingY);
    return page;
}

std::string generateFNTContent(const std::string& pageFile, const engine::BitmapFont& font,
                               const CharMapResult& page) {
    const std::string& face = font.getFaceName();
    std::string text = engine::format(
        "info face=\"%s\" size=%d bold=1 italic=0 charset=\"\" unicode=0 stretchH=100 smooth=1 aa=1 "
        "padding=0,0,0,0 spacing=%d,%d\n"
        "common lineHeight=%d base=%d scaleW=%d scaleH=%d pages=1 packed=0\n"
        "page id=0 file=\"%s\"\n"
        "chars count=%zu\n",
        face.empty() ? "Generated" : face.c_str(), font.getOriginalFontSize(), font.getSpacingX(),
        font.getSpacingY(), font.getCommonHeight(), font.getBase(), page.width, page.height, pageFile.c_str(),
        page.letters.size());
    for (const auto& [character, letter] : page.letters) {
        // Stays empty for control characters. Their entry is still written, so the number of
        // entries matches the count above.
        std::string encoded;
        // A line break would end the entry.
        if (character >= U' ')
            engine::utf32ToUtf8({&character, 1}, &encoded);
        text += engine::format(
            "char id=%u x=%.0f y=%.0f width=%.0f height=%.0f xoffset=%.0f yoffset=%.0f xadvance=%d page=0 "
            "chnl=0 "
            "letter=\"%s\"\n",
            unsigned(character), letter.U, letter.V, letter.width, letter.height, letter.offsetX,
            letter.offsetY, letter.xAdvance, encoded.c_str());
    }
    return text + "kernings count=0\n";
}

}  // namespace mtp
