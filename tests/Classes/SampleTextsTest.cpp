#include <gtest/gtest.h>

#include <set>

#include "Classes/game/TutorialTables.h"
#include "content/texts/Languages.h"
#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

engine::ValueMap readTexts(const std::string& language) {
    return engine::FileUtils::getInstance()->getValueMapFromFile("lan_" + language + ".plist");
}

TEST(SampleTextsTest, EveryTextThatTheGameAsksForIsTranslatedIntoEveryLanguage) {
    const SampleContent content;
    std::set<std::string> keys = {"rate_content", "tutorial_continue"};
    for (const auto* tutorials : {&GAME_TUTORIAL_INFO, &GAME_TUTORIAL_INFO_C, &GAME_TUTORIAL_INFO_E}) {
        for (const s_tutorial_info& tutorial : *tutorials) {
            for (const s_tutorial_step& step : tutorial.steps)
                keys.insert(step.textKey);
        }
    }
    engine::ValueMap english = readTexts("english");
    for (const std::string& key : keys)
        EXPECT_NE(english[key].asString(), "") << key;

    for (const char* language : {"arabic", "bulgarian", "chinese",    "filipino",  "french",   "german",
                                 "hindi",  "hungarian", "indonesian", "italian",   "japanese", "korean",
                                 "malay",  "polish",    "portuguese", "romanian",  "russian",  "spanish",
                                 "thai",   "turkish",   "ukrainian",  "vietnamese"}) {
        engine::ValueMap texts = readTexts(language);
        for (const std::string& key : keys) {
            const std::string text = texts[key].asString();
            EXPECT_TRUE(!text.empty() && text != english[key].asString()) << language << " " << key;
        }
    }
}

TEST(SampleTextsTest, EveryTextOfTheTutorialFitsItsBubble) {
    // Those of TutorialNode.
    constexpr char typeface[] = "Dosis-ExtraBold.otf";
    constexpr engine::Size bubble{370, 160};
    constexpr float stripWidth = 500;
    const SampleContent content;
    const SteppedEngine stage;
    for (const content::Language& language : content::languages()) {
        for (const auto& [key, text] : readTexts(language.name)) {
            SCOPED_TRACE(std::string(language.name) + " " + key + ": " + text.asString());
            if (key == "tutorial_continue") {
                const auto* const line = engine::Label::createWithSystemFont(text.asString(), typeface, 34);
                EXPECT_LE(line->getContentSize().width, stripWidth);
            } else if (key.starts_with("tutorial")) {
                auto* const lines = engine::Label::createWithSystemFont(text.asString(), typeface, 28);
                lines->setDimensions(bubble.width, 0);
                EXPECT_LE(lines->getContentSize().height, bubble.height);
            }
        }
    }
}

}  // namespace
