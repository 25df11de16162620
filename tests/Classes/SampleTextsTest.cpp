/*
 * Checks that the texts named by the three tutorial tables, and two more added by hand, exist in
 * English and are translated into 22 other languages. The keys are collected from the tables, so
 * new tutorial steps are covered without a change here.
 */
#include <gtest/gtest.h>

#include <set>

#include "Classes/game/TutorialTables.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/SampleContent.h"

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
    // The map is not const because [] adds an empty value for a missing key, which then fails like
    // an empty text.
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
            // A text equal to the English one counts as untranslated, so a translation that is
            // rightly spelled the same would fail too.
            EXPECT_TRUE(!text.empty() && text != english[key].asString()) << language << " " << key;
        }
    }
}

}  // namespace
