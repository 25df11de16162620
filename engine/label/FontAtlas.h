#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/texture/Texture.h"

namespace engine {

/// Where one letter stands in the atlas and how it is set. Measures are pixels, y counts downwards.
struct LetterDefinition {
    /// Upper left corner in the texture.
    float U = 0;
    float V = 0;
    float width = 0;
    float height = 0;
    /// From the pen, and from the top of the line, to the upper left corner.
    float offsetX = 0;
    float offsetY = 0;
    int textureID = 0;
    bool validDefinition = false;
    int xAdvance = 0;
    /// The letter stands turned by 90 degrees clockwise in the texture.
    bool rotated = false;
};

struct FontLetter {
    LetterDefinition letter;
    /// Not valid in a font without outline.
    LetterDefinition outline;
};

/// The letters of one font at one size, on one or more textures.
class FontAtlas : public RefCounted {
public:
    /// Null when the font lacks the letter. The pointer lives as long as the atlas.
    const FontLetter* findLetter(char32_t character);
    /// The same as a copy; false when the font lacks the letter.
    bool getLetterDefinitionForChar(char32_t character, LetterDefinition* definition);

    /// Null for a page that does not exist. Letters found since the last call are on it from now on.
    virtual Texture* getTexture(int page) = 0;
    virtual float getKerning(char32_t left, char32_t right) = 0;

    /// The size that the letters were drawn at.
    float getFontSize() const { return fontSize_; }
    float getLineHeight() const { return lineHeight_; }
    /// What the letters reach beyond the pen on either side of a line.
    float getSidePadding() const { return sidePadding_; }

protected:
    /// Makes a letter that is asked for the first time; false when there is none.
    virtual bool makeLetter(char32_t character, FontLetter* letter) = 0;

    float fontSize_ = 0;
    float lineHeight_ = 0;
    float sidePadding_ = 0;

private:
    std::unordered_map<char32_t, FontLetter> letters_;
};

}  // namespace engine
