/*
 * Renders glyphs of one font on demand and packs them into texture pages. shape() splits a text
 * into runs of one direction, lets the font shape them and looks up every glyph, and makeLetter()
 * draws a glyph and has place() copy its pictures into a page's `coverage`. Pixels reach the GPU
 * later, when getTexture() finds stale rows in the page that is asked for. All atlases share one
 * pixel counter, which limits their memory together.
 */
#include "engine/label/GlyphAtlas.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <string>
#include <utility>

#include "engine/base/LogOnce.h"
#include "engine/label/LabelLocalizer.h"
#include "engine/label/Unicode.h"

namespace engine {

namespace {

constexpr int smallestPage = 128;
constexpr int largestPage = 1024;
// Room for thousands of letters of the usual size. Long texts in huge ones could fill the memory otherwise.
constexpr size_t mostPixelsOfAll = 32 * largestPage * largestPage;
// Transparent pixels around each letter, so that scaled letters have soft edges.
constexpr int margin = 1;

}  // namespace

// `baseline_` is declared after `font_`, so the font is in place when its ascent is read. An
// ascent of 20, a descent of 5 and an outline of 2 give a baseline of 22 and a line height of 29.
GlyphAtlas::GlyphAtlas(std::unique_ptr<GlyphFont> font, float fontSize, int outlineSize)
    : font_(std::move(font)), baseline_(font_->getAscent() + outlineSize) {
    fontSize_ = fontSize;
    lineHeight_ = static_cast<float>(baseline_ + font_->getDescent() + outlineSize);
    sidePadding_ = static_cast<float>(outlineSize);
}

GlyphAtlas::~GlyphAtlas() {
    for (const Page& page : pages_)
        pixelsOfAll_ -= page.coverage.size();
}

Texture* GlyphAtlas::getTexture(int page) {
    if (page < 0 || page >= static_cast<int>(pages_.size()))
        return nullptr;
    Page& found = pages_[page];
    if (found.staleBegin < found.staleEnd)
        upload(&found);
    return found.texture.get();
}

std::vector<ShapedLetter> GlyphAtlas::shape(std::u32string_view text, TextDirection direction) {
    // Prepared text already consists of display forms, so it bypasses the font's own shaping.
    if (direction == TextDirection::PreparedRightToLeft)
        return FontAtlas::shape(text, direction);
    const std::string language = LabelLocalizer::current().getLanguage();
    const std::vector<int8_t> levels = findEmbeddingLevels(text, direction == TextDirection::RightToLeft);
    std::vector<ShapedLetter> letters;
    letters.reserve(text.size());
    for (size_t begin = 0, end = 0; begin < text.size(); begin = end) {
        // A run ends where the level changes. Levels 0 0 0 1 1 give the runs 0 to 2 and 3 to 4,
        // and odd levels run from right to left.
        const int8_t level = levels[begin];
        while (end < text.size() && levels[end] == level)
            ++end;
        for (const ShapedGlyph& glyph :
             font_->shape(text.substr(begin, end - begin), language, level % 2 != 0)) {
            // The font counts clusters from the start of the run, so `begin` turns them into
            // indices of the whole text.
            ShapedLetter letter{findGlyph(glyph.glyph), begin + glyph.cluster, 0, {}, level};
            if (letter.letter) {
                letter.advance = static_cast<float>(glyph.advance.value_or(letter.letter->letter.xAdvance));
                letter.offset = Vec2(static_cast<float>(glyph.x), static_cast<float>(-glyph.y));
            }
            letters.push_back(letter);
        }
    }
    return letters;
}

bool GlyphAtlas::makeLetter(uint32_t glyph, FontLetter* letter) {
    Glyph drawn;
    // Refusal for memory is permanent for this atlas, even if others free their pages later.
    // Running out of time does not set the flag, so later glyphs may be drawn again.
    lacksLetters_ |= pixelsOfAll_ > mostPixelsOfAll;
    const bool isRefused = lacksLetters_ || font_->isOutOfTime();
    if (isRefused)
        logOnce("Texts lack letters, because others have taken too much memory or time");
    if (isRefused || !font_->getGlyph(glyph, &drawn))
        return false;
    letter->letter = place(drawn.letter, drawn.advance);
    letter->outline = place(drawn.outline, drawn.advance);
    letter->outline.validDefinition = drawn.outline.width > 0;
    return true;
}

LetterDefinition GlyphAtlas::place(const GlyphPicture& picture, int advance) {
    LetterDefinition definition;
    definition.xAdvance = advance;
    if (picture.width == 0 || picture.height == 0)
        return definition;

    const int width = picture.width + 2 * margin, height = picture.height + 2 * margin;
    int x = 0, y = 0;
    Page& page = findRoom(width, height, &x, &y);
    for (int row = 0; row < picture.height; ++row) {
        // The copy starts one margin in from the corner. The pixels around it keep the zeros that
        // the page was created with.
        std::memcpy(&page.coverage[size_t(y + margin + row) * page.width + x + margin],
                    &picture.coverage[size_t(row) * picture.width], picture.width);
    }
    // One range covers all changes, so rows between two distant new glyphs are uploaded as well.
    page.staleBegin = std::min(page.staleBegin, y);
    page.staleEnd = std::max(page.staleEnd, y + height);

    definition.U = static_cast<float>(x);
    definition.V = static_cast<float>(y);
    definition.width = static_cast<float>(width);
    definition.height = static_cast<float>(height);
    definition.offsetX = static_cast<float>(picture.left - margin);
    // The margin is part of the quad, so the offsets move back by it. With a baseline of 20 and a
    // top of 15, the quad starts at 4 and the glyph itself at 5.
    definition.offsetY = static_cast<float>(baseline_ - picture.top - margin);
    definition.textureID = static_cast<int>(&page - pages_.data());
    return definition;
}

GlyphAtlas::Page& GlyphAtlas::findRoom(int width, int height, int* x, int* y) {
    if (pages_.empty() || !pages_.back().packer.place(width, height, x, y)) {
        // The first page fits a few dozen glyphs; each later page doubles the side length, up to the limit.
        const int wanted = pages_.empty() ? static_cast<int>(fontSize_) * 8 : pages_.back().width * 2;
        // Font size 20 asks for 160 and gets a side of 256. A glyph too large for the side
        // enlarges its page beyond the limit.
        const int side =
            std::clamp(static_cast<int>(std::bit_ceil(unsigned(wanted))), smallestPage, largestPage);
        pages_.emplace_back(std::max(side, width + 2), std::max(side, height + 2));
        pages_.back().packer.place(width, height, x, y);
        pixelsOfAll_ += pages_.back().coverage.size();
    }
    return pages_.back();
}

void GlyphAtlas::upload(Page* page) {
    const int rows = page->staleEnd - page->staleBegin;
    const uint8_t* const coverage = &page->coverage[size_t(page->staleBegin) * page->width];
    // Expand the coverage to premultiplied white.
    std::vector<uint8_t> pixels(size_t(rows) * page->width * 4);
    for (size_t i = 0; i < pixels.size(); i += 4)
        std::memset(&pixels[i], coverage[i / 4], 4);
    if (page->texture) {
        page->texture->updateRows(page->staleBegin, rows, pixels.data());
    } else {
        // A new page counts as stale from its first to its last row, so `pixels` holds the whole
        // page here.
        page->texture = adopt(new Texture());
        page->texture->initWithPixels(std::move(pixels), page->width, page->height,
                                      Size(float(page->width), float(page->height)));
    }
    // This range is empty, and the next min and max in place() replace both ends.
    page->staleBegin = page->height;
    page->staleEnd = 0;
}

}  // namespace engine
