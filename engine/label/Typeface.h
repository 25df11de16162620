#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_SIZES_H
#include FT_STROKER_H
#include <hb.h>

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/label/GlyphSource.h"

namespace engine {

/// Releases an object of FreeType or HarfBuzz with its own function.
template <auto release>
struct Releaser {
    template <typename T>
    void operator()(T* object) const {
        release(object);
    }
};

/// The content of a font file, which all sizes of the font share.
struct FontFile {
    std::unique_ptr<hb_face_t, Releaser<hb_face_destroy>> content;
    /// The same for FreeType, once with the weight of regular letters and once with that of bold ones. Each
    /// is opened when it is first needed, which takes milliseconds if the font has many characters. FreeType
    /// must be released after them.
    std::array<std::unique_ptr<FT_FaceRec, Releaser<FT_Done_Face>>, 2> faces;
};

/// Takes a font file's content over. It is not checked until a Typeface is opened.
std::shared_ptr<FontFile> makeFontFile(std::vector<uint8_t> bytes);
/// Maps a file of the system into memory. Returns null if it cannot be read.
std::shared_ptr<FontFile> openFontFile(const std::string& path);

/// A font file at one size. It has only the characters of that file.
class Typeface {
public:
    /// Sizes are in 26.6 fixed point. If `isBold` is true, a variable font gets its bold weight, and another
    /// font that is not bold is drawn with thicker lines. Returns null if the file is not a scalable font.
    static std::unique_ptr<Typeface> open(FT_Library freeType, std::shared_ptr<FontFile> file,
                                          FT_F26Dot6 size, bool isBold = false);

    int getAscent() const;
    int getDescent() const;

    /// Returns the glyph that shows `character` on its own, or 0 if the font lacks it.
    uint32_t findGlyph(char32_t character) const;
    /// Fills `buffer` with the glyphs that show the characters of `text` from `begin` to `end`, in the order
    /// of the text. `properties` hold for all of those characters.
    void shape(std::u32string_view text, size_t begin, size_t end, const hb_segment_properties_t& properties,
               hb_buffer_t* buffer) const;
    /// Renders a glyph, and its outline if there is a stroker. Returns false if the glyph cannot be loaded.
    bool draw(uint32_t glyph, FT_Stroker stroker, Glyph* result) const;

private:
    Typeface() = default;

    // The size belongs to a face of the file, so the file is released last.
    std::shared_ptr<FontFile> file_;
    std::unique_ptr<FT_SizeRec, Releaser<FT_Done_Size>> size_;
    std::unique_ptr<hb_font_t, Releaser<hb_font_destroy>> font_;
    FT_Int32 hinting_ = FT_LOAD_TARGET_LIGHT;
    // By how much the lines of the letters are thickened.
    FT_Pos addedThickness_ = 0;
};

/// Converts 26.6 fixed point to whole pixels.
constexpr int roundPixels(FT_Pos position) {
    return static_cast<int>((position + 32) >> 6);
}

}  // namespace engine
