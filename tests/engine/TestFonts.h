#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/GlyphSource.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {

/// Fonts whose glyphs are solid squares. At size 10, a glyph is 8 x 8 points with an advance of 10, a line is
/// 10 points high, and the baseline is 8 points below its top. A full stop is half transparent. The only font
/// file that exists is "blocks.ttf", in any folder.
class BlockFonts : public GlyphSource {
public:
    BlockFonts() { install(this); }
    ~BlockFonts() override { install(nullptr); }

    std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) override {
        return lastPathComponent(path) == "blocks.ttf" ? std::make_unique<Font>(int(size), outlineSize)
                                                       : nullptr;
    }
    std::unique_ptr<GlyphFont> openSystemFont(const std::string&, float size, int outlineSize) override {
        return std::make_unique<Font>(int(size), outlineSize);
    }

private:
    class Font : public GlyphFont {
    public:
        Font(int size, int outline) : size_(size), outline_(outline) {}
        int getAscent() const override { return size_ * 8 / 10; }
        int getDescent() const override { return size_ * 2 / 10; }
        uint32_t findGlyph(char32_t character) override { return character; }
        bool getGlyph(uint32_t character, Glyph* glyph) override {
            constexpr char32_t zeroWidthSpace = 0x200B;
            if (character == zeroWidthSpace)
                return false;
            glyph->advance = size_;
            if (character != ' ')
                glyph->letter = square(0, character == '.' ? 128 : 255);
            if (character != ' ' && outline_ > 0)
                glyph->outline = square(outline_, 255);
            return true;
        }
        std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string&, bool) override {
            std::vector<ShapedGlyph> glyphs;
            for (size_t i = 0; i < text.size(); ++i)
                glyphs.push_back({text[i], i, size_, 0, 0});
            return glyphs;
        }

    private:
        GlyphPicture square(int grown, uint8_t coverage) const {
            const int side = getAscent() + 2 * grown;
            return {side, side, -grown, getAscent() + grown,
                    std::vector<uint8_t>(size_t(side) * side, coverage)};
        }

        int size_;
        int outline_;
    };
};

/// Bitmap font files in an empty folder. Their page "page.png" is a sprite frame: a plain white square.
class BitmapFontFolder {
public:
    BitmapFontFolder() { setPage(std::vector<uint8_t>(16 * 16 * 4, 255), 16, 16); }
    ~BitmapFontFolder() {
        SpriteFrameCache::getInstance()->removeSpriteFrameByName("page.png");
        FontAtlasCache::getInstance()->clear();
    }

    /// Writes a font with the given letters, each 4 x 4 pixels from the upper left corner of the page, in
    /// lines of 10 pixels, and returns its path.
    std::string write(const std::string& name, const std::u32string& letters, int advance) const {
        std::string text =
            "info face=\"Blocks\" size=10\ncommon lineHeight=10 base=8\npage id=0 file=\"page.png\"\n";
        for (const char32_t letter : letters)
            text += format("char id=%u x=0 y=0 width=4 height=4 xoffset=0 yoffset=4 xadvance=%d page=0\n",
                           unsigned(letter), advance);
        return folder_.write(name, text);
    }
    /// Returns the absolute path of `name` in the folder.
    std::string path(const std::string& name) const { return folder_.path(name); }

    /// Replaces the font page with a whole RGBA texture or with a sprite frame.
    void setPage(const std::vector<uint8_t>& pixels, int width, int height) const {
        const RefPtr<Texture> texture = adopt(new Texture());
        texture->initWithData(pixels.data(), width, height, {float(width), float(height)});
        setPage(SpriteFrame::createWithTexture(texture.get(), {0, 0, float(width), float(height)}));
    }
    void setPage(SpriteFrame* frame) const {
        SpriteFrameCache::getInstance()->removeSpriteFrameByName("page.png");
        SpriteFrameCache::getInstance()->addSpriteFrame(frame, "page.png");
    }

private:
    TemporaryFolder folder_;
};

}  // namespace engine
