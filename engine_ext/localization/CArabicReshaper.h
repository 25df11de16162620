#pragma once

#include <string>
#include <vector>

#include "engine_ext/localization/CArabicLetters.h"
#include "engine_ext/localization/CReshaperConfig.h"

struct Ligature;

/// Replaces Arabic letters with their contextual forms, so that they are drawn joined to their neighbours.
/// Other characters are left unchanged.
class CArabicReshaper {
public:
    explicit CArabicReshaper(const CReshaperConfig& config = CReshaperConfig::autoConfig());

    /// Selects the letter table: getArabicV2Letter() for "ARABICV2", and getArabicLetter() for
    /// any other name.
    void setLanguage(const std::string& language);

    /// Returns the reshaped UTF-8 text. Invalid UTF-8 is returned unchanged.
    std::string reshape(const std::string& text) const;

private:
    enum class Form { Unchanged, Isolated, Initial, Medial, Final };
    struct Letter {
        // 0 for a letter that produces no output.
        char32_t character;
        Form form;
        // True if there was a zero-width joiner before it.
        bool followsJoiner = false;
    };

    void addLetter(char32_t character, std::vector<Letter>* letters) const;
    const Ligature* findLigature(const std::vector<Letter>& letters, size_t place, size_t* length) const;
    void joinLigatures(std::vector<Letter>* letters) const;
    char32_t draw(const Letter& letter) const;

    const CReshaperConfig config_;
    const CArabicLetters::Table* letters_;
    std::vector<const Ligature*> ligatures_;
};
