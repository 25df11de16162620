#include "engine/label/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/label/Unicode.h"

namespace engine {

namespace {

// Allows for rounding errors, so that a line still fits the width that was measured for it.
constexpr float widthTolerance = 0.01f;

constexpr char32_t zeroWidthSpace = 0x200B;

bool isSpace(char32_t c) {
    return c == ' ' || c == '\t' || c == 0x3000 || c == zeroWidthSpace;
}

// Returns true for punctuation, and similar signs, that must not begin a line.
bool clingsToPrevious(char32_t c) {
    static constexpr std::u32string_view clinging =
        U"!),.:;?]}%、。々〉》」』】〕〗！％），．：；？］｝～…ー’”ๆฯ";
    return clinging.find(c) != std::u32string_view::npos;
}

// Returns true for scripts that are written without spaces, in which a line may break at any character.
// Korean has spaces.
bool isWrittenWithoutSpaces(char32_t c) {
    const bool isKorean = c >= 0xAC00 && c <= 0xD7AF;
    return isCJKUnicode(c) && !isKorean;
}

// Returns true if a line may break between two adjacent characters. With `onlyAtSpaces`, all scripts are
// treated alike.
bool canBreakBetween(char32_t left, char32_t right, bool onlyAtSpaces) {
    if (isSpace(right) || clingsToPrevious(right))
        return false;
    return isSpace(left) ||
           (!onlyAtSpaces && (isWrittenWithoutSpaces(left) || isWrittenWithoutSpaces(right)));
}

// Returns true if a line with no better place to break may break between two adjacent characters.
bool canSplitBetween(char32_t left, char32_t right) {
    return !isSpace(right) && (isSpace(left) || !clingsToPrevious(right));
}

// Reorders the letters of a line, which are in reading order, as they stand from left to right.
void putInDisplayOrder(std::vector<ShapedLetter>::iterator begin, std::vector<ShapedLetter>::iterator end) {
    int highest = 0;
    for (auto letter = begin; letter != end; ++letter)
        highest = std::max<int>(highest, letter->level);
    for (int level = highest; level > 0; --level) {
        const auto isInside = [level](const ShapedLetter& letter) { return letter.level >= level; };
        for (auto first = std::find_if(begin, end, isInside); first != end;) {
            const auto last = std::find_if_not(first, end, isInside);
            std::reverse(first, last);
            first = std::find_if(last, end, isInside);
        }
    }
}

// Returns the embedding level of each character of a paragraph in display form.
std::vector<int8_t> findDisplayedLevels(std::u32string_view displayed, std::u32string_view source) {
    constexpr char32_t zeroWidthJoiner = 0x200D;
    const std::vector<int8_t> levels = findEmbeddingLevels(source, true);
    std::vector<ShapedLetter> letters;
    for (size_t i = 0; i < source.size(); ++i) {
        // The display form has a character for each one but these.
        if (source[i] != zeroWidthJoiner)
            letters.emplace_back().level = levels[i];
    }
    // Without its source, the text itself tells most of the levels, because numbers and Latin phrases run
    // from left to right in both.
    if (letters.size() != displayed.size())
        return findEmbeddingLevels(displayed, true);
    putInDisplayOrder(letters.begin(), letters.end());
    std::vector<int8_t> inDisplayOrder;
    for (const ShapedLetter& letter : letters)
        inDisplayOrder.push_back(letter.level);
    return inDisplayOrder;
}

// Removes the first paragraph from `text` and returns it without its newline character.
std::u32string_view takeParagraph(std::u32string_view* text) {
    const std::u32string_view paragraph = text->substr(0, text->find(U'\n'));
    text->remove_prefix(std::min(paragraph.size() + 1, text->size()));
    return paragraph;
}

// Returns the fraction of the free space that comes before the text: 0, 0.5 or 1.
float shareBefore(int alignment) {
    return static_cast<float>(alignment) * 0.5f;
}

}  // namespace

void TextLayout::layOut(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options) {
    letters_.clear();
    lines_.clear();
    size_ = options.dimensions;
    textWidth_ = 0;
    if (text.empty() || !atlas)
        return;

    shape(text, atlas, options);
    std::u32string asRead;
    if (options.direction == TextDirection::PreparedRightToLeft) {
        // In display form, the brackets of Arabic text are mirrored, so opening ones look like closing ones.
        asRead = text;
        for (const ShapedLetter& shaped : shaped_) {
            if (shaped.level % 2 != 0)
                asRead[shaped.cluster] = getMirrorImage(text[shaped.cluster]);
        }
        text = asRead;
    }
    const float padding = atlas->getSidePadding() * options.scale;
    breakLines(text, options.wrapWidth > 0 ? std::max(options.wrapWidth - 2 * padding, 1.0f) : 0);

    const float lineHeight = atlas->getLineHeight() * options.scale;
    const float lineStep = lineHeight + options.lineSpacing;
    const float textHeight = lineHeight + lineStep * static_cast<float>(lines_.size() - 1);
    for (const Line& line : lines_)
        textWidth_ = std::max(textWidth_, line.width + 2 * padding);
    if (size_.width <= 0)
        size_.width = textWidth_;
    if (size_.height <= 0)
        size_.height = textHeight;

    // Round to whole points to keep the glyphs sharp.
    float y = std::floor((size_.height - textHeight) * shareBefore(static_cast<int>(options.vertical)));
    for (const Line& line : lines_) {
        const float free = size_.width - line.width - 2 * padding;
        float x = padding + std::floor(free * shareBefore(static_cast<int>(options.horizontal)));
        putInDisplayOrder(shaped_.begin() + line.begin, shaped_.begin() + line.end);
        for (size_t k = line.begin; k < line.end; ++k) {
            const ShapedLetter& shaped = shaped_[k];
            if (shaped.letter)
                letters_.push_back({shaped.letter, Vec2(x, y) + shaped.offset});
            x += shaped.advance;
        }
        y += lineStep;
    }
}

void TextLayout::shape(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options) {
    shaped_.clear();
    const auto isControl = [](char32_t c) { return c < ' '; };
    const int8_t lineLevel = options.direction == TextDirection::LeftToRight ? 0 : 1;
    for (size_t begin = 0; begin < text.size();) {
        if (isControl(text[begin])) {
            shaped_.push_back({nullptr, begin++, 0, {}, lineLevel});
            continue;
        }
        const auto end = std::find_if(text.begin() + begin, text.end(), isControl) - text.begin();
        for (ShapedLetter letter : atlas->shape(text.substr(begin, end - begin), options.direction)) {
            letter.cluster += begin;
            letter.advance *= options.scale;
            letter.offset = letter.offset * options.scale;
            shaped_.push_back(letter);
        }
        begin = end;
    }
    if (options.direction == TextDirection::PreparedRightToLeft)
        putInReadingOrder(text, options.source);
}

/// Reorders prepared text, which comes in display order, because lines are broken in reading order.
void TextLayout::putInReadingOrder(std::u32string_view text, std::u32string_view source) {
    for (auto begin = shaped_.begin(); !text.empty();) {
        const std::u32string_view paragraph = takeParagraph(&text);
        const auto end = begin + static_cast<ptrdiff_t>(paragraph.size());
        const std::vector<int8_t> levels = findDisplayedLevels(paragraph, takeParagraph(&source));
        for (size_t i = 0; i < levels.size(); ++i)
            begin[static_cast<ptrdiff_t>(i)].level = levels[i];
        // With the same levels, doing this twice restores the order.
        putInDisplayOrder(begin, end);
        begin = end + (text.empty() ? 0 : 1);
    }
}

void TextLayout::breakLines(std::u32string_view text, float wrapWidth) {
    const bool onlyAtSpaces = text.find(zeroWidthSpace) != std::u32string_view::npos;
    size_t begin = 0;
    size_t breakAt = 0;  // The last position where this line may break; `begin` if there is none.
    size_t splitAt = 0;  // The same for a line that has no such position.
    float width = 0;
    for (size_t i = 0; i < shaped_.size();) {
        const size_t character = shaped_[i].cluster;
        if (text[character] == '\n') {
            addLine(text, begin, i);
            begin = breakAt = ++i;
            width = 0;
            continue;
        }
        size_t next = i;
        float advance = 0;
        for (; next < shaped_.size() && shaped_[next].cluster == character; ++next)
            advance += shaped_[next].advance;

        const char32_t previous = i > begin ? text[shaped_[i - 1].cluster] : 0;
        if (i > begin && canBreakBetween(previous, text[character], onlyAtSpaces))
            breakAt = i;
        if (i > begin && canSplitBetween(previous, text[character]))
            splitAt = i;
        if (wrapWidth > 0 && i > begin && !isSpace(text[character]) &&
            width + advance > wrapWidth + widthTolerance) {
            const size_t end = breakAt > begin ? breakAt : splitAt > begin ? splitAt : i;
            addLine(text, begin, end);
            begin = breakAt = i = end;
            width = 0;
            continue;
        }
        width += advance;
        i = next;
    }
    addLine(text, begin, shaped_.size());
}

void TextLayout::addLine(std::u32string_view text, size_t begin, size_t end) {
    // Spaces at the end of a line would shift aligned text.
    while (end > begin && isSpace(text[shaped_[end - 1].cluster]))
        --end;
    float width = 0;
    for (size_t i = begin; i < end; ++i)
        width += shaped_[i].advance;
    lines_.push_back({begin, end, width});
}

}  // namespace engine
