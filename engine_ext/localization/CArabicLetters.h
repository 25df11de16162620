#pragma once

#include <unordered_map>

/// The characters that draw a letter by itself and at the three places in a word; 0 where there is none.
struct ArabicLetterReplacement {
    char32_t isolated = 0;
    char32_t initial = 0;
    char32_t medial = 0;
    char32_t final = 0;
};

/// The forms of Arabic letters, and which of them join their neighbours.
class CArabicLetters {
public:
    using Table = std::unordered_map<char32_t, ArabicLetterReplacement>;

    static const Table& getArabicLetter();
    /// For fonts with some Uyghur forms in the private use area.
    static const Table& getArabicV2Letter();

    // False for a letter that is not in the table.

    static bool isConnectsWithLetterBefore(char32_t letter, const Table& table);
    static bool isConnectsWithLetterAfter(char32_t letter, const Table& table);
    static bool isConnectsWithLettersBeforeAndAfter(char32_t letter, const Table& table);
};
