#include <gtest/gtest.h>

#include <ctime>
#include <map>

#include "engine/label/FreeTypeGlyphSource.h"
#include "tests/tools/TemporaryFolder.h"

namespace engine {
namespace {

using Words = std::vector<int>;

std::string bytesOf(const Words& words) {
    std::string bytes;
    for (const int word : words)
        bytes += {char(word >> 8), char(word)};
    return bytes;
}

/// Returns a letter that is a square.
Words square(int side) {
    return {1, 0, 0, side, side, 3, 0, 0x0101, 0x0101, 0, 0, side, 0, 0, side, 0, -side};
}

/// Returns a letter that consists of another one, `count` times.
Words composite(int part, int count) {
    constexpr int isLast = 0x2, hasMore = 0x22;
    Words words{-1, 0, 0, 1000, 1000};
    for (; count > 0; --count)
        words.insert(words.end(), {count == 1 ? isLast : hasMore, part, 0});
    return words;
}

enum class Damage { None, SecondOutlines, ShortPlaces };

/// Returns a TrueType font file with these letters. A letter's number is its place in the list.
std::string makeFont(const std::vector<Words>& letters, int unitsPerLine, Damage damage) {
    const int count = int(letters.size());
    Words outlines, places{0};
    for (const Words& letter : letters) {
        outlines.insert(outlines.end(), letter.begin(), letter.end());
        places.push_back(int(outlines.size()));
    }
    const std::map<std::string, Words> tables{
        {"glyf", outlines},
        {"head", {1, 0, 0,    0,    0, 0, 0x5F0F, 0x3CF5, 0, unitsPerLine, 0, 0, 0, 0, 0, 0, 0, 0,
                  0, 0, 1000, 1000, 0, 8, 2,      0,      0}},
        {"hhea", {1, 0, 800, -200, 0, 1000, 0, 0, 1000, 1, 0, 0, 0, 0, 0, 0, 0, 1}},
        {"hmtx", Words(size_t(count) + 1, 1000)},
        {"loca", places},
        {"maxp", {1, 0, count, 1000, 100, 1000, 100, 2, 0, 0, 0, 0, 0, 0, 100, 1000}},
    };
    const bool hasMissingTable = damage == Damage::SecondOutlines;
    const int tableCount = int(tables.size()) + (hasMissingTable ? 1 : 0);
    std::string header = bytesOf({1, 0, tableCount, 0, 0, 0}), content;
    const size_t begin = header.size() + size_t(tableCount) * 16;
    if (hasMissingTable)
        header += "glyf" + bytesOf({0, 0, 0x7FFF, 0, 0, 100});
    for (const auto& [name, words] : tables) {
        const int place = int(begin + content.size());
        const bool isCut = damage == Damage::ShortPlaces && name == "loca";
        header += name + bytesOf({0, 0, 0, place, 0, isCut ? 4 : int(words.size()) * 2});
        content += bytesOf(words) + std::string(words.size() % 2 * 2, 0);
    }
    return header + content;
}

class LetterPartsTest : public testing::Test {
protected:
    std::unique_ptr<GlyphFont> open(const std::vector<Words>& letters, int unitsPerLine = 1000,
                                    Damage damage = Damage::None) {
        return fonts.openFile(folder.write("a.ttf", makeFont(letters, unitsPerLine, damage)), 100, 0);
    }

    TemporaryFolder folder;
    FreeTypeGlyphSource fonts{std::vector<std::string>()};
};

TEST_F(LetterPartsTest, ALetterMayConsistOfOthers) {
    const std::unique_ptr<GlyphFont> font = open({square(500), composite(0, 30), composite(1, 2)});
    ASSERT_TRUE(font);
    Glyph glyph;
    EXPECT_TRUE(font->getGlyph(2, &glyph));
    EXPECT_EQ(glyph.letter.width, 50);
}

TEST_F(LetterPartsTest, LettersThatDoubleOverAndOverAreRefused) {
    std::vector<Words> letters{square(500)};
    while (letters.size() < 60)
        letters.push_back(composite(int(letters.size()) - 1, 2));
    EXPECT_FALSE(open(letters));
}

// The library that draws letters repairs such fonts, so it finds parts that the other one does not.
TEST_F(LetterPartsTest, LettersThatDoubleInADamagedFontAreNotDrawn) {
    const Words blank(5);
    std::vector<Words> letters{square(500), blank};
    while (letters.size() < 27)
        letters.push_back(composite(int(letters.size()) - 1, 2));
    for (const Damage damage : {Damage::SecondOutlines, Damage::ShortPlaces}) {
        const std::unique_ptr<GlyphFont> font = open(letters, 1000, damage);
        ASSERT_TRUE(font);
        Glyph small, nested;
        EXPECT_TRUE(font->getGlyph(0, &small));
        EXPECT_EQ(small.letter.width, 50);
        const std::clock_t begin = std::clock();
        EXPECT_FALSE(font->getGlyph(26, &nested));
        EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC / 10);
    }
}

TEST_F(LetterPartsTest, AGiantLetterIsNotDrawn) {
    const std::unique_ptr<GlyphFont> font = open({square(16), square(4000)}, 16);
    ASSERT_TRUE(font);
    Glyph usual, giant;
    font->getGlyph(0, &usual);
    font->getGlyph(1, &giant);
    EXPECT_EQ(usual.letter.width, 100);
    EXPECT_EQ(giant.letter.width, 0);
}

}  // namespace
}  // namespace engine
