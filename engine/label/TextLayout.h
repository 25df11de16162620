#pragma once

#include <string_view>
#include <vector>

#include "engine/label/TextAlignment.h"
#include "engine/math/Geometry.h"

namespace engine {

class FontAtlas;
struct FontLetter;

struct TextLayoutOptions {
    /// The box that the text is aligned in; 0 takes the text's own width or height.
    Size dimensions;
    /// Lines are broken at this width; 0 only at line breaks of the text.
    float wrapWidth = 0;
    /// Points a pixel of the atlas.
    float scale = 1;
    float lineSpacing = 0;
    /// Whether each line goes from right to left.
    bool isRightToLeft = false;
    TextHAlignment horizontal = TextHAlignment::Left;
    TextVAlignment vertical = TextVAlignment::Top;
};

/// A text broken into lines, each letter in its place.
class TextLayout {
public:
    struct PlacedLetter {
        /// Lives as long as the atlas.
        const FontLetter* letter;
        /// The pen at the top of the line, measured from the upper left corner of the box; y counts
        /// downwards.
        Vec2 pen;
    };

    /// Replaces what was laid out before. Letters that the font lacks take no room.
    void layOut(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options);

    const std::vector<PlacedLetter>& getLetters() const { return letters_; }
    const Size& getSize() const { return size_; }
    int getLineCount() const { return static_cast<int>(lines_.size()); }

private:
    struct Line {
        size_t begin;
        size_t end;
        float width;
    };

    void measure(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options);
    void breakLines(std::u32string_view text, float wrapWidth);
    void addLine(std::u32string_view text, size_t begin, size_t end);

    std::vector<PlacedLetter> letters_;
    std::vector<Line> lines_;
    // Of each character of the text: its letter, or null, and how far it moves the pen.
    std::vector<const FontLetter*> found_;
    std::vector<float> advances_;
    Size size_;
};

}  // namespace engine
