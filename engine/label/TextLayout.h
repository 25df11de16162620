#pragma once

#include <string_view>
#include <vector>

#include "engine/label/FontAtlas.h"
#include "engine/label/TextAlignment.h"
#include "engine/math/Geometry.h"

namespace engine {

struct TextLayoutOptions {
    /// The box that the text is aligned in. A width or height of 0 fits the text.
    Size dimensions;
    /// The width at which lines wrap. With 0, lines end only at newline characters.
    float wrapWidth = 0;
    /// Points per atlas pixel.
    float scale = 1;
    float lineSpacing = 0;
    TextDirection direction = TextDirection::LeftToRight;
    /// The text from which one in display form was made, or empty if it is not known.
    std::u32string_view source;
    TextHAlignment horizontal = TextHAlignment::Left;
    TextVAlignment vertical = TextVAlignment::Top;
};

/// A string broken into lines, with the position of each glyph.
class TextLayout {
public:
    struct PlacedLetter {
        /// Valid for the lifetime of the atlas.
        const FontLetter* letter;
        /// The pen position at the top of the line, measured from the box's upper left corner with
        /// y pointing down.
        Vec2 pen;
    };

    /// Lays out `text`, replacing the previous layout. Characters that the font lacks take up no space.
    ///
    /// Lines break at spaces, and between any two characters of a script that is written without them. A text
    /// of such a script keeps its words together if it has zero-width spaces (U+200B) between them.
    void layOut(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options);

    const std::vector<PlacedLetter>& getLetters() const { return letters_; }
    const Size& getSize() const { return size_; }
    /// Returns the width of the longest line, which can exceed that of the box.
    float getTextWidth() const { return textWidth_; }
    int getLineCount() const { return static_cast<int>(lines_.size()); }

private:
    /// A range of `shaped_`.
    struct Line {
        size_t begin;
        size_t end;
        float width;
    };

    void shape(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options);
    void putInReadingOrder(std::u32string_view text, std::u32string_view source);
    void breakLines(std::u32string_view text, float wrapWidth);
    void addLine(std::u32string_view text, size_t begin, size_t end);

    std::vector<PlacedLetter> letters_;
    std::vector<Line> lines_;
    // The whole text as one line, with distances in points.
    std::vector<ShapedLetter> shaped_;
    Size size_;
    float textWidth_ = 0;
};

}  // namespace engine
