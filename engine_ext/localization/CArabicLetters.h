#pragma once

#include <unordered_map>

/// The code points of a letter's four contextual forms. A form that does not exist is 0.
struct ArabicLetterReplacement {
    char32_t isolated = 0;
    char32_t initial = 0;
    char32_t medial = 0;
    char32_t final = 0;
};

/// Tables of the contextual forms of Arabic letters, which also determine how letters join their neighbours.
class CArabicLetters {
public:
    using Table = std::unordered_map<char32_t, ArabicLetterReplacement>;

    static const Table& getArabicLetter();
    /// Returns the table for fonts that keep some Uyghur forms in the private use area.
    static const Table& getArabicV2Letter();

    // These return false for a letter that is not in the table.

    static bool isConnectsWithLetterBefore(char32_t letter, const Table& table);
    static bool isConnectsWithLetterAfter(char32_t letter, const Table& table);
    static bool isConnectsWithLettersBeforeAndAfter(char32_t letter, const Table& table);
};
