/*
 * Checks labels made of layers, either a front and back pair or a stack of one to four, and an
 * action that counts a number on them. The block fonts give each character a fixed width, 5 in the
 * narrow one and 8 in the wide one, with a height of 10, so that the expected sizes can be worked
 * out by hand. The language manager is a shared instance, so tests that depend on the language set
 * it themselves, and the base fixture clears the list of optimized languages at the end.
 */
#include <algorithm>

#include "engine/label/FontMerger.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/LbNumberIncrease.h"
#include "engine_ext/label/OrvLabel.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class LayeredLabelTest : public EngineTest {
protected:
    LayeredLabelTest() { installLocalizationHooks(); }
    ~LayeredLabelTest() override {
        LocalizationMgrV2::getInstance()->setOptLans({});
        LabelLocalizer::install(nullptr);
    }

    BlockFonts blocks;
    BitmapFontFolder fonts;
    // Members are initialised in the order of their declaration, so the folder must stand before
    // the two fonts that are written into it.
    const std::string narrow = fonts.write("narrow.fnt", U"-0123456789ab", 5);
    const std::string wide = fonts.write("wide.fnt", U"-0123456789ab", 8);
};

class OrvLabelTest : public LayeredLabelTest {
protected:
    RefPtr<OrvLabel> label = OrvLabel::create();
};

TEST_F(OrvLabelTest, IsAsLargeAsTheLargerOfItsLabels) {
    label->setFrontBMFontFilePath(narrow);
    label->setBackBMFontFilePath(wide);
    label->setString("ab");
    // The wide back label decides with 2 x 8 = 16 against 2 x 5 = 10. Below, both are narrow, and
    // three characters give 15.
    EXPECT_EQ(label->getContentSize(), Size(16, 10));
    label->setBackBMFontFilePath(narrow);
    label->setLocalizationString("aba");
    EXPECT_EQ(label->getContentSize(), Size(15, 10));
}

