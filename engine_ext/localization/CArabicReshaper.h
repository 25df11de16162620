#pragma once

#include <string>
#include <vector>

#include "engine_ext/localization/CArabicLetters.h"
#include "engine_ext/localization/CReshaperConfig.h"

struct Ligature;

/// Replaces Arabic letters by the characters that draw them joined to their neighbours. Everything else
/// stays.
class CArabicReshaper {
public:
    explicit CArabicReshaper(const CReshaperConfig& config = CReshaperConfig::autoConfig());

    /// "ARABICV2" selects the second letter table; any other name the first.
    void setLanguage(const std::string& language);

    /// UTF-8 in and out. Text that is not valid comes back as it is.
    std::string reshape(const std::string& text) const;

private:
    enum class Form { Unchanged, Isolated, Initial, Medial, Final };
    struct Letter {
        // 0 adds nothing to the result.
        char32_t character;
        Form form;
    };

    void addLetter(char32_t character, std::vector<Letter>* letters) const;
    const Ligature* findLigature(const std::vector<Letter>& letters, size_t place, size_t* length) const;
    void joinLigatures(std::vector<Letter>* letters) const;
    char32_t draw(const Letter& letter) const;

    const CReshaperConfig config_;
    const CArabicLetters::Table* letters_;
    std::vector<const Ligature*> ligatures_;
};
