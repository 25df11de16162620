/*
 * Bakes bitmap fonts from an installed typeface, draws labels with them and searches rows of the
 * picture for exact colours. The fixture holds a single style that the tests change between bakes,
 * so the state of the style at each call decides what that font file looks like. The labels are
 * hung under one root and placed at different heights, so that a range of rows belongs to one
 * label.
 */
#include "content/FontBaker.h"
#include "engine/label/LabelLocalizer.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class LabelPicturesTest : public PictureTest {
protected:
    LabelPicturesTest() {
        installLocalizationHooks();
        openPicture(width, height);
        style.fontFile = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
        style.size = 40;
    }
    // The hooks are global, so they are taken out again before the next test.
    ~LabelPicturesTest() override { LabelLocalizer::install(nullptr); }

    // A failed assertion leaves only this helper; the test that called it runs on and reports
    // further failures.
    void bake(const std::string& name) { ASSERT_TRUE(content::bakeBitmapFont(style, folder.path() + name)); }

    /// Returns whether the colour appears in the rows [bottom, top), to the left of `right`.
    bool shows(Color3B wanted, int bottom, int top, int right = width) const {
        for (int y = bottom; y < top; ++y) {
            for (int x = 0; x < right; ++x) {
                // The match is exact, so pixels at the blended edge of a letter don't count; at
                // least one pixel must have the full colour.
                if (color(x, y) == wanted)
                    return true;
            }
        }
        return false;
    }

    static constexpr int width = 380, height = 360;
    TestAssets folder;
    content::BitmapFontStyle style;
};

TEST_F(LabelPicturesTest, GrownLettersLieBehindThePlainOnes) {
    // Both fonts have the same outline size, so that their letters are spaced alike.
    const Color4B yellow{255, 220, 60, 255}, pink{170, 30, 90, 255};
    style.outlineSize = 4;
    style.color = yellow;
    style.outlineColor = {0, 0, 0, 0};
    bake("plain.fnt");
    // With fill and outline in the same colour, each letter becomes one solid shape, larger than
    // the plain letter by the outline. In front, it would hide the plain letter entirely and no
    // yellow would be found.
    style.color = style.outlineColor = pink;
    bake("grown.fnt");
    Node* const root = Node::create();

    OrvLabel* const pair = OrvLabel::create();
    pair->setBackBMFontFilePath("grown.fnt");
    pair->setFrontBMFontFilePath("plain.fnt");
    pair->setString("Candy 250");
    pair->setPosition(20, 120);
    root->addChild(pair);

    LabelPlus* const stack = LabelPlus::create();
    std::vector<STLabelConfig> layers(3);
    layers[0].fontFile = "plain.fnt";
    layers[1].fontFile = layers[2].fontFile = "grown.fnt";
    layers[2].offset = {6, -8};
    layers[2].opacity = 128;
    stack->setLabelConfigs(layers);
    stack->setLocalizationString("Candy 250");
    stack->setAnchorPoint({0.5f, 0.5f});
    stack->setPosition(width / 2, 50);
    root->addChild(stack);

    draw(root);
    // Rows 0 to 99 hold the stack, placed at 50, and rows 100 to 199 hold the pair, placed at 120.
    for (const int bottom : {0, 100}) {
        EXPECT_TRUE(shows({yellow.r, yellow.g, yellow.b}, bottom, bottom + 100)) << bottom;
        EXPECT_TRUE(shows({pink.r, pink.g, pink.b}, bottom, bottom + 100)) << bottom;
    }
}

TEST_F(LabelPicturesTest, ArabicRunsFromRightToLeft) {
    // The font has the joined forms of the letters, not the basic letters that the labels are
    // given, so text appears only if the label shapes it first.
    style.characters = " 25ﺎﺒﺣﺮﻣ";
    bake("arabic.fnt");
    Node* const root = Node::create();
    Label* const bitmap = Label::createWithBMFont("arabic.fnt", "مرحبا 25");
    ASSERT_TRUE(bitmap);
    bitmap->setPosition(width / 2, 150);
    root->addChild(bitmap);
    Label* const system = Label::createWithSystemFont("مرحبا 25", "Helvetica", 40);
    system->setPosition(width / 2, 50);
    root->addChild(system);
    Label* const wrapped = Label::createWithBMFont("arabic.fnt", "مرحبا 2 مرحبا 5 مرحبا");
    wrapped->setDimensions(190, 0);
    wrapped->setHorizontalAlignment(TextHAlignment::Right);
    wrapped->setPosition(width / 2, 270);
    root->addChild(wrapped);
    draw(root);
    // The label keeps the text in the order in which it is drawn from left to right, so the
    // number, which is read last, comes first.
    EXPECT_EQ(bitmap->getString(), "25 ﺎﺒﺣﺮﻣ");
    EXPECT_TRUE(shows(white, 100, 200));
    // Line breaks must follow the reading order: the top line holds the first word and the 2 to
    // its left, and the bottom line only the last word, at the right edge.
    EXPECT_TRUE(shows(white, 310, 340, 165)) << "the 2 stands in the first line";
    EXPECT_FALSE(shows(white, 215, 240, 165)) << "nothing follows the last word";
}

}  // namespace
}  // namespace engine
