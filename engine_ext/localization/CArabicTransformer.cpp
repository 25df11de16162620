/*
 * Decodes the text, reorders each line in place with FriBidi, and passes the result to a reshaper
 * with the default configuration. The reshaper therefore sees characters in visual order.
 */
#include "engine_ext/localization/CArabicTransformer.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

#include "engine/base/Utf8.h"
#include "engine_ext/localization/CArabicReshaper.h"

namespace {

/// Reorders one line from logical order to visual, left-to-right order.
void reorder(char32_t* line, size_t length) {
    const std::vector<FriBidiChar> logical(line, line + length);
    std::vector<FriBidiChar> visual(length + 1);
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    // If FriBidi fails, the line keeps its logical order.
    if (fribidi_log2vis(logical.data(), static_cast<FriBidiStrIndex>(length), &direction, visual.data(),
                        nullptr, nullptr, nullptr))
        std::copy_n(visual.begin(), length, line);
}

}  // namespace

std::string CArabicTransformer::TransformToString(const std::string& text) {
    std::u32string characters;
    if (!engine::utf8ToUtf32(text, &characters))
        return text;
    for (size_t begin = 0; begin < characters.size();) {
        // Line breaks stay in place, so lines never swap. "ab\ncd" gives the ranges 0 to 2 and 3
        // to 5, ends excluded.
        const size_t end = std::min(characters.find(U'\n', begin), characters.size());
        if (end > begin)
            reorder(&characters[begin], end - begin);
        begin = end + 1;
    }
    std::string visual;
    engine::utf32ToUtf8(characters, &visual);
    return CArabicReshaper().reshape(visual);
}
