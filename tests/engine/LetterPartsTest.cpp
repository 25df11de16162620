/*
 * Checks that letters built from other letters are drawn within limits, using small TrueType fonts
 * made for each test. The fixture writes a font to a temporary folder and opens it at size 100.
 * Harmless nesting must work, while nesting that grows exponentially is refused on opening or, in
 * a damaged font, on drawing.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "engine/label/FreeTypeGlyphSource.h"
#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/TrueTypeFont.h"

using namespace trueType;

namespace engine {
namespace {

class LetterPartsTest : public testing::Test {
protected:
    std::unique_ptr<GlyphFont> open(const std::vector<Words>& letters, int unitsPerLine = 1000,
                                    Damage damage = Damage::None) {
        // The size is 100 per `unitsPerLine`, so with 1000 units a square of 500 becomes 50 pixels
        // wide.
        return fonts.openFile(folder.write("a.ttf", makeFont(letters, unitsPerLine, damage)), 100, 0);
    }

    TemporaryFolder folder;
    FreeTypeGlyphSource fonts{std::vector<std::string>()};
};

TEST_F(LetterPartsTest, ALetterMayConsistOfOthers) {
    // Letter 2 is made of two copies of letter 1, which holds 30 squares, so 60 squares are still
    // accepted.
    const std::unique_ptr<GlyphFont> font = open({square(500), composite(0, 30), composite(1, 2)});
    ASSERT_TRUE(font);
    Glyph glyph;
    EXPECT_TRUE(font->getGlyph(2, &glyph));
    EXPECT_EQ(glyph.letter.width, 50);
}

// Where the outline of an empty letter would be, there is the next one's.
TEST_F(LetterPartsTest, ALetterMayConsistOfTheEmptyOneBeforeIt) {
    // Letter 1 shares its place with letter 2. Read without regard to its length, it would turn
    // out to be letter 2, which refers back to it without end.
    EXPECT_TRUE(open({square(500), {}, composite(1, 2)}));
}

TEST_F(LetterPartsTest, LettersThatDoubleOverAndOverAreRefused) {
    std::vector<Words> letters{square(500)};
    // Each letter holds the one before it twice, so the last would need 2^59 squares.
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
        // The font opens and its plain letter works. Only letter 26 is refused, which would hold
        // letter 1 2^25 times.
        const std::unique_ptr<GlyphFont> font = open(letters, 1000, damage);
        ASSERT_TRUE(font);
        Glyph small, nested;
        EXPECT_TRUE(font->getGlyph(0, &small));
        EXPECT_EQ(small.letter.width, 50);
        const std::clock_t begin = std::clock();
        EXPECT_FALSE(font->getGlyph(26, &nested));
        // Measures processor time: the refusal must come before the parts are gone through.
        EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC / 10);
    }
}

TEST_F(LetterPartsTest, AGiantLetterIsNotDrawn) {
    const std::unique_ptr<GlyphFont> font = open({square(16), square(4000)}, 16);
    ASSERT_TRUE(font);
    Glyph usual, giant;
    font->getGlyph(0, &usual);
    font->getGlyph(1, &giant);
    // 16 units are one line here, so the first square is 100 pixels wide. The second would be 4000
    // / 16 * 100 = 25000, and its width stays 0.
    EXPECT_EQ(usual.letter.width, 100);
    EXPECT_EQ(giant.letter.width, 0);
}

}  // namespace
}  // namespace engine
