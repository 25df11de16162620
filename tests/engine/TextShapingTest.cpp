/*
 * Checks how text is shaped and drawn with real fonts: number, order, position and pictures of
 * glyphs in several scripts, line breaks between syllables, and the typeface chosen when a font
 * lacks a letter or a bold face or is damaged. A helper turns a shaped text into glyphs with
 * absolute edges, which the tests mostly compare with one another, as the pictures depend on the
 * installed fonts. Tests about missing or broken fonts give a glyph source of their own a
 * temporary folder with just the files they need.
 */
#include <ctime>
#include <filesystem>
#include <numeric>

#include "engine/base/Base64.h"
#include "engine/label/FreeTypeGlyphSource.h"
#include "engine/label/Label.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/TemporaryFolder.h"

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
        // Heights grow upwards from the baseline, so top is the larger number and bottom is
        // negative for parts below the line.
        int top;
        int bottom;
    };

    // Shapes the text at size 40 and walks a pen along the line: a glyph's edges are the pen plus
    // its shaping offset plus the edge of its picture, and then the pen moves on by the advance.
    // Marks that sit on a letter thus get their place from the offset.
    static std::vector<PlacedGlyph> place(const std::u32string& text, const std::string& language = "",
                                          const std::string& fontName = "DejaVu Sans",
                                          GlyphSource& fonts = GlyphSource::current()) {
        const std::unique_ptr<GlyphFont> font = fonts.openSystemFont(fontName, 40, 0);
        std::vector<PlacedGlyph> placed;
        int pen = 0;
        for (const ShapedGlyph& shaped : font->shape(text, language, false)) {
            Glyph glyph;
            EXPECT_TRUE(font->getGlyph(shaped.glyph, &glyph));
            const GlyphPicture& picture = glyph.letter;
            const int left = pen + shaped.x + picture.left, top = shaped.y + picture.top;
            placed.push_back({glyph, left, left + picture.width, top, top - picture.height});
            pen += shaped.advance.value();
        }
        return placed;
    }

    /// Returns how much of the first glyph's picture is covered, in pixels.
    static int inkOf(const std::vector<PlacedGlyph>& placed) {
        // Coverage runs from 0 to 255 per pixel, so two pixels of 128 count as one: 256 / 255 = 1.
        // A text without glyphs makes at() throw.
        const std::vector<uint8_t>& coverage = placed.at(0).glyph.letter.coverage;
        return std::accumulate(coverage.begin(), coverage.end(), 0) / 255;
    }
};

const std::string dejaVu = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

/// A variable font in which the letter L is a box. Its width is the weight, from 100 to 900 of 1000 units,
/// and the next letter stands 100 units beside it. The default weight is 100.
constexpr std::string_view boxOfAnyWeight =
    "AAEAAAAKAIAAAwAgY21hcAAMAJ8AAAEwAAAANGZ2YXJ7xWmSAAABqAAAACRnbHlm8svZegAAAWwAAAAYZ3ZhcmeiQkUAAAHM"
    "AAAAMmhlYWRfekOcAAAArAAAADZoaGVhA4YBkwAAAOQAAAAkaG10eAK8AAAAAAEoAAAACGxvY2EADAAAAAABZAAAAAZtYXhw"
    "AAQABgAAAQgAAAAgbmFtZVkgWxIAAAGEAAAAIQABAAAAAQAAbRYyfF8PPPUAAwPoAAAAAAAAAAAAAAAAAAAAAAAAAAAAZAK8"
    "AAAAAwACAAAAAAAAAAEAAAMg/zgAAAH0AAAAZABkAAEAAAAAAAAAAAAAAAAAAAACAAEAAAACAAQAAQAAAAAAAgAAAAAAAAAA"
    "AAAAAAAAAAAB9AAAAMgAAAAAAAIAAAADAAAAFAADAAEAAAAUAAQAIAAAAAQABAABAAAATP//AAAATP///7UAAQAAAAAAAAAA"
    "AAwAAAABAAAAAABkArwAAwAAMREzEWQCvP1EAAAAAAIAHgABAAAAAAEAAAEAAAADAAEECQEAAAIAAVcAVwAAAAABAAAAEAAC"
    "AAEAFAAAAAh3Z2h0AGQAAABkAAADhAAAAAABAAABAAAAAQAAAAAAGgACAAAAAAAaAAAAAAAMgAEACgAMgABAAACBQQMgAyCA"
    "QAMggYcAAAA=";

}  // namespace

