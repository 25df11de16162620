/*
 * Loads every sample scene in every language and checks that its localized labels are translated,
 * use the right kind of font and fit their places. The language is set first, then each scene is
 * loaded, its labels are collected by findTexts and each is measured. Labels that wrap are judged
 * by lines and broken words, the others by how far they had to shrink.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "Classes/DarvCore/QCoreLayer.h"
#include "content/texts/Languages.h"
#include "engine/base/Utf8.h"
#include "engine/label/FontAtlas.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/Label.h"
#include "engine/label/LabelLocalizer.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/Classes/BrokenWords.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

using engine::Label;
using engine::Node;

/// The scenes of the sample content, in each language of a phone.
class SceneTextsTest : public testing::Test {
protected:
    SceneTextsTest() { installLocalizationHooks(); }
    ~SceneTextsTest() override {
        // The manager and the installed localizer are shared by the whole process, so both are
        // reset for the tests that follow.
        LocalizationMgrV2::getInstance()->init();
        engine::LabelLocalizer::install(nullptr);
    }

    static std::vector<std::string> listScenes() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(SampleContent::sampleFolder())) {
            if (file.path().extension() == ".lumora")
                names.push_back(file.path().filename().string());
        }
        return names;
    }

    static void findTexts(Node* node, std::vector<Label*>* texts) {
        // The cast gives null for other nodes. Labels without localization are passed over, but
        // their children are still searched.
        auto* const label = dynamic_cast<Label*>(node);
        if (label && label->getLocalizationModelV2().enabled)
            texts->push_back(label);
        for (Node* const child : node->getChildren())
            findTexts(child, texts);
    }

    // Members are built in this order before the constructor's body runs and destroyed in reverse,
    // so the content outlasts the stage.
    SampleContent content;
    FreshProgress progress;
    SteppedEngine stage;
};

/// Returns the characters that the label's bitmap font lacks.
std::u32string missingLetters(const Label& label) {
    // UTF-32 has one element for each code point, so a letter of several bytes is looked up as a
    // whole.
    std::u32string characters, missing;
    engine::utf8ToUtf32(label.getString(), &characters);
    engine::FontAtlas* const font =
        engine::FontAtlasCache::getInstance()->getBitmapFont(label.getBMFontFilePath());
    for (const char32_t c : characters) {
        if (!font->findLetter(c))
            missing += c;
    }
    return missing;
}

/// Returns the share of its usual size that a text of one line has been shrunk to.
float shrinkage(Label* label) {
    const engine::Size box = label->getDimensions();
    // Without a box the label takes its natural width. A box of 120 for a text of 200 gives 0.6,
    // and a text that fits gives 1. The box is put back afterwards.
    label->setDimensions(0, 0);
    const float width = label->getContentSize().width;
    label->setDimensions(box.width, box.height);
    return std::min(box.width / width, 1.0f);
}

TEST_F(SceneTextsTest, EveryTextFitsItsPlaceInEachLanguage) {
    constexpr float smallest = 0.6f;
    constexpr int mostLines = 3;
    const std::vector<std::string> scenes = listScenes();
    std::set<std::string> seen;
    for (const content::Language& language : content::languages()) {
        // This must come before the scenes are loaded, so that their labels are built in this
        // language.
        LocalizationMgrV2::getInstance()->setCurrentLanguageCode(language.codes.front());
        for (const std::string& scene : scenes) {
            std::vector<Label*> texts;
            if (Node* const root = QCoreLayer::Layer(scene))
                findTexts(root, &texts);
            for (Label* const text : texts) {
                const std::string& key = text->getLocalizationKey();
                SCOPED_TRACE(scene + ": " + key + ", " + language.name + ": " + text->getString());
                seen.insert(key);
                // A label that shows its own key has found no translation.
                EXPECT_NE(text->getString(), key);
                EXPECT_EQ(text->getLabelType() == Label::LabelType::BMFont, language.hasLettering);
                if (language.hasLettering) {
                    EXPECT_EQ(missingLetters(*text), U"");
                } else {
                    EXPECT_EQ(text->getBMFontFilePath(), "")
                        << "A bitmap font was loaded that is never shown.";
                }
                if (text->isWrapEnabled()) {
                    // A wrapped text can grow downwards, so its lines are limited. A text of one
                    // line can only shrink, so its size is.
                    EXPECT_LE(text->getStringNumLines(), mostLines);
                    EXPECT_EQ(findBrokenWord(text), "");
                } else {
                    EXPECT_GE(shrinkage(text), smallest);
                }
            }
            stage.clear();
        }
    }
    // Counts different keys, not labels, so repeats across languages add nothing. It fails if
    // scenes do not load or hold too few localized texts.
    EXPECT_GT(seen.size(), 50u);
}

}  // namespace
