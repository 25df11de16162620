/*
 * Checks the making of a small bitmap font that holds only the requested letters of a larger one.
 * The tool reads the old font and its page, arranges the letters on a new page and saves both in
 * the merge folder, then reports the outcome through a callback. Most tests go through reduce,
 * which steps the engine until that callback arrives; others compare drawn pixels or read the
 * saved files. The arrangement of letters is also tested alone, without an engine.
 */
#include "engine_ext/texmerge/OrvFontTool.h"

#include "content/FontBaker.h"
#include "engine/label/Label.h"
#include "engine/texture/Image.h"
#include "engine_ext/texmerge/MergeFolder.h"
#include "engine_ext/texmerge/ReducedFont.h"
#include "tests/engine/PictureTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"

namespace mtp {
namespace {

using engine::Color4B;

class OrvFontToolTest : public engine::PictureTest {
protected:
    OrvFontToolTest() { openMergeFolder(); }

    /// Makes the font and waits for the outcome.
    bool reduce(const std::string& font, const std::string& name, const std::string& characters) {
        int calls = 0;
        bool isDone = false;
        const bool isStarted = OrvFontTool::getInstance()->createUserLetterWithNewAtlasName(
            font, name, characters, [&](bool ok) {
                ++calls;
                isDone = ok;
            });
        // A request that is refused has already reported its failure at this point, while an
        // accepted one must not call back before the function returns.
        EXPECT_EQ(calls, isStarted ? 0 : 1);
        EXPECT_TRUE(stage.stepUntil([&] { return calls > 0; }));
        // These further steps give a wrong second callback the time to arrive before the count is
        // checked.
        step(3);
        EXPECT_EQ(calls, 1);
        return isDone;
    }

    /// Draws the text in the centre of the screen and returns the pixels.
    std::vector<Color4B> look(const std::string& font, const std::string& text) {
        engine::Label* const label = engine::Label::createWithBMFont(font, text);
        label->setPosition(50, 50);
        draw(label);
        std::vector<Color4B> pixels;
        // The pixels are collected row by row, so the picture must have been opened with 100 x 100
        // pixels before.
        for (int i = 0; i < 100 * 100; ++i)
            pixels.push_back(pixel(i % 100, i / 100));
        return pixels;
    }

