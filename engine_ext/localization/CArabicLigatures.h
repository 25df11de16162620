#pragma once

#include <span>
#include <string_view>

#include "engine_ext/localization/CArabicLetters.h"

/// Letters that can be drawn as one character.
struct Ligature {
    std::string_view name;
    std::u32string_view match;
    /// Another spelling, or "".
    std::u32string_view otherMatch;
    ArabicLetterReplacement forms;
};

class CArabicLigatures {
public:
    static std::span<const Ligature> getAll();
};
