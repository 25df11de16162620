#pragma once

#include <string_view>
#include <vector>

/// The options of CArabicReshaper.
struct CReshaperConfig {
    /// Removes harakat, the vowel marks above and below the letters.
    bool deleteHarakat = false;
    /// Places each vowel mark before its letter instead of after it.
    bool shiftHarakatPosition = true;
    /// Removes tatweels, the strokes that stretch a word.
    bool deleteTatweel = false;
    /// Lets zero-width joiners join letters. If false, they are dropped without any effect.
    bool supportZwj = true;
    /// Keeps the original code point of a letter that stands alone, instead of using its isolated form.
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

    /// Returns the default configuration, which the game uses.
    static const CReshaperConfig& autoConfig() {
        static const CReshaperConfig& config = *new CReshaperConfig;
        return config;
    }
};
