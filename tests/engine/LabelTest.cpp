/*
 * Checks how labels break, order, measure and draw their text, and how the font cache shares and
 * drops its atlases. Block fonts make each letter as wide as the font size, so line widths and
 * label sizes can be worked out by counting letters. The line tests run the layout directly
 * through a helper that turns placed letters back into text. The size tests read a label after
 * each setter, and the drawing tests compare single pixels of a small picture.
 */
#include "engine/label/Label.h"

#include "engine/base/Utf8.h"
#include "engine/base/WeakPtr.h"
#include "engine/label/TextLayout.h"
#include "tests/engine/PictureTest.h"
#include "tests/engine/TestFonts.h"

namespace engine {
namespace {

/// Labels in block fonts of size 10, so that every measure is a round number.
class LabelTest : public PictureTest {
protected:
    static Label* makeLabel(const std::string& text) {
        return Label::createWithSystemFont(text, "Blocks", 10);
    }

    BlockFonts blocks;
    BitmapFontFolder bitmapFonts;
};

/// Returns the lines that a label of that width breaks `text` into, separated by "|".
std::string linesOf(const std::string& text, float width,
                    TextDirection direction = TextDirection::LeftToRight, const std::string& source = {}) {
    std::u32string codePoints, sourceCodePoints;
    utf8ToUtf32(text, &codePoints);
    utf8ToUtf32(source, &sourceCodePoints);
    FontAtlas* const atlas = FontAtlasCache::getInstance()->getSystemFont("Blocks", 10, 0);
    TextLayoutOptions options;
    options.wrapWidth = width;
    options.direction = direction;
    options.source = sourceCodePoints;
    TextLayout layout;
    layout.layOut(codePoints, atlas, options);

    std::u32string lines;
    float y = 0;
    for (const TextLayout::PlacedLetter& placed : layout.getLetters()) {
        if (placed.pen.y != y)
            lines += U'|';
        y = placed.pen.y;
        // A placed letter does not carry its character, so it is found by comparing pointers: the
        // atlas gives the same letter for the same character.
        for (const char32_t c : codePoints) {
            if (atlas->findLetter(c) == placed.letter) {
                lines += c;
                break;
            }
        }
    }
    std::string utf8;
    utf32ToUtf8(lines, &utf8);
    return utf8;
}

}  // namespace

TEST_F(LabelTest, BreaksLinesAtWordsThenInsideThem) {
    // Width 0 means no wrapping. "ab cd" needs exactly 50, so 49 breaks it, and blanks at a break
    // vanish. A line takes at least one letter, even at width 1. Chinese text may break between
    // characters, but with zero-width spaces it breaks there first. A closing mark does not begin
    // a line, so "abc!" gives up its "c" too, unless the line would have nothing left, as in
    // "a!!!", or a blank precedes the mark.
    struct {
        const char* text;
        float width;
        const char* lines;
    } const cases[] = {
        {"ab cd ef", 0, "ab cd ef"},
        {"ab cd ef", 50, "ab cd|ef"},
        {"ab cd ef", 49, "ab|cd|ef"},
        {"ab   cd", 30, "ab|cd"},
        {"abcdefg hi", 30, "abc|def|g|hi"},
        {"a\nbc d", 30, "a|bc|d"},
        {"abc", 1, "a|b|c"},
        {"糖果消除游戏", 30, "糖果消|除游戏"},
        {"糖果消，除", 30, "糖果|消，除"},
        {"糖果\u200B消除\u200B游戏", 30, "糖果|消除|游戏"},
        {"糖果\u200B消除\u200B游戏", 40, "糖果消除|游戏"},
        {"糖果\u200B消除游戏", 30, "糖果|消除游|戏"},
        {"사탕 모으기", 50, "사탕|모으기"},
        {"ab 糖果", 40, "ab 糖|果"},
        {"abc!", 30, "ab|c!"},
        {"a!!!", 30, "a!!|!"},
        {"abc !", 40, "abc|!"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(linesOf(c.text, c.width), c.lines) << c.text << " in " << c.width;
}

TEST_F(LabelTest, ArabicLinesRunFromRightToLeftExceptTheirNumbersAndLatinWords) {
    constexpr auto arabic = TextDirection::RightToLeft;
    // The Arabic words swap places and run backwards, while "ab 12" stays together as one run from
    // left to right.
    EXPECT_EQ(linesOf("مر ab 12 حب!", 0, arabic), "!بح ab 12 رم");
    // Breaking comes before reordering: the first line takes the first two words in reading order,
    // 50 wide, and the second takes "12 حب!", which is exactly 60.
    EXPECT_EQ(linesOf("مر ab 12 حب!", 60, arabic), "ab رم|!بح 12") << "Each line is reordered on its own.";
    // In a line from left to right, only the part between the Latin words is turned round, and the
    // digits of 12 keep their order.
    EXPECT_EQ(linesOf("ab مر 12 حب cd", 0), "ab بح 12 رم cd");
}

TEST_F(LabelTest, PreparedArabicTextBreaksInReadingOrder) {
    constexpr auto prepared = TextDirection::PreparedRightToLeft;
    // Prepared text is already in display order, so reading starts at its right end. At width 80
    // the first line takes "رم" and then, from the Latin run, "ab &", which makes 70. Adding "cd"
    // would make 100, so it moves to the next line.
    struct {
        const char* text;
        float width;
        const char* lines;
    } const cases[] = {
        {"بح ab & cd 12 رم", 0, "بح ab & cd 12 رم"}, {"بح ab & cd 12 رم", 80, "ab & رم|بح cd 12"},
        {"بح 12 3-4 رم", 60, "3-4 رم|بح 12"},        {"abcd رم", 30, "رم|abc|d"},
        {"رم\n\nab cd بح", 50, "رم|ab بح|cd"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(linesOf(c.text, c.width, prepared), c.lines) << c.text << " in " << c.width;
}

TEST_F(LabelTest, PreparedArabicTextBreaksWhereItsSourceDoes) {
    // The source tells the reading order where the prepared text alone could be read in two ways.
    // In the first case "(12)" comes before "&", so the second line holds both with exactly 60,
    // after "رم" had no room for "(12)". In the last case the source has a joiner that the text
    // lacks, so the two need not have equal lengths.
    struct {
        const char* source;
        const char* text;
        float width;
        const char* lines;
    } const cases[] = {
        {"مر (12) & حب", "بح & (12) رم", 60, "رم|& (12)|بح"},
        {"مر 3-4 [حب] &", "& [بح] 4-3 رم", 60, "4-3 رم|& [بح]"},
        {"مر مر (حب)", "(بح) رم رم", 60, "رم رم|(بح)"},
        {"حب\n\u200Dمر 3-4 ab cd", "بح\nab cd 4-3 رم", 50, "بح|رم|4-3|ab cd"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(linesOf(c.text, c.width, TextDirection::PreparedRightToLeft, c.source), c.lines)
            << c.source;
}

TEST_F(LabelTest, SizeFollowsEverySetterAtOnce) {
    Label* const label = makeLabel("abcd ef");
    EXPECT_EQ(label->getContentSize(), Size(70, 10));
    // The box sets the width to 40, and height 0 lets the two lines "abcd" and "ef" decide the
    // height.
    label->setDimensions(40, 0);
    EXPECT_EQ(label->getContentSize(), Size(40, 20));
    EXPECT_EQ(label->getStringNumLines(), 2);
    label->setLineSpacing(5);
    // The spacing counts only between lines: 10 + 5 + 10 = 25.
    EXPECT_EQ(label->getContentSize(), Size(40, 25));
    label->enableWrap(false);
    EXPECT_EQ(label->getContentSize().width, 40);
    EXPECT_FLOAT_EQ(label->getContentSize().height, 10 * 40 / 70.0f) << "the line has shrunk to fit";
    label->setDimensions(0, 0);
    label->enableOutline({0, 0, 0, 255}, 2);
    // The outline adds 2 on each side, so 70 by 10 becomes 74 by 14.
    EXPECT_EQ(label->getContentSize(), Size(74, 14));
    label->enableOutline({0, 0, 0, 255}, 0);
    label->setSystemFontSize(20);
    // Seven letters of size 20 are 140 wide. The label stands at the origin with its anchor in the
    // centre, so the box begins at (-70, -10).
    EXPECT_EQ(label->getBoundingBox(), Rect(-70, -10, 140, 20));
    label->setString("");
    EXPECT_EQ(label->getContentSize(), Size(0, 0));
}

TEST_F(LabelTest, AFontThatCannotBeLoadedKeepsTheOldOne) {
    Label* const label = makeLabel("ab");
    // Each refusal must leave both the type and the size of the label alone.
    EXPECT_FALSE(label->setBMFontFilePath(""));
    EXPECT_FALSE(label->setBMFontFilePath("missing.fnt"));
    EXPECT_FALSE(label->setTTFConfig({"missing.ttf", 30}));
    EXPECT_EQ(label->getLabelType(), Label::LabelType::SystemFont);
    EXPECT_EQ(label->getContentSize(), Size(20, 10));

    EXPECT_TRUE(label->setBMFontFilePath(bitmapFonts.write("a.fnt", U"ab", 5)));
    EXPECT_EQ(label->getContentSize(), Size(10, 10));
    // The bitmap font's letters are 10 high, so size 30 scales the 10 by 10 text by three.
    label->setBMFontSize(30);
    EXPECT_EQ(label->getContentSize(), Size(30, 30));
    EXPECT_TRUE(label->setTTFConfig({"blocks.ttf", 20}));
    EXPECT_EQ(label->getContentSize(), Size(40, 20));
}

TEST_F(LabelTest, ForeignScriptsTakeAFontFileLabelToTheSystemFont) {
    struct {
        const char* text;
        Label::LabelType type;
    } const cases[] = {
        {"Candy 12", Label::LabelType::TTF},       {"é", Label::LabelType::TTF},
        {"Level Ж", Label::LabelType::SystemFont}, {"糖", Label::LabelType::SystemFont},
        {"مرحبا", Label::LabelType::SystemFont},
    };
    // One foreign letter is enough to switch the whole label, but an accented Latin one is not.
    // The height of 20 shows that the font size survives the switch.
    for (const auto& c : cases) {
        Label* const label = Label::createWithTTF(c.text, "blocks.ttf", 20);
        EXPECT_EQ(label->getLabelType(), c.type) << c.text;
        EXPECT_EQ(label->getString(), c.text);
        EXPECT_EQ(label->getContentSize().height, 20) << c.text;
    }
}

TEST_F(LabelTest, TextThatIsNotUtf8ShowsNothing) {
    Label* const label = makeLabel("ab");
    // The last byte announces a second one that does not follow. The whole text is dropped, not
    // just its end, and the label still takes the next text.
    label->setString("ab\xC3");
    EXPECT_EQ(label->getContentSize(), Size(0, 0));
    label->setString("abc");
    EXPECT_EQ(label->getContentSize(), Size(30, 10));
}

TEST_F(LabelTest, LettersThatAreNewToTheFontAppear) {
    openPicture(20, 10);
    Label* const label = makeLabel("a");
    label->setAnchorPoint({0, 0});
    draw(label);
    // The second letter would begin at x = 10, so this pixel stays dark until there is a "b".
    EXPECT_EQ(color(14, 5), Color3B::black);
    label->setString("ab");
    drawFrames();
    EXPECT_EQ(color(14, 5), Color3B::white);
}

TEST_F(LabelTest, EveryPageOfAFontHasItsOwnLetters) {
    openPicture(20, 10);
    FontAtlas* const atlas = FontAtlasCache::getInstance()->getSystemFont("Blocks", 10, 0);
    // Crowds the first page so that the full stop lands on the next one. Without that, the label
    // would use a single page and the test would show nothing.
    for (char32_t c = U'a'; c < U'a' + 200; ++c)
        atlas->findLetter(c);
    // Unlike the squares that fill the first page, a full stop is half transparent.
    ASSERT_EQ(atlas->findLetter(U'.')->letter.textureID, 1);
    Label* const label = makeLabel("a.");
    label->setAnchorPoint({0, 0});
    draw(label);
    // A letter of size 10 paints an 8 by 8 square that begins 2 above its lower edge. The second
    // letter lies 10 further right and must come out half as bright, or it was taken from the
    // wrong page.
    for (int y = 2; y < 10; ++y) {
        for (int x = 0; x < 8; ++x) {
            EXPECT_EQ(color(x, y), Color3B::white) << x << "," << y;
            EXPECT_NEAR(color(x + 10, y).r, 128, 1) << x << "," << y;
        }
    }
}

TEST_F(LabelTest, SizesThatNoLabelUsesAreForgotten) {
    FontAtlasCache* const cache = FontAtlasCache::getInstance();
    const RefPtr<FontAtlas> used = cache->getSystemFont("Blocks", 10, 0);
    const WeakPtr<FontAtlas> unused = cache->getSystemFont("Blocks", 11, 0);
    // These 48 further sizes push out the atlas that is held only weakly, while the one with a
    // strong reference must stay the same object.
    for (int size = 12; size < 60; ++size)
        cache->getSystemFont("Blocks", float(size), 0);
    EXPECT_EQ(cache->getSystemFont("Blocks", 10, 0), used.get());
    EXPECT_FALSE(unused);
}

TEST_F(LabelTest, HugeLettersFillOnlySomePages) {
    FontAtlas* const atlas = FontAtlasCache::getInstance()->getSystemFont("Blocks", 400, 0);
    int found = 0;
    // Counts the letters that still found room among 512. A null result means that the atlas takes
    // no more.
    for (char32_t character = 0x4E00; character < 0x5000; ++character)
        found += atlas->findLetter(character) != nullptr;
    EXPECT_GT(found, 100);
    EXPECT_LT(found, 400);
    // Asking for the size again must give an atlas with room, even for the last character of the
    // loop.
    EXPECT_TRUE(FontAtlasCache::getInstance()->getSystemFont("Blocks", 400, 0)->findLetter(0x4FFF))
        << "Later labels have all letters.";
}

TEST_F(LabelTest, HundredsOfSizesShareTheirLetters) {
    // The references keep the atlases in use, so memory can only be saved by sharing and not by
    // dropping them.
    std::vector<RefPtr<FontAtlas>> atlases;
    for (int size = 200; size < 400; ++size) {
        atlases.push_back(FontAtlasCache::getInstance()->getSystemFont("Blocks", float(size), 0));
        EXPECT_TRUE(atlases.back()->findLetter(U'a'));
    }
    for (size_t i = 0; i < 10; ++i)
        EXPECT_EQ(atlases[i]->getFontSize(), float(200 + i)) << "A few sizes are as sharp as ever.";
    // These two are for sizes 398 and 399, where sharing has long begun.
    EXPECT_EQ(atlases[198], atlases[199]);
    EXPECT_LT(GlyphAtlas::countPixelsOfAll(), 20u << 20);
}

TEST_F(LabelTest, AlignsItsLinesInTheBox) {
    openPicture(40, 40);
    Label* const label = makeLabel("a");
    label->setPosition(20, 20);
    // The box covers the whole picture. At the lower right the letter's cell spans x 30 to 40 and
    // y 0 to 10, and its square begins at (30, 2), so (29, 3) and (31, 1) stay black.
    label->setDimensions(40, 40);
    label->setAlignment(TextHAlignment::Right, TextVAlignment::Bottom);
    draw(label);
    EXPECT_EQ(color(31, 3), Color3B::white);
    EXPECT_EQ(color(29, 3), Color3B::black);
    EXPECT_EQ(color(31, 1), Color3B::black);

    label->setAlignment(TextHAlignment::Center, TextVAlignment::Top);
    drawFrames();
    // Centred at the top, the cell begins at x = 15 and the square ends at the upper edge.
    EXPECT_EQ(color(16, 39), Color3B::white);
    EXPECT_EQ(color(14, 39), Color3B::black);
    EXPECT_EQ(color(31, 3), Color3B::black);
}

TEST_F(LabelTest, DrawsShadowOutlineAndLettersInOneCall) {
    openPicture(40, 30);
    Label* const label = makeLabel("aa");
    label->setAnchorPoint({0, 0});
    label->setPosition(4, 8);
    label->setTextColor(toColor4B(red));
    label->enableOutline(toColor4B(green), 1);
    label->enableShadow(toColor4B(blue), {0, -4});
    draw(label);
    // The first letter's square covers (5, 11) to (13, 19).
    EXPECT_EQ(color(8, 15), red);
    // The outline reaches one pixel below the square and covers the shadow there. The shadow, 4
    // lower, goes down to y = 6, so y = 5 stays black.
    EXPECT_EQ(color(8, 10), green);
    EXPECT_EQ(color(8, 7), blue);
    EXPECT_EQ(color(8, 5), Color3B::black);
    EXPECT_EQ(renderer()->getDrawnBatches(), 1u);

    label->disableEffect();
    // The outline's margin of 1 is gone, so the label moves by 1 to keep its letters on the same
    // pixels.
    label->setPosition(5, 9);
    label->setColor({128, 255, 255});
    label->setOpacity(128);
    drawFrames();
    // Red is dimmed by the colour and again by the opacity: 255 * 128/255 * 128/255 is about 64.
    EXPECT_NEAR(color(8, 15).r, 64, 1);
    EXPECT_EQ(color(8, 10), Color3B::black);
}

TEST_F(LabelTest, SoftEdgesKeepTheirBrightnessInEveryBlend) {
    openPicture(10, 10);
    Label* const label = makeLabel(".");
    label->setAnchorPoint({0, 0});
    draw(label);
    for (const BlendFunc blend :
         {BlendFunc::premultiplied, BlendFunc::nonPremultiplied, BlendFunc::additive}) {
        label->setBlendFunc(blend);
        drawFrames();
        // Alpha must count exactly once. Counted twice, the half transparent white would give 64,
        // and not at all, 255.
        EXPECT_NEAR(color(4, 5).r, 128, 1) << blend.src << " " << blend.dst;
    }
}

}  // namespace engine
