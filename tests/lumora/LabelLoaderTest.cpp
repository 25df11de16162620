/*
 * Loads labels from lists of properties and reads back what each property became, for bitmap
 * fonts, font files, system fonts, stacks of labels and labels of two layers. A scene may list its
 * properties in any order, so where two of them affect each other, the tests give them both ways
 * round and expect the same result. The log collects complaints about properties that a loader
 * does not know; comparing it tells a property that was accepted without effect from one that was
 * refused.
 */
#include "lumora/loaders/LabelLoaders.h"

#include "engine_ext/label/OrvLabel.h"
#include "tests/engine/TestFonts.h"
#include "tests/lumora/LoaderTest.h"

namespace lumora {
namespace {

using namespace values;
using engine::Color3B;
using engine::Label;
using engine::Size;
using engine::TextHAlignment;
using engine::TextVAlignment;

/// Provides the font file "blocks.ttf" and the bitmap fonts "a.fnt" and "b.fnt".
class LabelLoaderTest : public LoaderTest {
protected:
    LabelLoaderTest() { folder.write("blocks.ttf", "letters"); }

    engine::BlockFonts fonts;
    engine::BitmapFontFolder bitmapFonts;
    // Both strings are made by bitmapFonts, which must therefore be declared before them. The last
    // argument is the width of a letter, so "abc" is 15 wide in a and 24 in b.
    const std::string a = bitmapFonts.write("a.fnt", U"abc", 5);
    const std::string b = bitmapFonts.write("b.fnt", U"abc", 8);
};

TEST_F(LabelLoaderTest, LabelsWithBitmapFonts) {
    // The last three properties, for size, colour and opacity, must be accepted here but have no
    // effect: the label keeps size 10, white and 255, and the log stays empty.
    const auto* const label = load<Label>("CCLabelBMFont", {{"fntFile", fntFile(a)},
                                                            {"string", values::text("abc")},
                                                            {"horizontalAlignment", integerLabeled(1)},
                                                            {"verticalAlignment", integerLabeled(2)},
                                                            {"dimensions", size(90, 60)},
                                                            {"enableWrap", check(false)},
                                                            {"lineSpace", floatValue(3)},
                                                            {"blendFunc", blendFunc(1, 1)},
                                                            {"fontOptConfig", fontOptConfig({"x.ttf", 20})},
                                                            {"fontI18n", fontI18n({{"fi", b}})},
                                                            {"isOptimized", separatorCheck(true)},
                                                            {"optimizationFont", fontTTF("x.ttf")},
                                                            {"fontSize", floatScale(99)},
                                                            {"fontColor", color3(1, 2, 3)},
                                                            {"fontOpacity", byte(9)}});
    EXPECT_EQ(a, label->getBMFontFilePath());
    EXPECT_EQ("abc", label->getString());
    // The numbers in the scene pick the alignments: horizontal 1 is the centre, vertical 2 the
    // bottom.
    EXPECT_EQ(TextHAlignment::Center, label->getHorizontalAlignment());
    EXPECT_EQ(TextVAlignment::Bottom, label->getVerticalAlignment());
    EXPECT_EQ(Size(90, 60), label->getDimensions());
    EXPECT_FALSE(label->isWrapEnabled());
    EXPECT_EQ(3, label->getLineSpacing());
    EXPECT_EQ((engine::BlendFunc{1, 1}), label->getBlendFunc());
    EXPECT_EQ("x.ttf", label->getFontOptConfig().fontTTF);
    EXPECT_EQ(b, label->getLocalizationFonts().fontByLanguage.at("fi"));
    EXPECT_EQ(10, label->getBMFontSize()) << "the font's own";
    EXPECT_EQ((Color3B{255, 255, 255}), label->getColor());
    EXPECT_EQ(255, label->getOpacity());
    EXPECT_EQ("", log.text());
}

// The four labels have a font file, no font name, a system font, and a font file named after the
// size. In the last case the size 33 must be kept and reach the configuration of the font file
// instead of being lost when the font changes.
TEST_F(LabelLoaderTest, FontSizesBelongToTheLabelsOwnFont) {
    SceneBuilder scene;
    const SceneNode root = scene.root("CCNode");
    root.child("CCLabelTTF").set("fontName", fontTTF("blocks.ttf")).set("fontSize", floatScale(30));
    root.child("CCLabelTTF").set("fontSize", floatScale(31));
    root.child("CCLabelTTF").set("fontName", fontTTF("Verdana")).set("fontSize", floatScale(32));
    root.child("CCLabelTTF").set("fontSize", floatScale(33)).set("fontName", fontTTF("blocks.ttf"));
    const auto& children = read(scene)->getChildren();
    const auto labelAt = [&](size_t index) { return dynamic_cast<const Label*>(children.at(index)); };

    EXPECT_EQ("blocks.ttf", labelAt(0)->getTTFConfig().fontFilePath);
    EXPECT_EQ(30, labelAt(0)->getTTFConfig().fontSize);
    // Without a font name the label uses a system font, so the size is read there.
    EXPECT_EQ(31, labelAt(1)->getSystemFontSize());
    EXPECT_EQ("Verdana", labelAt(2)->getSystemFontName());
    EXPECT_EQ(32, labelAt(2)->getSystemFontSize());
    EXPECT_EQ(Label::LabelType::TTF, labelAt(3)->getLabelType());
    EXPECT_EQ(33, labelAt(3)->getTTFConfig().fontSize);
}

// If the last property simply won, {newer, older} would give "older". The older one is also loaded
// alone, to show that it works when nothing overrides it.
TEST_F(LabelLoaderTest, TheNewerTranslationWinsInEitherOrder) {
    const std::pair<std::string, SceneValue> older{"localization", localization("older")};
    const std::pair<std::string, SceneValue> newer{"localizationV2", localizationV2("newer", "texts.plist")};
    for (const char* const type : {"CCLabelBMFont", "CCLabelTTF"}) {
        EXPECT_EQ("newer", load<Label>(type, {older, newer})->getLocalizationKey());
        EXPECT_EQ("newer", load<Label>(type, {newer, older})->getLocalizationKey());
        EXPECT_EQ("older", load<Label>(type, {older})->getLocalizationKey());
    }
    for (const auto& properties : {LoaderTest::Properties{older, newer}, {newer, older}}) {
        // No labelConfig is given, so the stack must have a label by default for front() to be
        // valid.
        const auto* const stack = load<LabelPlus>("CCLabelPlus", properties);
        EXPECT_EQ("newer", stack->getLabels().front()->getLocalizationKey());
    }
}

// The plain names color and opacity set the stack itself, a suffix picks one label counted from 0,
// and settings such as the text go to both labels. Here color_1 is the lower label, whose config
// names only a font; the upper one keeps the colour and place of its config.
TEST_F(LabelLoaderTest, StackedLabelsShareAllButTheirColours) {
    const auto* const stack =
        load<LabelPlus>("CCLabelPlus", {{"labelConfig", labelConfig({{a, {1, 2, 3}, {4, 5}}, {b}})},
                                        {"string", values::text("abc")},
                                        {"horizontalAlignment", integerLabeled(2)},
                                        {"verticalAlignment", integerLabeled(1)},
                                        {"dimensions", size(90, 60)},
                                        {"lineSpace", floatValue(3)},
                                        {"enableWrap", check(false)},
                                        {"blendFunc", blendFunc(1, 1)},
                                        {"color", color3(7, 7, 7)},
                                        {"opacity", byte(70)},
                                        {"color_1", color3(8, 8, 8)},
                                        {"opacity_1", byte(80)},
                                        {"color_2", color3(9, 9, 9)},
                                        {"opacity_1x", byte(90)}});
    // The labels below are taken by index, so the test stops if there are not two.
    ASSERT_EQ(2u, stack->getLabelCount());
    EXPECT_EQ((Color3B{7, 7, 7}), stack->getColor());
    EXPECT_EQ(70, stack->getOpacity());
    const Label* const top = stack->getLabels().at(0);
    const Label* const below = stack->getLabels().at(1);
    EXPECT_EQ(a, top->getBMFontFilePath());
    EXPECT_EQ((Color3B{1, 2, 3}), top->getColor());
    EXPECT_EQ(engine::Vec2(4, 5), top->getPosition());
    EXPECT_EQ((Color3B{8, 8, 8}), below->getColor());
    EXPECT_EQ(80, below->getOpacity());
    for (const Label* const label : {top, below}) {
        EXPECT_EQ("abc", label->getString());
        EXPECT_EQ(TextHAlignment::Right, label->getHorizontalAlignment());
        EXPECT_EQ(TextVAlignment::Center, label->getVerticalAlignment());
        EXPECT_EQ(Size(90, 60), label->getDimensions());
        EXPECT_EQ(3, label->getLineSpacing());
        EXPECT_FALSE(label->isWrapEnabled());
        EXPECT_EQ((engine::BlendFunc{1, 1}), label->getBlendFunc());
    }
    // With two labels, the suffix 2 is one past the last, and "1x" is not a number as a whole.
    // Both are reported in the order of the scene instead of being ignored or read as 1.
    EXPECT_EQ("Unexpected property: 'color_2'!\nUnexpected property: 'opacity_1x'!\n", log.text());
}

// Front and back get different values for the settings that they do not share, so one that reached
// the wrong layer would show.
TEST_F(LabelLoaderTest, LabelsOfTwoLayersColourEachApart) {
    const auto* const label = load<OrvLabel>("CCOrvLabel", {{"frontBMFntFile", fntFile(a)},
                                                            {"backBMFntFile", fntFile(b)},
                                                            {"string", values::text("abc")},
                                                            {"frontColor", color3(1, 1, 1)},
                                                            {"backColor", color3(2, 2, 2)},
                                                            {"frontOpacity", byte(10)},
                                                            {"backOpacity", byte(20)},
                                                            {"frontFontI18n", fontI18n({{"fi", a}})},
                                                            {"backFontI18n", fontI18n({{"fi", b}})},
                                                            {"horizontalAlignment", integerLabeled(1)},
                                                            {"verticalAlignment", integerLabeled(2)},
                                                            {"lineSpace", floatValue(3)},
                                                            {"color", color3(3, 3, 3)}});
    EXPECT_EQ(a, label->getFrontBMFontFilePath());
    EXPECT_EQ(b, label->getBackBMFontFilePath());
    // Three letters of 8 in the back font make 24, against 3 x 5 = 15 in front.
    EXPECT_EQ(24, label->getContentSize().width) << "the wider of both";
    EXPECT_EQ((Color3B{1, 1, 1}), label->getFrontColor());
    EXPECT_EQ((Color3B{2, 2, 2}), label->getBackColor());
    EXPECT_EQ(10, label->getFrontOpacity());
    EXPECT_EQ(20, label->getBackOpacity());
    EXPECT_EQ(a, label->getFrontLocalizationFonts().fontByLanguage.at("fi"));
    EXPECT_EQ(b, label->getBackLocalizationFonts().fontByLanguage.at("fi"));
    EXPECT_EQ(TextHAlignment::Center, label->getHorizontalAlignment());
    EXPECT_EQ(TextVAlignment::Bottom, label->getVerticalAlignment());
    EXPECT_EQ(3, label->getLineSpacing());
    // There is no colour for both layers together: the property is reported and the label itself
    // stays white.
    EXPECT_EQ((Color3B{255, 255, 255}), label->getColor());
    EXPECT_EQ("Unexpected property: 'color'!\n", log.text());
}

}  // namespace
}  // namespace lumora
