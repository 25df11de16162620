#pragma once

#include <string>

#include "engine/math/Color.h"

namespace content {

struct BitmapFontStyle {
    /// A font file, by path.
    std::string fontFile;
    float size = 32;
    engine::Color4B color;
    engine::Color4B outlineColor{0, 0, 0, 255};
    int outlineSize = 0;
    /// UTF-8; repeated ones count once. Those that can be typed on a plain keyboard, at first.
    std::string characters =
        " !\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~";
};

/// Writes a bitmap font: the text file `fontPath` and its one picture, of the same name with ".png", beside
/// it. False when the font file cannot be read or a file cannot be written.
bool bakeBitmapFont(const BitmapFontStyle& style, const std::string& fontPath);

}  // namespace content
