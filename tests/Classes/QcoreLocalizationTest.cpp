/*
 * Checks which language file is read for a device's language code. The code is answered before
 * each QcoreLocalization is built, and a new object is built for each code.
 */
#include "Classes/DarvCore/QcoreLocalization.h"

#include <gtest/gtest.h>

#include "engine/app/Application.h"
#include "tests/tools/RecordingBridge.h"
#include "tests/tools/TestAssets.h"

namespace {

class App : public engine::Application {
    bool applicationDidFinishLaunching() override { return true; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
};

TEST(QcoreLocalizationTest, ReadsTheFileOfTheDevicesLanguage) {
    const TestAssets folder;
    const App app;
    RecordingBridge device;
    // Each file holds its own language's name as the text, so the text returned shows which file
    // was read.
    for (const char* language : {"english", "turkish", "filipino"})
        folder.write(
            std::string("lan_") + language + ".plist",
            std::string("<plist><dict><key>name</key><string>") + language + "</string></dict></plist>");

    // Dutch has no file of its own, and the French file is missing.
    for (const auto& [code, text] : {std::pair{"en", "english"},
                                     {"tr", "turkish"},
                                     {"tl", "filipino"},
                                     {"fil", "filipino"},
                                     {"nl", "english"},
                                     {"xx", "english"},
                                     {"fr", ""}}) {
        device.answer("getCurrentLanguage", std::string(code));
        const QcoreLocalization texts;
        // A code without a language of its own, such as "nl", falls back to English. "fr" does
        // not: its missing file gives empty texts.
        EXPECT_EQ(text, texts.getString("name")) << code;
        EXPECT_EQ("", texts.getString("unknown"));
    }
}

}  // namespace
