#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Texture.h"

namespace engine {

/// A glyph's position in the atlas and its metrics. All values are in pixels, with y pointing down. The atlas
/// may be stored at another scale, which affects only the position in it.
struct LetterDefinition {
    /// Upper left corner in the texture.
    float U = 0;
    float V = 0;
    float width = 0;
    float height = 0;
    /// The number of texture pixels for each unit of `width` and `height`.
    float scaleRatio = 1;
    /// The offset of the upper left corner from the pen position (x) and from the top of the line (y).
    float offsetX = 0;
    float offsetY = 0;
    int textureID = 0;
    bool validDefinition = false;
    int xAdvance = 0;
    /// True if the glyph is stored rotated 90 degrees clockwise in the texture.
    bool rotated = false;

    /// Returns the size of the rectangle that the glyph takes up in the texture.
    Size getSizeInTexture() const {
        return (rotated ? Size(height, width) : Size(width, height)) * scaleRatio;
    }
};

struct FontLetter {
    LetterDefinition letter;
    /// Valid only if the font has an outline.
    LetterDefinition outline;
};

enum class TextDirection {
    LeftToRight,
    RightToLeft,
    /// From right to left, in display form: each character is a letter, and stands at the right of the one
    /// before it.
    PreparedRightToLeft,
};

/// A letter of a laid-out text. All distances are in pixels.
struct ShapedLetter {
    /// Null if there is nothing to draw.
    const FontLetter* letter = nullptr;
    /// The index of the first character of its cluster, which no line break may separate.
    size_t cluster = 0;
    float advance = 0;
    /// The offset from the pen position, with y pointing down.
    Vec2 offset;
    /// The embedding level, which is odd where the text runs from right to left.
    int8_t level = 0;
};

/// The glyphs of one font at one size, on one or more textures.
class FontAtlas : public RefCounted {
public:
    /// Returns the glyph that shows `character` on its own, or null if the font lacks it. The pointer is
    /// valid for the lifetime of the atlas.
    const FontLetter* findLetter(char32_t character) { return findGlyph(glyphOf(character)); }
    /// Copies the glyph's definition to `definition`. Returns false if the font lacks the glyph.
    bool getLetterDefinitionForChar(char32_t character, LetterDefinition* definition);

    /// Returns a page's texture, or null if there is no such page. First uploads any glyphs that were added
    /// to the page since the last call.
    virtual Texture* getTexture(int page) = 0;

    /// Returns the letters that show `text`, in its own order. The text has no control characters. By
    /// default, every character is a letter.
    virtual std::vector<ShapedLetter> shape(std::u32string_view text, TextDirection direction);
    /// Returns the spacing adjustment for a pair of letters that are not shaped together.
    virtual float getKerning(char32_t, char32_t) { return 0; }

    /// Returns the size that the glyphs were rendered at.
    float getFontSize() const { return fontSize_; }
    float getLineHeight() const { return lineHeight_; }
    /// Returns how far the glyphs extend beyond the pen position at either end of a line.
    float getSidePadding() const { return sidePadding_; }

protected:
    /// Returns the glyph with that number, or null if the font lacks it.
    const FontLetter* findGlyph(uint32_t glyph);
    /// Returns the number of a character's glyph. By default, glyphs are numbered by their characters.
    virtual uint32_t glyphOf(char32_t character) { return character; }
    /// Creates a glyph when it is first requested. Returns false if the font lacks it for now, and is then
    /// called again at the next request.
    virtual bool makeLetter(uint32_t glyph, FontLetter* letter) = 0;

    float fontSize_ = 0;
    float lineHeight_ = 0;
    float sidePadding_ = 0;

private:
    // By the number of the glyph.
    std::unordered_map<uint32_t, FontLetter> letters_;
};

}  // namespace engine