TEST_F(TextShapingTest, LatinLettersStandSideBySide) {
    const std::unique_ptr<GlyphFont> font = GlyphSource::current().openSystemFont("DejaVu Sans", 40, 0);
    // The text begins with "fi", which would give fewer glyphs than characters if it became a
    // ligature. No pair in it may be kerned, or the advance would differ from that of the glyph
    // alone.
    const std::u32string text = U"find 12 çandies!";
    const std::vector<ShapedGlyph> glyphs = font->shape(text, "en", false);
    ASSERT_EQ(glyphs.size(), text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        Glyph glyph;
        ASSERT_TRUE(font->getGlyph(font->findGlyph(text[i]), &glyph));
        EXPECT_EQ(glyphs[i].glyph, font->findGlyph(text[i])) << i;
        EXPECT_EQ(glyphs[i].cluster, i);
        EXPECT_EQ(glyphs[i].advance, glyph.advance) << i;
        EXPECT_EQ(glyphs[i].x, 0);
    }
    // Kerning shows in the advance of the first letter of a pair: A moves the pen less before V
    // than before H.
    EXPECT_LT(font->shape(U"AV", "en", false)[0].advance, font->shape(U"AH", "en", false)[0].advance)
        << "kerning";
}

TEST_F(TextShapingTest, ALetterKeepsItsSizeWhileOthersAreDrawn) {
    GlyphSource& fonts = GlyphSource::current();
    const std::unique_ptr<GlyphFont> large = fonts.openSystemFont("DejaVu Sans", 40, 0);
    const std::unique_ptr<GlyphFont> small = fonts.openSystemFont("DejaVu Sans", 20, 0);
    const auto heightOf = [](const std::unique_ptr<GlyphFont>& font) {
        Glyph glyph;
        EXPECT_TRUE(font->getGlyph(font->findGlyph(U'H'), &glyph));
        return glyph.letter.height;
    };
    // The large font draws before and after the small one, so a size left behind in anything the
    // two share would show in the last height.
    const int height = heightOf(large);
    EXPECT_NEAR(heightOf(small), height / 2, 1);
    EXPECT_EQ(heightOf(large), height);
    EXPECT_GT(large->getAscent(), small->getAscent());
}

TEST_F(TextShapingTest, HindiLettersJoinAndChangePlaces) {
    // Three code points, two consonants and the sign that joins them, become a single glyph.
    EXPECT_EQ(place(U"क्ष").size(), 1u) << "A conjunct has a glyph of its own.";
    const std::vector<PlacedGlyph> ki = place(U"कि");
    ASSERT_EQ(ki.size(), 2u);
    // The vowel sign is typed after the consonant but is the narrower of the two, so a wider
    // second glyph means that they have changed places.
    EXPECT_GT(ki[1].glyph.advance, ki[0].glyph.advance) << "The vowel is drawn before its consonant.";
    EXPECT_LE(ki[1].left, ki[0].right) << "A line joins them.";
}