    const FakeDevice device;
    const std::string folder = getMergeFolder();
    engine::BitmapFontFolder fonts;
};

TEST_F(OrvFontToolTest, TheNewFontLooksLikeTheOldOne) {
    openPicture(100, 100);
    content::BitmapFontStyle style;
    style.fontFile = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
    style.color = {255, 200, 0, 200};
    style.outlineColor = {0, 0, 120, 255};
    style.outlineSize = 2;
    const std::string full = device.path("full.fnt");
    ASSERT_TRUE(content::bakeBitmapFont(style, full));
    // The font lacks the last of the characters.
    ASSERT_TRUE(reduce(full, "reduced.fnt", "gA g中"));

    const std::vector<Color4B> expected = look(full, "A g"), shown = look("reduced.fnt", "A g");
    // Small rounding differences are allowed because the letters have passed through a saved page;
    // alpha is not compared.
    const auto isNear = [](Color4B a, Color4B b) {
        return std::abs(a.r - b.r) <= 2 && std::abs(a.g - b.g) <= 2 && std::abs(a.b - b.b) <= 2;
    };
    EXPECT_TRUE(std::equal(expected.begin(), expected.end(), shown.begin(), isNear));
    // Guards against a comparison of two empty pictures: a text without the g must look different.
    EXPECT_NE(expected, look("reduced.fnt", "A"));

    const std::string text = device.read(folder + "reduced.fnt");
    EXPECT_NE(text.find("info face=\"DejaVuSans-Bold.ttf\" size=32 bold=1"), std::string::npos) << text;
    // Of "gA g中", the repeated g counts once and 中 is missing from the font, which leaves three
    // letters. They are written in code point order, so the space, 32, comes first and g last.
    EXPECT_NE(text.find("page id=0 file=\"reduced.png\"\nchars count=3\nchar id=32 "), std::string::npos);
    EXPECT_TRUE(text.ends_with("letter=\"g\"\nkernings count=0\n"));
}

// The old page may have been merged itself. The new one has straight alpha.
TEST_F(OrvFontToolTest, CopiesLettersOfATurnedPage) {
    openPicture(1, 1);
    // The page is 2 x 1 pixels, a and b, and is stored turned at (1, 1).
    constexpr Color4B a{100, 50, 0, 128}, b{255, 255, 255, 255};
    std::vector<Color4B> sheet(16, engine::nothing);
    // Pixels are indexed as y * 4 + x, so a is at (1, 1) and b below it at (1, 2): the row of the
    // page has become a column.
    sheet[1 * 4 + 1] = a;
    sheet[2 * 4 + 1] = b;
    const engine::RefPtr<engine::Texture> texture = engine::adopt(new engine::Texture());
    texture->initWithData(&sheet[0].r, 4, 4, {4, 4});
    fonts.setPage(engine::SpriteFrame::createWithTexture(texture.get(), {1, 1, 2, 1}, true, {}, {2, 1}));
    const std::string font = device.write("a.fnt",
                                          "common lineHeight=1\npage id=0 file=\"page.png\"\n"
                                          "char id=65 x=0 y=0 width=2 height=1 page=0\n");
    // Only the last extension is replaced for the page, so its file is "a.b.png".
    ASSERT_TRUE(reduce(font, "a.b.fnt", "A"));

    const engine::RefPtr<engine::Image> page = engine::adopt(new engine::Image());
    ASSERT_TRUE(page->initWithImageFile(folder + "a.b.png"));
    // Eight bytes are two pixels, so the page has no margin around its only letter.
    ASSERT_EQ(page->getDataLength(), 2 * sizeof(Color4B));
    const Color4B* const pixels = reinterpret_cast<const Color4B*>(page->getData());
    EXPECT_EQ(pixels[0], (Color4B{100, 49, 0, 128})) << "saving rounds down";
    EXPECT_EQ(pixels[1], b);
}

TEST(ReducedFontTest, ArrangesLettersInRowsOfSimilarLength) {
    LetterMap letters;
    for (int i = 1; i <= 5; ++i) {
        letters[char32_t('0' + i)].width = float(10 * i);
        letters[char32_t('0' + i)].height = float(5 + i);
    }
    // The gaps are 2 across and 3 down. The widest row holds 2 and 5: 2 + 20 + 2 + 50 = 74, with
    // no gap at its right end. Each row is as high as the tallest letter, 10, so rows start at 3,
    // 16 and 29, and the height includes a gap below the last one.
    const CharMapResult page = generateCharacterMapMinimum(letters, 2, 3);
    EXPECT_EQ(page.width, 74);
    EXPECT_EQ(page.height, 3 * 10 + 4 * 3);
    // 1 and 4 are in the first row, 2 and 5 in the second, and 3 in the third.
    const engine::Vec2 places[] = {{2, 3}, {2, 16}, {2, 29}, {14, 3}, {24, 16}};
    for (int i = 0; i < 5; ++i) {
        const engine::LetterDefinition& letter = page.letters.at(char32_t('1' + i));
        EXPECT_EQ(engine::Vec2(letter.U, letter.V), places[i]) << i + 1;
    }
}

TEST_F(OrvFontToolTest, AFontThatCannotBeMadeIsReportedOnce) {
    openPicture(1, 1);
    const LogCapture log;
    const std::string font = fonts.write("full.fnt", U"abc", 5);
    // Malformed text is refused as a whole, although the font has its first letter, while
    // characters that are merely unknown fail only if no other is left.
    const struct {
        const char* what;
        std::string font, name, characters;
    } cases[] = {
        {"no such font", "missing.fnt", "new.fnt", "a"},
        {"no characters", font, "new.fnt", ""},
        {"none that the font has", font, "new.fnt", "xyz"},
        {"malformed text", font, "new.fnt", "a\xC3"},
        {"no name", font, "", "a"},
        {"a name that leads elsewhere", font, "../new.fnt", "a"},
        {"letters outside the page",
         device.write("bad.fnt",
                      "common lineHeight=1\npage id=0 file=\"page.png\"\n"
                      "char id=97 x=15 y=0 width=2000000000 height=1 page=0\n"),
         "new.fnt", "a"},
        {"a name that is taken by a folder", font, "folder", "a"},
    };
    // The folder takes the path of the font file, so this font cannot be saved under its name.
    engine::FileUtils::getInstance()->createDirectory(folder + "folder");
    for (const auto& c : cases)
        EXPECT_FALSE(reduce(c.font, c.name, c.characters)) << c.what;
    // The failures before must not block the tool or the name "new.fnt" for a later request.
    EXPECT_TRUE(reduce(font, "new.fnt", "a"));
}

}  // namespace
}  // namespace mtp
