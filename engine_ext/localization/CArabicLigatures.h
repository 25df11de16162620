#pragma once

#include <span>
#include <string_view>

#include "engine_ext/localization/CArabicLetters.h"

/// A sequence of letters that can be drawn as a single glyph.
struct Ligature {
    std::string_view name;
    std::u32string_view match;
    /// An alternative spelling, or empty if there is none.
    std::u32string_view otherMatch;
    ArabicLetterReplacement forms;
};

class CArabicLigatures {
public:
    static std::span<const Ligature> getAll();
};
