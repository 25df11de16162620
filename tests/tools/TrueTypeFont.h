#pragma once

#include <map>
#include <string>
#include <vector>

/// Builds small font files, honest and hostile ones.
namespace trueType {

using Words = std::vector<int>;

inline std::string bytesOf(const Words& words) {
    std::string bytes;
    for (const int word : words)
        bytes += {char(word >> 8), char(word)};
    return bytes;
}

/// Returns a letter that is a square.
inline Words square(int side) {
    return {1, 0, 0, side, side, 3, 0, 0x0101, 0x0101, 0, 0, side, 0, 0, side, 0, -side};
}

/// Returns a letter of 1000 units that is one line up and down. With 8000 points it takes seconds to draw in
/// a large size.
inline Words scribble(int points) {
    Words letter{1, 0, 0, 1000, 1000, points - 1, 0};
    letter.insert(letter.end(), size_t(points) / 2, 0x0101);
    for (int i = 0, x = 0; i < points; ++i) {
        const int next = i * 7919 % 1000;
        letter.push_back(next - x);
        x = next;
    }
    for (int i = 0; i < points; ++i)
        letter.push_back(i == 0 ? 0 : i % 2 == 0 ? -1000 : 1000);
    return letter;
}

/// Returns a letter that consists of another one, `count` times.
inline Words composite(int part, int count) {
    constexpr int isLast = 0x2, hasMore = 0x22;
    Words words{-1, 0, 0, 1000, 1000};
    for (; count > 0; --count)
        words.insert(words.end(), {count == 1 ? isLast : hasMore, part, 0});
    return words;
}

/// Returns a table that replaces each letter but the first by the second one, `copies` times.
inline Words substitution(int letters, int copies) {
    Words table{1,          0,      10,     30, 44,  // the tables below
                1,          0x4446, 0x4C54, 8,  4,  0, 0, 0xFFFF,
                1,          0,                             // scripts
                1,          0x6363, 0x6D70, 8,  0,  1, 0,  // features
                1,          4,      2,      0,  1,  8, 1, (letters + copies + 3) * 2,
                letters - 1};  // lookups
    table.insert(table.end(), size_t(letters) - 1, (letters + 2) * 2);
    table.push_back(copies);
    table.insert(table.end(), size_t(copies), 1);
    table.insert(table.end(), {2, 1, 1, letters - 1, 0});
    return table;
}

enum class Damage { None, SecondOutlines, ShortPlaces };

/// Returns a TrueType font file with these letters. A letter's number is its place in the list. The second
/// one shows the character "a", the third one "b", and so on, unless each is replaced by several copies.
inline std::string makeFont(const std::vector<Words>& letters, int unitsPerLine = 1000,
                            Damage damage = Damage::None, int copies = 0) {
    const int count = int(letters.size());
    Words outlines, places{0};
    for (const Words& letter : letters) {
        outlines.insert(outlines.end(), letter.begin(), letter.end());
        places.push_back(int(outlines.size()));
    }
    std::map<std::string, Words> tables{
        {"glyf", outlines},
        {"head", {1, 0, 0,    0,    0, 0, 0x5F0F, 0x3CF5, 0, unitsPerLine, 0, 0, 0, 0, 0, 0, 0, 0,
                  0, 0, 1000, 1000, 0, 8, 2,      0,      0}},
        {"hhea", {1, 0, 800, -200, 0, 1000, 0, 0, 1000, 1, 0, 0, 0, 0, 0, 0, 0, 1}},
        {"hmtx", Words(size_t(count) + 1, 1000)},
        {"loca", places},
        {"maxp", {1, 0, count, 1000, 100, 1000, 100, 2, 0, 0, 0, 0, 0, 0, 100, 1000}},
    };
    if (count > 1)
        tables["cmap"] = {0, 1, 3, 10, 0, 12, 12, 0, 0, 28, 0, 0, 0, 1, 0, 'a', 0, 'a' + count - 2, 0, 1};
    if (copies > 0)
        tables["GSUB"] = substitution(count, copies);
    const bool hasMissingTable = damage == Damage::SecondOutlines;
    const int tableCount = int(tables.size()) + (hasMissingTable ? 1 : 0);
    std::string header = bytesOf({1, 0, tableCount, 0, 0, 0}), content;
    const size_t begin = header.size() + size_t(tableCount) * 16;
    if (hasMissingTable)
        header += "glyf" + bytesOf({0, 0, 0x7FFF, 0, 0, 100});
    for (const auto& [name, words] : tables) {
        const int place = int(begin + content.size());
        const bool isCut = damage == Damage::ShortPlaces && name == "loca";
        const int length = isCut ? 4 : int(words.size()) * 2;
        header += name + bytesOf({0, 0, place >> 16, place, length >> 16, length});
        content += bytesOf(words) + std::string(words.size() % 2 * 2, 0);
    }
    return header + content;
}

/// Returns a font whose letters each consist of the one before, twice. The last one would take hours to draw.
inline std::string makeDoublingFont() {
    std::vector<Words> letters{square(500), Words(5)};
    while (letters.size() < 27)
        letters.push_back(composite(int(letters.size()) - 1, 2));
    return makeFont(letters, 1000, Damage::SecondOutlines);
}

}  // namespace trueType
