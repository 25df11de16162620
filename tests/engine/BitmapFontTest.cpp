/*
 * Checks that bitmap fonts in the text .fnt form are read, refused, cached, drawn and exchanged as
 * expected. The tests write small font files into the fixture's folder, load them through
 * BitmapFont, Label or the atlas cache, and compare parsed values or drawn pixels. A picture test
 * opens a picture, makes a label, draws it and only then reads pixels. Atlases and sprite frames
 * stay in caches shared between labels, so a test that changes the page empties or prunes the
 * cache concerned before it makes its label.
 */
#include "engine/label/BitmapFont.h"

#include "content/FontBaker.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/FontMerger.h"
#include "engine/label/Label.h"
#include "tests/engine/PictureTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/LogCapture.h"

namespace engine {
namespace {

// A font needs both a line height and a page to load: RefusesWhatIsNoFont leaves out one or the
// other and expects a refusal. Tests append their own char lines to this.
constexpr std::string_view head = "common lineHeight=40 base=31\npage id=0 file=\"page.png\"\n";

class BitmapFontTest : public PictureTest {
protected:
    BitmapFontFolder fonts;
};

}  // namespace

TEST_F(BitmapFontTest, ReadsEveryField) {
    const std::string path = fonts.path("a.fnt");
    // The text is awkward on purpose. The face name holds "size=3", which must not be taken for
    // the size of 32, the first line ends in a carriage return, the quote's own letter is a quote
    // within quotes, and the fields of A are separated by several spaces.
    FileUtils::getInstance()->writeStringToFile(
        "info face=\"Candy size=3\" size=32 bold=1 charset=\"\" padding=0,0,0,0 spacing=2,-3\r\n" +
            std::string(head) +
            "chars count=2\n"
            "char id=34 x=1 y=2 width=3 height=4 xoffset=-5 yoffset=6 xadvance=7 page=0 chnl=0 "
            "letter=\"\"\"\n"
            "char id=65   x=9  y=8   width=3  height=4 xoffset=0 yoffset=0 xadvance=5 page=0\n"
            "char id=66 x=0 y=0 width=1 height=1 xoffset=0 yoffset=0 xadvance=5 page=1\n"
            "kernings count=1\nkerning first=34 second=65 amount=-2\n",
        path);
    BitmapFont* const font = BitmapFont::create(path, {10, 20});
    ASSERT_TRUE(font);
    EXPECT_EQ(font->getFaceName(), "Candy size=3");
    EXPECT_EQ(font->getOriginalFontSize(), 32);
    EXPECT_EQ(font->getSpacingX(), 2);
    EXPECT_EQ(font->getSpacingY(), -3);
    EXPECT_EQ(font->getCommonHeight(), 40);
    EXPECT_EQ(font->getBase(), 31);

    FontAtlas* const atlas = font->createFontAtlas();
    ASSERT_TRUE(atlas);
    LetterDefinition quote;
    ASSERT_TRUE(atlas->getLetterDefinitionForChar('"', &quote));
    // The offset passed to create moves the letter within the texture: x is 1 + 10 = 11 and y is 2
    // + 20 = 22. The size and the drawing offsets stay as they are in the file.
    EXPECT_EQ(Rect(quote.U, quote.V, quote.width, quote.height), Rect(11, 22, 3, 4));
    EXPECT_EQ(Vec2(quote.offsetX, quote.offsetY), Vec2(-5, 6));
    EXPECT_EQ(quote.xAdvance, 7);
    EXPECT_EQ(atlas->getKerning('"', 'A'), -2);
    EXPECT_FALSE(atlas->getLetterDefinitionForChar('z', &quote));
    // B (id 66) has a char line, but it names page 1 while the file declares only page 0, so the
    // letter has to be dropped and the rest of the font kept.
    EXPECT_FALSE(atlas->getLetterDefinitionForChar('B', &quote)) << "its page does not exist";

    FontAtlasCache* const cache = FontAtlasCache::getInstance();
    // The offset has to be part of the cache's key. Otherwise the second caller would get an atlas
    // whose letters are shifted by the first caller's offset.
    EXPECT_NE(cache->getBitmapFont(path, "", {10, 20}), cache->getBitmapFont(path, "", {0, 0}));
}

TEST_F(BitmapFontTest, RefusesWhatIsNoFont) {
    // In turn: nothing at all, the start of a picture file, no page, no line height, a negative
    // page id, and a line height too large for a 32-bit integer.
    const char* const cases[] = {"",
                                 "PNG\r\n\x1a",
                                 "common lineHeight=40 base=31\n",
                                 "page id=0 file=\"page.png\"\n",
                                 "common lineHeight=40\npage id=-1 file=\"page.png\"\n",
                                 "common lineHeight=99999999999\npage id=0 file=\"page.png\"\n"};
    for (const char* text : cases) {
        FileUtils::getInstance()->writeStringToFile(text, fonts.path("bad.fnt"));
        EXPECT_FALSE(BitmapFont::create(fonts.path("bad.fnt"))) << text;
    }
    EXPECT_FALSE(BitmapFont::create(fonts.path("missing.fnt")));
}

// Each label that uses the font asks for it again.
TEST_F(BitmapFontTest, SaysOnceWhyItRefusesAFont) {
    LogCapture log;
    const std::pair<const char*, const char*> cases[] = {{"BMF\x03", "binary form"},
                                                         {"<?xml version=\"1.0\"?><font/>", "XML form"}};
    for (const auto& [text, reason] : cases) {
        FileUtils::getInstance()->writeStringToFile(text, fonts.path("foreign.fnt"));
        // Three labels ask for the font, yet one line of log is expected, so the refusal has to be
        // remembered. Both cases use the same path, so a file with new content must still be read
        // again and get its own reason.
        for (int i = 0; i < 3; ++i)
            EXPECT_FALSE(Label::createWithBMFont(fonts.path("foreign.fnt"), "text"));
        EXPECT_THAT(log.lines(), testing::ElementsAre(testing::HasSubstr(reason)));
        log.take();
    }
}

// A font page may have been packed into a sprite sheet, where it is moved, trimmed and rotated.
TEST_F(BitmapFontTest, FindsItsLettersOnAPackedPage) {
    // The letter is 2 x 2 pixels at (2, 1) of a page of 5 x 4: a and b above, c and d below.
    const std::string path = fonts.path("a.fnt");
    FileUtils::getInstance()->writeStringToFile(
        std::string(head) + "char id=65 x=2 y=1 width=2 height=2 xadvance=2 page=0\n", path);
    constexpr Color4B a{255, 0, 0, 255}, b{0, 255, 0, 255}, c{0, 0, 255, 255}, d, none{0, 0, 0, 0};

    struct {
        std::vector<Color4B> sheet;
        // If true, the page lies in the sheet turned clockwise by 90 degrees: the rows "a b" and
        // "c d" become "c a" and "d b".
        bool rotated;
    } const cases[] = {
        // Sheets of 4 x 4 pixels with the trimmed page at (1, 1).
        {{none, none, none, none,  //
          none, a, b, none,        //
          none, c, d, none,        //
          none, none, none, none},
         false},
        {{none, none, none, none,  //
          none, c, a, none,        //
          none, d, b, none,        //
          none, none, none, none},
         true},
    };
    openPicture(10, 50);
    // The frame's offset of {0.5, 0} follows from the trimming. The kept columns 2 and 3 have
    // their centre at 3, half a pixel right of the page's centre at 2.5. The kept rows 1 and 2 are
    // centred at 2, which is the middle of a height of 4.
    for (const auto& page : cases) {
        const RefPtr<Texture> sheet = adopt(new Texture());
        sheet->initWithData(&page.sheet[0].r, 4, 4, {4, 4});
        // Two columns were trimmed on the left and one on the right, a row above and one below.
        fonts.setPage(
            SpriteFrame::createWithTexture(sheet.get(), {1, 1, 2, 2}, page.rotated, {0.5f, 0}, {5, 4}));
        // The font's path is the same in both rounds, so without this the second label could get
        // the atlas made from the first sheet.
        FontAtlasCache::getInstance()->clear();

        Label* const label = Label::createWithBMFont(path, "A");
        ASSERT_TRUE(label);
        label->setAnchorPoint({0, 0});
        draw(label);
        // Rows count from the bottom. The line is 40 high and the letter has no yoffset, so its
        // upper row is row 39 and its lower one row 38.
        EXPECT_EQ(pixel(0, 39), a) << page.rotated;
        EXPECT_EQ(pixel(1, 39), b) << page.rotated;
        EXPECT_EQ(pixel(0, 38), c) << page.rotated;
        EXPECT_EQ(pixel(1, 38), d) << page.rotated;
        EXPECT_EQ(color(2, 39), Color3B::black);
    }
}

TEST_F(BitmapFontTest, AMergeAreaBringsItsOwnFontAndPage) {
    // Puts itself in place for all labels while it exists and takes itself out again in its
    // destructor, so that later tests run without it. Only the area "map" changes anything: the
    // text "a" gets the reduced font, other texts the full one.
    struct Merger : FontMerger {
        explicit Merger(const BitmapFontFolder* fonts) : fonts(fonts) { install(this); }
        ~Merger() override { install(nullptr); }
        std::string findFont(const std::string& mergeId, const std::string& font,
                             const std::string& text) override {
            return mergeId != "map" ? font : fonts->path(text == "a" ? "reduced.fnt" : "full.fnt");
        }
        void loadPage(const std::string& mergeId, const std::string& picture) override {
            if (mergeId == "map" && picture == "page.png")
                fonts->setPage(std::vector<uint8_t>(16 * 16 * 4, 255), 16, 16);
        }
        const BitmapFontFolder* fonts;
    } const merger(&fonts);
    const std::string full = fonts.write("full.fnt", U"abc", 5),
                      reduced = fonts.write("reduced.fnt", U"a", 5);
    // The page must not be in the cache, so that the merger's loadPage is what brings it.
    SpriteFrameCache::getInstance()->removeSpriteFrameByName("page.png");

    const RefPtr<Node> area = Node::create();
    area->setMergeID("map");
    const RefPtr<Label> label = Label::createWithSystemFont("a", "", 10);
    area->addChild(label.get());
    // The label has to be in the area before it gets its font, because the merge ID comes from its
    // parent. It asks for the full font and is given the reduced one, as its text is "a".
    EXPECT_TRUE(label->setBMFontFilePath(full));
    EXPECT_EQ(label->getBMFontFilePath(), reduced);
    label->removeFromParent();
    label->setString("ab");
    EXPECT_EQ(label->getBMFontFilePath(), full) << "the reduced font has no b, wherever the label is";
    label->setString("a");
    EXPECT_EQ(label->getBMFontFilePath(), full) << "the label has left the area";
}

TEST_F(BitmapFontTest, ABakedFontLooksLikeItsStyle) {
    content::BitmapFontStyle style;
    // The first bake reads this file, so the test needs the font to be installed on the machine.
    style.fontFile = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
    style.size = 60;
    style.color = toColor4B(red);
    style.outlineColor = toColor4B(green);
    style.outlineSize = 4;
    style.characters = "lI";
    ASSERT_TRUE(content::bakeBitmapFont(style, fonts.path("baked.fnt")));

    openPicture(100, 100);
    Label* const label = Label::createWithBMFont(fonts.path("baked.fnt"), "I");
    ASSERT_TRUE(label);
    label->setPosition(50, 50);
    draw(label);
    // The middle row crosses the outline, the stem and the outline again.
    std::string colors;
    for (int x = 0; x < 100; ++x) {
        const Color3B c = color(x, 50);
        const char name = c == red ? 'r' : c == green ? 'g' : c.g ? '?' : ' ';
        // Runs of one colour shrink to one letter, and pixels that blend green with something else
        // are skipped. The result " grg " then means background, outline, stem, outline and
        // background, however wide each part is.
        if (name != '?' && (colors.empty() || colors.back() != name))
            colors += name;
    }
    EXPECT_EQ(colors, " grg ");

    style.fontFile = "missing.ttf";
    EXPECT_FALSE(content::bakeBitmapFont(style, fonts.path("baked.fnt")));
}

}  // namespace engine
