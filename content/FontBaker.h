#pragma once

#include <string>

#include "engine/math/Color.h"

namespace content {

struct BitmapFontStyle {
    /// The path of the font file.
    std::string fontFile;
    float size = 32;
    engine::Color4B color;
    engine::Color4B outlineColor{0, 0, 0, 255};
    int outlineSize = 0;
    /// The characters to include, in UTF-8; duplicates are ignored. The default is printable ASCII.
    std::string characters =
        " !\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~";
};

/// Writes a bitmap font: the descriptor `fontPath` and, beside it, one atlas page of the same name with the
/// extension ".png". Returns false if the font file cannot be read, the glyphs do not fit on one page, or a
/// file cannot be written.
bool bakeBitmapFont(const BitmapFontStyle& style, const std::string& fontPath);

}  // namespace content
