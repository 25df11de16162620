#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// One byte of coverage a pixel, top row first.
struct GlyphPicture {
    int width = 0;
    int height = 0;
    /// From the pen to the left edge, and from the baseline up to the top edge.
    int left = 0;
    int top = 0;
    std::vector<uint8_t> coverage;
};

struct Glyph {
    int advance = 0;
    GlyphPicture letter;
    /// The letter grown by the outline on all sides; empty in a font without one.
    GlyphPicture outline;
};

/// One font at one size. All measures are pixels.
class GlyphFont {
public:
    virtual ~GlyphFont() = default;

    /// Baseline to the top of the highest letters, and to the bottom of the lowest; both positive.
    virtual int getAscent() const = 0;
    virtual int getDescent() const = 0;
    /// The font's sign for unknown characters when it lacks `character`; false when it has not even that.
    virtual bool getGlyph(char32_t character, Glyph* glyph) = 0;
    /// What moves `right` nearer to `left` (negative) or away from it.
    virtual int getKerning(char32_t left, char32_t right) = 0;
};

/// Where letters that are not in a bitmap font come from.
class GlyphSource {
public:
    virtual ~GlyphSource() = default;

    /// Null when the file is missing or no font.
    virtual std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) = 0;
    /// By family name or path. An unknown name opens the usual font; null when the system has none at all.
    virtual std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size,
                                                      int outlineSize) = 0;

    /// Not owned. Null restores the one that reads font files itself.
    static void install(GlyphSource* source);
    static GlyphSource& current();
};

}  // namespace engine