// The anchor point is a part of the size, so the text would stand beside its place otherwise.
TEST_F(OrvLabelTest, ItsCentreStaysInPlaceWhateverChangesTheText) {
    const TestAssets assets;
    assets.write("texts.plist", R"(<plist><dict><key>localization</key><dict><key>moves</key><dict>
        <key>en</key><string>a #!1</string><key>de</key><string>abba #!1</string></dict></dict></dict></plist>)");
    LocalizationMgrV2& languages = *LocalizationMgrV2::getInstance();
    languages.setCurrentLanguageCode("en");
    label->setFrontBMFontFilePath(narrow);
    label->setBackBMFontFilePath(narrow);
    label->setFrontLocalizationFonts({true, {{"en", narrow}, {"de", narrow}}});
    label->setBackLocalizationFonts({true, {{"en", wide}, {"de", wide}}});
    label->setLocalizationModelV2({true, "texts.plist", "moves"});
    label->setLocalizationString("moves");
    label->setAnchorPoint({0.5f, 0.5f});
    scene->addChild(label.get());

    label->updatePlaceHolderContent("5", "", "", "");
    // The text is now `a 5`. The fonts have no space character, so two characters of 8 make 16,
    // and half of that lies to the left of the origin. The German `abba 5` has five characters,
    // which gives 40 and -20.
    EXPECT_EQ(label->getBoundingBox(), Rect(-8, -5, 16, 10));
    step();
    languages.setCurrentLanguageCode("de");
    EXPECT_EQ(label->getBoundingBox(), Rect(-20, -5, 40, 10));
}

class LabelPlusTest : public LayeredLabelTest {
protected:
    std::vector<STLabelConfig> makeConfigs(size_t count) const {
        std::vector<STLabelConfig> configs(count);
        for (size_t i = 0; i < count; i++) {
            configs[i].fontFile = narrow;
            // The opacity serves as a mark by which a layer can be recognised after it has moved.
            configs[i].opacity = uint8_t(100 + i);
        }
        return configs;
    }

    RefPtr<LabelPlus> label = LabelPlus::create();
};

TEST_F(LabelPlusTest, HasOneToFourLayers) {
    // The only layer can't be removed. In the same way six configurations are cut to four, a fifth
    // layer is refused with null, and an empty list still leaves one layer.
    label->removeLabel(size_t(0));
    EXPECT_EQ(label->getLabelCount(), 1u);
    label->setLabelConfigs(makeConfigs(6));
    EXPECT_EQ(label->getLabelCount(), 4u);
    EXPECT_EQ(label->addLabel(true), nullptr);
    label->setLabelConfigs({});
    EXPECT_EQ(label->getLabelCount(), 1u);
    EXPECT_EQ(label->getChildrenCount(), 1u);
}

TEST_F(LabelPlusTest, LayersMoveWithTheirPlace) {
    label->setLabelConfigs(makeConfigs(4));
    // The marks go from 100, 101, 102, 103 to 103, 100, 101, 102. There is no layer 4, so the next
    // call changes nothing, and then 100 is removed from place 1. The z orders fall from 4 at the
    // front, so they have to be assigned anew after each change.
    label->moveLabelTo(3, 0);
    label->moveLabelTo(4, 0);
    label->removeLabel(label->getLabels().at(1));
    std::vector<int> order;
    for (const Label* layer : label->getLabels()) {
        order.push_back(layer->getOpacity());
        order.push_back(layer->getLocalZOrder());
    }
    EXPECT_EQ(order, (std::vector<int>{103, 4, 101, 3, 102, 2}));
}

TEST_F(LabelPlusTest, NewLayersShowTheSameText) {
    label->setLocalizationString("ab");
    // The width is set on the layer itself and not through the stack, so a new layer has to take
    // it over from an existing one.
    label->getLabels().front()->setDimensions(100, 0);
    label->setLabelConfigs(makeConfigs(2));
    EXPECT_EQ(label->getLabels().back()->getString(), "ab");
    EXPECT_EQ(label->getLabels().back()->getDimensions(), Size(100, 0));
}

// The area's font has only the characters of this label's text.
TEST_F(LabelPlusTest, ConfigurationsDoNotDependOnTheMergeArea) {
    // The merger installs itself for as long as the variable lives and answers each request with
    // the same font.
    struct Merger : FontMerger {
        explicit Merger(const std::string& font) : font(font) { install(this); }
        ~Merger() override { install(nullptr); }
        std::string findFont(const std::string&, const std::string&, const std::string&) override {
            return font;
        }
        void loadPage(const std::string&, const std::string&) override {}
        const std::string font;
    } const merger(wide);
    label->setMergeID("map");
    label->setLabelConfigs(makeConfigs(1));
    EXPECT_EQ(label->getLabels().front()->getBMFontFilePath(), wide);
    // The layer shows the merged font, but its configuration still names its own. Otherwise,
    // configurations that are read and set again would carry the font of the area with them.
    EXPECT_EQ(label->getLabelConfigs().front().fontFile, narrow);
}

TEST_F(LabelPlusTest, SizeHoldsAllLayersAndFollowsThem) {
    std::vector<STLabelConfig> configs = makeConfigs(2);
    configs[1].offset = {-2, -3};
    label->setLabelConfigs(configs);
    EXPECT_EQ(label->getLabelConfigs()[1].offset, Vec2(-2, -3));
    label->setLocalizationString("ab");
    // The text covers 10 x 10, and the second layer begins at (-2, -3), so both together reach
    // from there to (10, 10), which is 12 x 13. The lower left corner of this area becomes the
    // origin, which moves the first layer to (2, 3) and the second to (0, 0).
    EXPECT_EQ(label->getContentSize(), Size(12, 13));
    EXPECT_EQ(label->getOffset(0), Vec2(2, 3));
    EXPECT_EQ(label->getOffset(1), Vec2(0, 0));

    // The centre stays in place even if the size is never queried.
    label->setAnchorPoint({0.5f, 0.5f});
    label->setLocalizationString("abab");
    // Four characters are 20 wide, and the offset adds 2. Half of 22 x 13 lies on each side of the
    // centre.
    EXPECT_EQ(label->getBoundingBox(), Rect(-11, -6.5f, 22, 13));
}

TEST_F(LabelPlusTest, AnOptimizedLanguageHasOneLayer) {
    LocalizationMgrV2& languages = *LocalizationMgrV2::getInstance();
    languages.setCurrentLanguageCode("en");
    languages.setOptLans({"ar"});
    label->setLabelConfigs(makeConfigs(3));
    label->setLocalizationModelV2({true, "texts.plist", "ab"});
    scene->addChild(label.get());
    // Visible layers are counted because the others are hidden, not removed: all of them return
    // with a language that isn't optimized.
    const auto countSeen = [&] {
        return std::count_if(label->getLabels().begin(), label->getLabels().end(),
                             [](const Label* layer) { return layer->isVisible(); });
    };
    EXPECT_EQ(countSeen(), 3);
    languages.setCurrentLanguageCode("ar");
    EXPECT_EQ(countSeen(), 1);
    EXPECT_TRUE(label->getLabels().front()->isVisible());
    // A scene file may have the layers behind the texts.
    label->setLabelConfigs(makeConfigs(4));
    EXPECT_EQ(countSeen(), 1);
    // This brings a hidden layer to the front, which must now be shown in place of the one that
    // was there.
    label->moveLabelTo(3, 0);
    EXPECT_EQ(countSeen(), 1);
    EXPECT_TRUE(label->getLabels().front()->isVisible());
    languages.setCurrentLanguageCode("en");
    EXPECT_EQ(countSeen(), 4);
}

class LbNumberIncreaseTest : public LayeredLabelTest {
protected:
    /// Runs the action and returns the number that the label shows after each frame.
    std::string count(float duration, int from, int to, int frames, float dt = 1.0f / 60) {
        // Each call has its own label, removed at the end, so that several counts in one test
        // don't mix.
        Label* const label = Label::create();
        scene->addChild(label);
        label->runAction(orvaction::LbNumberIncrease::create(duration, from, to));
        std::string shown;
        for (int i = 0; i < frames; i++) {
            step(1, dt);
            shown += label->getString() + " ";
        }
        label->removeFromParent();
        return shown;
    }
};

TEST_F(LbNumberIncreaseTest, CountsEvenlyOverItsDuration) {
    EXPECT_EQ(count(0.1f, 0, 60, 6), "10 20 30 40 50 60 ");
    EXPECT_EQ(count(10 / 60.0f, 10, 0, 10), "9 8 7 6 5 4 3 2 1 0 ");
    // Halfway the value is -0.5, and the fraction is dropped towards zero, so 0 is shown and not
    // -1.
    EXPECT_EQ(count(2 / 60.0f, 0, -1, 2), "0 -1 ");
    // The distance of 4,000,000,000 doesn't fit into a 32-bit int, so it must be computed in a
    // wider type.
    EXPECT_EQ(count(2 / 60.0f, -2000000000, 2000000000, 2), "0 2000000000 ");
    // Without a duration, the first frame already shows the end value.
    EXPECT_EQ(count(0, 5, 7, 1), "7 ");
    EXPECT_EQ(count(0.1f, 0, 60, 2, 0.05f), "30 60 ") << "slow frames";
    // Each frame adds 0.5, so each whole number is shown twice, except that the count ends as soon
    // as it reaches 6.
    EXPECT_EQ(count(0.1f, 0, 6, 12, 1.0f / 120), "0 1 1 2 2 3 3 4 4 5 5 6 ") << "fast frames";
}

TEST_F(LbNumberIncreaseTest, CountsOnEveryKindOfLabel) {
    const RefPtr<OrvLabel> pair = OrvLabel::create();
    const RefPtr<LabelPlus> stack = LabelPlus::create();
    // The stack now has two layers, and the loop below expects the number on both.
    stack->addLabel(true);
    Node* const other = Node::create();
    for (Node* node : {static_cast<Node*>(pair.get()), static_cast<Node*>(stack.get()), other}) {
        scene->addChild(node);
        node->runAction(orvaction::LbNumberIncrease::create(0.1f, 1, 7));
    }
    step(10);
    for (Node* parent : {static_cast<Node*>(pair.get()), static_cast<Node*>(stack.get())}) {
        for (Node* layer : parent->getChildren())
            EXPECT_EQ(dynamic_cast<Label*>(layer)->getString(), "7");
    }
    // On a node that is no label the action has nothing to show, but it must still come to its
    // end.
    EXPECT_EQ(other->getNumberOfRunningActions(), 0u);
}

}  // namespace
}  // namespace engine
