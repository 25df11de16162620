#pragma once

#include "engine/math/Color.h"

namespace content {

/// The look of a bitmap font, which a device's font takes on where the bitmap font lacks a language.
struct Lettering {
    const char* file;
    float size;
    engine::Color4B color;
    engine::Color4B outlineColor;
    int outlineSize;
};

constexpr engine::Color4B white{255, 255, 255, 255};
constexpr engine::Color4B plum{74, 21, 110, 255};

/// Buttons and headings.
constexpr Lettering titleFont{"fnt_title.fnt", 72, white, plum, 6};
/// Text longer than a few words.
constexpr Lettering textFont{"fnt_text.fnt", 48, white, plum, 5};
/// Plain text on a light panel.
constexpr Lettering noteFont{"fnt_note.fnt", 48, plum, plum, 0};

}  // namespace content
