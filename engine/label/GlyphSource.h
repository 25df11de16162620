#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A glyph's bitmap, with one byte of coverage per pixel, top row first.
struct GlyphPicture {
    int width = 0;
    int height = 0;
    /// The distances from the pen position to the left edge, and from the baseline up to the top edge.
    int left = 0;
    int top = 0;
    std::vector<uint8_t> coverage;
};

struct Glyph {
    int advance = 0;
    GlyphPicture letter;
    /// The glyph expanded on all sides by the outline width. Empty if the font has no outline.
    GlyphPicture outline;
};

/// One font at one size. All metrics are in pixels.
class GlyphFont {
public:
    virtual ~GlyphFont() = default;

    /// Returns the distance from the baseline to the top of the tallest glyphs. getDescent() returns the
    /// distance to the bottom of the lowest. Both are positive.
    virtual int getAscent() const = 0;
    virtual int getDescent() const = 0;
    /// Renders `character`, or the font's missing-character glyph if it lacks that character. Returns false
    /// if neither can be loaded.
    virtual bool getGlyph(char32_t character, Glyph* glyph) = 0;
    /// Returns the spacing adjustment for a pair of characters. A negative value moves them closer together.
    virtual int getKerning(char32_t left, char32_t right) = 0;
};

/// Provides the glyphs of all fonts other than bitmap fonts.
class GlyphSource {
public:
    virtual ~GlyphSource() = default;

    /// Opens a font file. Returns null if it is missing or is not a font.
    virtual std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) = 0;
    /// Opens a font by family name or path. An unknown name opens the system's default font. Returns null if
    /// no font is installed.
    virtual std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size,
                                                      int outlineSize) = 0;

    /// Installs `source` without taking ownership, and clears the font atlas cache. Null restores the default
    /// source, which reads font files.
    static void install(GlyphSource* source);
    static GlyphSource& current();
};

}  // namespace engine