TEST_F(TextShapingTest, ThaiMarksAreStackedOverTheirLetter) {
    // The first letter moves the pen away from 0. Marks placed from the start of the line instead
    // of from their own letter would then fail.
    const std::vector<PlacedGlyph> placed = place(U"กที่");
    ASSERT_EQ(placed.size(), 4u);
    const PlacedGlyph &letter = placed[1], &vowel = placed[2], &tone = placed[3];
    for (const PlacedGlyph& mark : {vowel, tone}) {
        EXPECT_GE(mark.left, letter.left);
        EXPECT_LE(mark.right, letter.right + 2);
    }
    // The vowel has to begin at or above the top of the letter, and the tone mark at or above the
    // top of the vowel, less one pixel for rounding.
    EXPECT_GE(vowel.bottom, letter.top);
    EXPECT_GE(tone.bottom, vowel.top - 1);
}

TEST_F(TextShapingTest, ALineHasOneTypefaceIfThatHasAllItsLetters) {
    // DejaVu Sans has the Latin letters and the digit too, but the line as a whole needs the CJK
    // typeface, so even these have to look as they do there.
    const std::u32string text = U"レベル 5 OK! 糖果";
    const std::vector<PlacedGlyph> line = place(text), expected = place(text, "", "Noto Sans CJK");
    ASSERT_EQ(line.size(), text.size());
    for (size_t i = 0; i < text.size(); ++i)
        EXPECT_EQ(line[i].glyph.letter.coverage, expected[i].glyph.letter.coverage) << i;
}

