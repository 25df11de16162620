#pragma once

#include <string_view>
#include <vector>

/// How Arabic letters are joined.
struct CReshaperConfig {
    /// Harakat are the vowel marks above and below the letters.
    bool deleteHarakat = false;
    /// Puts a mark in front of its letter in place of behind it.
    bool shiftHarakatPosition = true;
    /// The tatweel makes a word longer.
    bool deleteTatweel = false;
    /// Zero-width joiners join letters; otherwise they are dropped unseen.
    bool supportZwj = true;
    /// Letters that stand alone stay the characters that they are.
    bool useUnshapedInsteadOfIsolated = false;
    bool supportLigatures = true;
    /// The ligatures in use, by name.
    std::vector<std::string_view> ligatures = {
        "ARABIC LIGATURE ALLAH",
        "ARABIC LIGATURE LAM WITH ALEF",
        "ARABIC LIGATURE LAM WITH ALEF WITH HAMZA ABOVE",
        "ARABIC LIGATURE LAM WITH ALEF WITH HAMZA BELOW",
        "ARABIC LIGATURE LAM WITH ALEF WITH MADDA ABOVE",
    };

    /// What the game uses.
    static const CReshaperConfig& autoConfig() {
        static const CReshaperConfig& config = *new CReshaperConfig;
        return config;
    }
};
