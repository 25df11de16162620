#include "engine/label/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/label/FontAtlas.h"
#include "engine/label/Unicode.h"

namespace engine {

namespace {

// Allows for rounding errors, so that a line still fits the width that was measured for it.
constexpr float widthTolerance = 0.01f;

bool isSpace(char32_t c) {
    return c == ' ' || c == '\t' || c == 0x3000;
}

// Returns true for punctuation that must not begin a line.
bool clingsToPrevious(char32_t c) {
    static constexpr std::u32string_view clinging =
        U"!),.:;?]}%、。々〉》」』】〕〗！％），．：；？］｝～…ー’”";
    return clinging.find(c) != std::u32string_view::npos;
}

// Returns true if a line may break between two adjacent characters.
bool canBreakBetween(char32_t left, char32_t right) {
    if (isSpace(right) || clingsToPrevious(right))
        return false;
    return isSpace(left) || isCJKUnicode(left) || isCJKUnicode(right);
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
    if (text.empty() || !atlas)
        return;

    measure(text, atlas, options);
    const float padding = atlas->getSidePadding() * options.scale;
    breakLines(text, options.wrapWidth > 0 ? std::max(options.wrapWidth - 2 * padding, 1.0f) : 0);

    const float lineHeight = atlas->getLineHeight() * options.scale;
    const float lineStep = lineHeight + options.lineSpacing;
    const float textHeight = lineHeight + lineStep * static_cast<float>(lines_.size() - 1);
    float textWidth = 0;
    for (const Line& line : lines_)
        textWidth = std::max(textWidth, line.width + 2 * padding);
    if (size_.width <= 0)
        size_.width = textWidth;
    if (size_.height <= 0)
        size_.height = textHeight;

    // Round to whole points to keep the glyphs sharp.
    float y = std::floor((size_.height - textHeight) * shareBefore(static_cast<int>(options.vertical)));
    for (const Line& line : lines_) {
        const float free = size_.width - line.width - 2 * padding;
        float x = padding + std::floor(free * shareBefore(static_cast<int>(options.horizontal)));
        for (size_t k = line.begin; k < line.end; ++k) {
            const size_t i = options.isRightToLeft ? line.begin + line.end - 1 - k : k;
            if (found_[i])
                letters_.push_back({found_[i], {x, y}});
            x += advances_[i];
        }
        y += lineStep;
    }
}

void TextLayout::measure(std::u32string_view text, FontAtlas* atlas, const TextLayoutOptions& options) {
    found_.resize(text.size());
    advances_.resize(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        found_[i] = text[i] < ' ' ? nullptr : atlas->findLetter(text[i]);
        advances_[i] = 0;
        if (!found_[i])
            continue;
        advances_[i] = static_cast<float>(found_[i]->letter.xAdvance) * options.scale;
        const size_t next = options.isRightToLeft ? i - 1 : i + 1;
        if (next < text.size() && text[next] >= ' ')
            advances_[i] += atlas->getKerning(text[i], text[next]) * options.scale;
    }
}

void TextLayout::breakLines(std::u32string_view text, float wrapWidth) {
    size_t begin = 0;
    size_t breakAt = 0;  // The last position where this line may break; `begin` if there is none.
    float width = 0;
    for (size_t i = 0; i < text.size();) {
        if (text[i] == '\n') {
            addLine(text, begin, i);
            begin = breakAt = ++i;
            width = 0;
            continue;
        }
        if (i > begin && canBreakBetween(text[i - 1], text[i]))
            breakAt = i;
        if (wrapWidth > 0 && i > begin && !isSpace(text[i]) &&
            width + advances_[i] > wrapWidth + widthTolerance) {
            const size_t end = breakAt > begin ? breakAt : i;
            addLine(text, begin, end);
            begin = breakAt = i = end;
            width = 0;
            continue;
        }
        width += advances_[i++];
    }
    addLine(text, begin, text.size());
}

void TextLayout::addLine(std::u32string_view text, size_t begin, size_t end) {
    // Spaces at the end of a line would shift aligned text.
    while (end > begin && isSpace(text[end - 1]))
        --end;
    float width = 0;
    for (size_t i = begin; i < end; ++i)
        width += advances_[i];
    lines_.push_back({begin, end, width});
}

}  // namespace engine
