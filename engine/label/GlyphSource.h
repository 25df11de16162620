#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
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

/// A glyph of a shaped text. Distances are in pixels.
struct ShapedGlyph {
    /// The glyph's number, which GlyphFont::getGlyph() takes.
    uint32_t glyph = 0;
    /// The index of the first character of its cluster. A cluster is one or more characters that are shown by
    /// common glyphs, such as a letter with its marks, and that no line break may separate.
    size_t cluster = 0;
    /// Without one, the advance of the glyph itself counts.
    std::optional<int> advance = std::nullopt;
    /// The offset from the pen position, to the right and upwards.
    int x = 0;
    int y = 0;
};

/// One font at one size. All metrics are in pixels.
class GlyphFont {
public:
    virtual ~GlyphFont() = default;

    /// Returns the distance from the baseline to the top of the tallest glyphs. getDescent() returns the
    /// distance to the bottom of the lowest. Both are positive.
    virtual int getAscent() const = 0;
    virtual int getDescent() const = 0;
    /// Returns the number of the glyph that shows `character` on its own, or that of the missing-character
    /// glyph if the font lacks it.
    virtual uint32_t findGlyph(char32_t character) = 0;
    /// Renders a glyph. Returns false if it cannot be loaded.
    virtual bool getGlyph(uint32_t glyph, Glyph* result) = 0;
    /// Returns true while no further glyph should be rendered, because those of fonts from a server have just
    /// taken too long.
    virtual bool isOutOfTime() const { return false; }
    /// Returns the glyphs that show `text`, as its scripts and its language ("ja", "pt-BR") require. They are
    /// in the order of the text, so the first one is the rightmost if the text runs from right to left. All
    /// of the text runs in one direction, and has no control characters.
    virtual std::vector<ShapedGlyph> shape(std::u32string_view text, const std::string& language,
                                           bool isRightToLeft) = 0;
};

/// Provides the glyphs of all fonts other than bitmap fonts.
class GlyphSource {
public:
    virtual ~GlyphSource() = default;

    /// Opens a font file. Returns null if it is missing or is not a font.
    virtual std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) = 0;
    /// Opens a font by family name or path. An unknown name opens the system's default font. A name that ends
    /// in "Bold" asks for bold letters in every script. Returns null if no font is installed.
    virtual std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size,
                                                      int outlineSize) = 0;

    /// Installs `source` without taking ownership, and clears the font atlas cache. Null restores the default
    /// source, which reads font files.
    static void install(GlyphSource* source);
    static GlyphSource& current();
};

}  // namespace engine
