#pragma once

#include <string>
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

/// The glyphs of one font at one size, on one or more textures.
class FontAtlas : public RefCounted {
public:
    /// Returns the glyph, or null if the font lacks it. The pointer is valid for the lifetime of the atlas.
    const FontLetter* findLetter(char32_t character);
    /// Copies the glyph's definition to `definition`. Returns false if the font lacks the glyph.
    bool getLetterDefinitionForChar(char32_t character, LetterDefinition* definition);

    /// Returns a page's texture, or null if there is no such page. First uploads any glyphs that were added
    /// to the page since the last call.
    virtual Texture* getTexture(int page) = 0;
    virtual float getKerning(char32_t left, char32_t right) = 0;

    /// Returns the size that the glyphs were rendered at.
    float getFontSize() const { return fontSize_; }
    float getLineHeight() const { return lineHeight_; }
    /// Returns how far the glyphs extend beyond the pen position at either end of a line.
    float getSidePadding() const { return sidePadding_; }

protected:
    /// Creates a glyph when it is first requested. Returns false if the font lacks it.
    virtual bool makeLetter(char32_t character, FontLetter* letter) = 0;

    float fontSize_ = 0;
    float lineHeight_ = 0;
    float sidePadding_ = 0;

private:
    std::unordered_map<char32_t, FontLetter> letters_;
};

}  // namespace engine
