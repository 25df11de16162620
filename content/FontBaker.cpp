/*
 * Bakes the glyphs of a font file into one atlas picture and a text descriptor that says where
 * each glyph lies. Each distinct character first becomes a BakedLetter holding its bitmaps. The
 * letters are then arranged on ever larger pages until all of them fit. Only then can the canvas
 * and the descriptor be made, since both need the final page size and positions. Packing and
 * descriptor both measure a letter by box(), so they must keep agreeing on it.
 */
#include "content/FontBaker.h"

#include <cmath>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/base/Utf8.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FreeTypeGlyphSource.h"
#include "engine/label/ShelfPacker.h"
#include "engine/texture/Image.h"

namespace content {

namespace {

using engine::Color4B;
using engine::Glyph;
using engine::GlyphPicture;

struct BakedLetter {
    char32_t character;
    Glyph glyph;
    // The upper left corner of box() on the page; arrange overwrites it on each attempt.
    int x = 0;
    int y = 0;

    /// Returns the bitmap that determines the glyph's bounds: its outline if it has one.
    const GlyphPicture& box() const { return glyph.outline.width > 0 ? glyph.outline : glyph.letter; }
};

/// An RGBA image with premultiplied alpha.
struct Canvas {
    // The vector starts out zeroed, so the canvas is fully transparent.
    Canvas(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}

    /// Blends the glyph bitmap `picture` onto the canvas in one colour.
    void draw(const GlyphPicture& picture, int x, int y, Color4B color) {
        // The 255 lets the loop below treat alpha like a colour channel. With coverage 128 and an
        // opaque colour, a channel of 200 on an empty pixel becomes 200 * 128 / 255 = 100, and
        // alpha becomes 128.
        const uint8_t channels[] = {color.r, color.g, color.b, 255};
        for (int row = 0; row < picture.height; ++row) {
            for (int column = 0; column < picture.width; ++column) {
                const int alpha = picture.coverage[size_t(row) * picture.width + column] * color.a / 255;
                uint8_t* pixel = &pixels[(size_t(y + row) * width + x + column) * 4];
                for (int i = 0; i < 4; ++i)
                    pixel[i] = static_cast<uint8_t>((channels[i] * alpha + pixel[i] * (255 - alpha)) / 255);
            }
        }
    }

    int width;
    int height;
    std::vector<uint8_t> pixels;
};

/// Returns the number of the character's glyph. Older typefaces have the Romanian letter T with a comma only
/// under the code of the one with a cedilla.
uint32_t findGlyph(engine::GlyphFont* font, char32_t character) {
    // U+FFFF is a noncharacter in Unicode, so the font's answer for it serves as the number of a
    // missing glyph.
    constexpr char32_t noCharacter = 0xFFFF;
    const uint32_t glyph = font->findGlyph(character);
    if (glyph != font->findGlyph(noCharacter))
        return glyph;
    return character == U'Ț' ? font->findGlyph(U'Ţ') : character == U'ț' ? font->findGlyph(U'ţ') : glyph;
}

std::vector<BakedLetter> drawLetters(const std::string& characters, engine::GlyphFont* font) {
    std::u32string codePoints;
    engine::utf8ToUtf32(characters, &codePoints);
    std::vector<BakedLetter> letters;
    // The set drops duplicates and orders the letters by code point. A character whose glyph
    // cannot be fetched is left out, so there may be fewer letters than characters.
    for (const char32_t character : std::set<char32_t>(codePoints.begin(), codePoints.end())) {
        BakedLetter letter{character, {}};
        if (font->getGlyph(findGlyph(font, character), &letter.glyph))
            letters.push_back(std::move(letter));
    }
    return letters;
}

/// Assigns each glyph a position on an atlas page of that width. Returns the height used, or 0 if the glyphs
/// do not fit.
int arrange(std::vector<BakedLetter>* letters, int pageWidth) {
    engine::ShelfPacker packer(pageWidth, pageWidth);
    for (BakedLetter& letter : *letters) {
        if (!packer.place(letter.box().width, letter.box().height, &letter.x, &letter.y))
            return 0;
    }
    return packer.getUsedHeight();
}

}  // namespace

bool bakeBitmapFont(const BitmapFontStyle& style, const std::string& fontPath) {
    const std::unique_ptr<engine::GlyphFont> font =
        engine::FreeTypeGlyphSource().openFile(style.fontFile, style.size, style.outlineSize);
    if (!font)
        return false;
    std::vector<BakedLetter> letters = drawLetters(style.characters, font.get());

    constexpr int largestPage = 4096;
    int width = 64, height = 0;
    // The width doubles from 64 up to 4096. Positions from a failed attempt are overwritten by the
    // next, and the height is what the successful attempt used.
    while ((height = arrange(&letters, width)) == 0) {
        if ((width *= 2) > largestPage)
            return false;
    }

    const std::string picture = fontPath.substr(0, fontPath.rfind('.')) + ".png";
    // `top` is the distance from the top of a line to its baseline. If the ascent is 30, the
    // descent 8 and the outline 2, base is 32 and lineHeight is 32 + 8 + 2 = 42.
    const int outline = style.outlineSize, top = font->getAscent() + outline;
    std::string text = engine::format(
        "info face=\"%s\" size=%d bold=0 italic=0 charset=\"\" unicode=1 stretchH=100 smooth=1 aa=1 "
        "padding=0,0,0,0 spacing=1,1\n"
        "common lineHeight=%d base=%d scaleW=%d scaleH=%d pages=1 packed=0\n"
        "page id=0 file=\"%s\"\n"
        "chars count=%zu\n",
        std::string(engine::lastPathComponent(style.fontFile)).c_str(), int(std::lround(style.size)),
        top + font->getDescent() + outline, top, width, height,
        std::string(engine::lastPathComponent(picture)).c_str(), letters.size());

    Canvas canvas(width, height);
    for (const BakedLetter& letter : letters) {
        const GlyphPicture& box = letter.box();
        const GlyphPicture& inner = letter.glyph.letter;
        canvas.draw(letter.glyph.outline, letter.x, letter.y, style.outlineColor);
        // The letter must follow its outline, or the outline would cover it. Tops are measured
        // upwards but rows run downwards, hence the swapped subtraction: tops of 22 for the box
        // and 20 for the letter move it down by 2. Without an outline both offsets are 0.
        canvas.draw(inner, letter.x + inner.left - box.left, letter.y + box.top - inner.top, style.color);
        // The advance lets neighbouring outlines overlap without covering each other's letters.
        text += engine::format(
            "char id=%u x=%d y=%d width=%d height=%d xoffset=%d yoffset=%d xadvance=%d page=0 chnl=0\n",
            unsigned(letter.character), letter.x, letter.y, box.width, box.height, box.left + outline / 2,
            top - box.top, letter.glyph.advance + outline);
    }
    text += "kernings count=0\n";

    // The descriptor is written last, and only if the picture was saved.
    const engine::RefPtr<engine::Image> image = engine::adopt(new engine::Image());
    return image->initWithRawData(canvas.pixels.data(), width, height, true) && image->saveToFile(picture) &&
           engine::FileUtils::getInstance()->writeStringToFile(text, fontPath);
}

}  // namespace content