// If each change of the typeface took a look at the whole text, this would take half a minute.
TEST_F(TextShapingTest, ALongTextMayMixTypefaces) {
    std::u32string text;
    while (text.size() < 60'000)
        text += U"ก1";
    // This letter stands at the very end, so a search for one typeface with all the letters may
    // have to read the whole text before it fails.
    text += U'क';
    const std::unique_ptr<GlyphFont> font = GlyphSource::current().openSystemFont("DejaVu Sans", 40, 0);
    // This clock counts processor time, so waiting for other programs does not use up the three
    // seconds.
    const std::clock_t begin = std::clock();
    EXPECT_EQ(font->shape(text, "", false).size(), text.size());
    EXPECT_LT(std::clock() - begin, 3 * CLOCKS_PER_SEC);
}

TEST_F(TextShapingTest, ChineseAndJapaneseDrawSomeCharactersDifferently) {
    // Both are the same code point, so only the language can choose between the two pictures.
    EXPECT_NE(place(U"直", "ja")[0].glyph.letter.coverage, place(U"直", "zh-CN")[0].glyph.letter.coverage);
}

TEST_F(TextShapingTest, NoLineBreakSeparatesASyllable) {
    struct {
        const char* text;
        int syllables;
    } const cases[] = {
        {"abc", 3},  {"e\u0301a", 2}, {"लक्ष्य", 2}, {"नमस्ते", 3},  {"ที่นี่", 2},      {"เก็บ", 1},
        {"น้ำตา", 2}, {"अर्थात् यह", 5}, {"ตั้งตัว", 2}, {"น้อย ๆ", 4}, {"\u200Da", 2}, {"目\u200B標", 2},
    };
    for (const auto& c : cases) {
        Label* const label = Label::createWithSystemFont(c.text, "DejaVu Sans", 20);
        // A width of 1 is less than a letter needs, so the label breaks wherever a break is
        // allowed and the number of lines is the number of inseparable pieces. An accent stays
        // with its letter, and a space or zero width space gets no line of its own.
        label->setDimensions(1, 0);
        EXPECT_EQ(label->getStringNumLines(), c.syllables) << c.text;
    }
}

TEST_F(TextShapingTest, EveryScriptHasABoldFace) {
    // One letter stands for each script. Asking for a tenth more ink catches a script that falls
    // back to its regular face.
    for (const char32_t letter : std::u32string(U"LЯกकمル关레")) {
        EXPECT_GT(inkOf(place({letter}, "", "Noto Sans Bold")), inkOf(place({letter}, "", "Noto Sans")) * 1.1)
            << uint32_t(letter);
    }
}

TEST_F(TextShapingTest, ABoldFaceThatIsNotInstalledIsMadeFromTheRegularOne) {
    const TemporaryFolder folder;
    // The link gives DejaVu the name of another family. It is the only font in the folder, so both
    // bold names below have nothing else to be drawn from.
    std::filesystem::create_symlink(dejaVu, folder.path("Roboto-Regular.ttf"));
    FreeTypeGlyphSource fonts({folder.path()});
    for (const char* const name : {"Roboto Bold", "Unknown Bold"})
        EXPECT_GT(inkOf(place(U"L", "", name, fonts)), inkOf(place(U"L", "", "Roboto", fonts)) * 1.1) << name;
}

TEST_F(TextShapingTest, VariableFontsHaveTheWeightOfRegularOrBoldLetters) {
    const TemporaryFolder folder;
    const std::vector<uint8_t> bytes = decodeBase64(boxOfAnyWeight);
    // The size is passed along because binary data may hold zero bytes, at which a plain C string
    // would end.
    folder.write("Box-VF.ttf", {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    FreeTypeGlyphSource fonts({folder.path()});
    // Opened again, a font shares what the first one has set.
    for (const auto& [name, weight] : {std::pair{"Box", 400}, {"Box Bold", 700}, {"Box Bold", 700}}) {
        const std::vector<PlacedGlyph> boxes = place(U"LL", "", name, fonts);
        // At size 40, weight 400 gives a box of 400 * 40 / 1000 = 16 pixels with the next one at
        // 20, and weight 700 gives 28 and 32. A font left at its default weight would give 4.
        EXPECT_EQ(boxes.at(0).right, weight * 40 / 1000) << name;
        EXPECT_EQ(boxes.at(1).left, (weight + 100) * 40 / 1000) << name;
    }
}

TEST_F(TextShapingTest, ALetterAndItsMarkComeFromOneTypeface) {
    // Dosis has letters with accents, but no marks.
    const auto dosis = [](const std::u32string& text) { return place(text, "", "Dosis ExtraBold"); };
    ASSERT_EQ(dosis(U"e\u0301").size(), 1u);
    EXPECT_EQ(dosis(U"e\u0301")[0].glyph.letter.coverage, dosis(U"é")[0].glyph.letter.coverage);
    // No single letter in Dosis stands for x with a dot below, so the x has to leave Dosis
    // together with its mark and look as it does in the other typeface.
    EXPECT_EQ(dosis(U"x\u0323")[0].glyph.letter.coverage,
              place(U"x", "", "Noto Sans Bold")[0].glyph.letter.coverage);
    // The mark may neither take up room nor split the text in a way that moves the V.
    EXPECT_EQ(dosis(U"A\u200FV").back().left, dosis(U"AV").back().left) << "Direction marks are no letters.";
}

TEST_F(TextShapingTest, DamagedFontsArePassedOver) {
    const TemporaryFolder folder;
    std::string damaged = folder.read(dejaVu);
    // Renames the first match, the entry in the table directory at the start of the file. The new
    // tag has the same length, so the offsets of the other tables still hold, but the required
    // table is no longer found.
    damaged.replace(damaged.find("head"), 4, "lost");
    folder.write("NotoSans-Regular.ttf", damaged);
    std::filesystem::create_symlink(dejaVu, folder.path("Z.ttf"));
    std::filesystem::create_symlink("/usr/share/fonts/truetype/noto/NotoSansThai-Regular.ttf",
                                    folder.path("Thai.ttf"));
    const int ink = inkOf(place(U"Я"));
    // The first name leads to a font without this letter, the second to the damaged file. Both
    // have to end at Z.ttf, which draws the letter with the same ink as the installed DejaVu Sans.
    for (const char* const name : {"Thai", "Noto Sans"}) {
        // A new source for each name, so that the second cannot profit from what the first has
        // loaded.
        FreeTypeGlyphSource fonts({folder.path()});
        EXPECT_EQ(inkOf(place(U"Я", "", name, fonts)), ink) << name;
    }
}

}  // namespace engine
