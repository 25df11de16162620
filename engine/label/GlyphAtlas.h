#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/label/FontAtlas.h"
#include "engine/label/GlyphSource.h"
#include "engine/label/ShelfPacker.h"

namespace engine {

/// An atlas whose glyphs are rendered on first use. A new page is added whenever the last one is full.
class GlyphAtlas : public FontAtlas {
public:
    GlyphAtlas(std::unique_ptr<GlyphFont> font, float fontSize, int outlineSize);

    /// Returns how many pixels the pages of all atlases have. Each pixel takes nine bytes of memory.
    static size_t countPixelsOfAll() { return pixelsOfAll_; }
    /// Returns true once it has refused a letter, because those of all atlases take too much memory.
    bool lacksLetters() const { return lacksLetters_; }

    Texture* getTexture(int page) override;
    std::vector<ShapedLetter> shape(std::u32string_view text, TextDirection direction) override;

protected:
    ~GlyphAtlas() override;

    uint32_t glyphOf(char32_t character) override { return font_->findGlyph(character); }
    bool makeLetter(uint32_t glyph, FontLetter* letter) override;

private:
    struct Page {
        Page(int width, int height)
            : width(width),
              height(height),
              coverage(size_t(width) * height),
              packer(width, height),
              staleEnd(height) {}

        int width;
        int height;
        std::vector<uint8_t> coverage;
        ShelfPacker packer;
        RefPtr<Texture> texture;
        // The rows of `coverage` from `staleBegin` to before `staleEnd` have not been uploaded to the texture
        // yet.
        int staleBegin = 0;
        int staleEnd;
    };

    LetterDefinition place(const GlyphPicture& picture, int advance);
    Page& findRoom(int width, int height, int* x, int* y);
    void upload(Page* page);

    static inline size_t pixelsOfAll_ = 0;

    std::unique_ptr<GlyphFont> font_;
    std::vector<Page> pages_;
    bool lacksLetters_ = false;
    // The distance from the top of the line to the baseline.
    int baseline_;
};

}  // namespace engine
