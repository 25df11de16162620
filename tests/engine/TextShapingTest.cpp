#include "engine/base/Utf8.h"
#include "engine/label/GlyphSource.h"
#include "engine/label/Label.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// The system's fonts, of which packages.txt brings those for all of the game's languages.
class TextShapingTest : public EngineTest {
protected:
    /// A glyph of a shaped text, with its edges relative to the start of the line and its baseline.
    struct PlacedGlyph {
        Glyph glyph;
        int left;
        int right;
        int top;
        int bottom;
    };

    static std::vector<PlacedGlyph> place(const std::u32string& text, const std::string& language = "",
                                          const std::string& fontName = "DejaVu Sans") {
        const std::unique_ptr<GlyphFont> font = GlyphSource::current().openSystemFont(fontName, 40, 0);
        std::vector<PlacedGlyph> placed;
        int pen = 0;
        for (const ShapedGlyph& shaped : font->shape(text, language)) {
            Glyph glyph;
            EXPECT_TRUE(font->getGlyph(shaped.glyph, &glyph));
            const GlyphPicture& picture = glyph.letter;
            const int left = pen + shaped.x + picture.left, top = shaped.y + picture.top;
            placed.push_back({glyph, left, left + picture.width, top, top - picture.height});
            pen += shaped.advance;
        }
        return placed;
    }
};

}  // namespace

TEST_F(TextShapingTest, LatinLettersStandSideBySide) {
    const std::unique_ptr<GlyphFont> font = GlyphSource::current().openSystemFont("DejaVu Sans", 40, 0);
    const std::u32string text = U"find 12 çandies!";
    const std::vector<ShapedGlyph> glyphs = font->shape(text, "en");
    ASSERT_EQ(glyphs.size(), text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        Glyph glyph;
        ASSERT_TRUE(font->getGlyph(font->findGlyph(text[i]), &glyph));
        EXPECT_EQ(glyphs[i].glyph, font->findGlyph(text[i])) << i;
        EXPECT_EQ(glyphs[i].cluster, i);
        EXPECT_EQ(glyphs[i].advance, glyph.advance) << i;
        EXPECT_EQ(glyphs[i].x, 0);
    }
    EXPECT_LT(font->shape(U"AV", "en")[0].advance, font->shape(U"AH", "en")[0].advance) << "kerning";
}

TEST_F(TextShapingTest, HindiLettersJoinAndChangePlaces) {
    EXPECT_EQ(place(U"क्ष").size(), 1u) << "A conjunct has a glyph of its own.";
    const std::vector<PlacedGlyph> ki = place(U"कि");
    ASSERT_EQ(ki.size(), 2u);
    EXPECT_GT(ki[1].glyph.advance, ki[0].glyph.advance) << "The vowel is drawn before its consonant.";
    EXPECT_LE(ki[1].left, ki[0].right) << "A line joins them.";
}

TEST_F(TextShapingTest, ThaiMarksAreStackedOverTheirLetter) {
    const std::vector<PlacedGlyph> placed = place(U"กที่");
    ASSERT_EQ(placed.size(), 4u);
    const PlacedGlyph &letter = placed[1], &vowel = placed[2], &tone = placed[3];
    for (const PlacedGlyph& mark : {vowel, tone}) {
        EXPECT_GE(mark.left, letter.left);
        EXPECT_LE(mark.right, letter.right + 2);
    }
    EXPECT_GE(vowel.bottom, letter.top);
    EXPECT_GE(tone.bottom, vowel.top - 1);
}

TEST_F(TextShapingTest, ALineHasOneTypefaceIfThatHasAllItsLetters) {
    const std::u32string text = U"レベル 5 OK! 糖果";
    const std::vector<PlacedGlyph> line = place(text), expected = place(text, "", "Noto Sans CJK");
    ASSERT_EQ(line.size(), text.size());
    for (size_t i = 0; i < text.size(); ++i)
        EXPECT_EQ(line[i].glyph.letter.coverage, expected[i].glyph.letter.coverage) << i;
}

TEST_F(TextShapingTest, ChineseAndJapaneseDrawSomeCharactersDifferently) {
    EXPECT_NE(place(U"直", "ja")[0].glyph.letter.coverage, place(U"直", "zh-CN")[0].glyph.letter.coverage);
}

TEST_F(TextShapingTest, NoLineBreakSeparatesASyllable) {
    struct {
        const char* text;
        int syllables;
    } const cases[] = {
        {"abc", 3}, {"e\u0301a", 2}, {"लक्ष्य", 2}, {"नमस्ते", 3},
        {"ที่นี่", 2},  {"เก็บ", 2},      {"น้ำตา", 2}, {"अर्थात् यह", 5},
    };
    for (const auto& c : cases) {
        Label* const label = Label::createWithSystemFont(c.text, "DejaVu Sans", 20);
        label->setDimensions(1, 0);
        EXPECT_EQ(label->getStringNumLines(), c.syllables) << c.text;
    }
}

}  // namespace engine
