/*
 * Shows labels in generated TrueType fonts and checks that drawing letters in the background
 * neither delays a text nor lets a costly font block the game. Each test writes a font into a
 * temporary folder, creates labels through show() and reads their size straight away, mostly
 * without stepping a frame.
 */
#include "engine/label/BackgroundFonts.h"

#include <ctime>

#include "engine/label/FontTrial.h"
#include "engine/label/Label.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/RefusedThreads.h"
#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/TrueTypeFont.h"

using namespace trueType;

namespace engine {
namespace {

class BackgroundFontsTest : public EngineTest {
protected:
    std::string write(const std::string& name, const std::vector<Words>& letters, int copies = 0) const {
        return folder.write(name, makeFont(letters, 1000, Damage::None, copies));
    }
    // Returns null when no label could be made, which a font that takes too long may cause, so
    // callers check the result.
    Label* show(const std::string& font, const std::string& text, float size = 100) {
        auto* const label = Label::createWithTTF(text, font, size);
        if (label)
            scene->addChild(label);
        return label;
    }

    TemporaryFolder folder;
};

TEST_F(BackgroundFontsTest, ATextIsThereAtOnce) {
    constexpr const char* textWithDirectionMark = "abba\u200F";
    const Label* const label =
        show(write("a.ttf", {square(500), square(500), square(500)}), textWithDirectionMark);
    ASSERT_TRUE(label);
    EXPECT_EQ(label->getContentSize(), Size(400, 100));
}

TEST_F(BackgroundFontsTest, ATextIsThereAtOnceWhenTheSystemRefusesThreads) {
    // Stays in force to the end of the test. The second label uses another size, so that it needs
    // letters of its own while threads are still refused.
    const RefusedThreads noThreads;
    const std::string font = write("a.ttf", {square(500), square(500)});
    for (int i = 0; i < 2; ++i) {
        const Label* const label = show(font, "a", 100 + i);
        ASSERT_TRUE(label);
        EXPECT_EQ(label->getContentSize().width, 100 + i);
    }
}

TEST_F(BackgroundFontsTest, AnEndlessLetterHoldsUpNeitherTheGameNorTextsInOtherFonts) {
    Label* const honest = show(write("a.ttf", {square(500), square(500), square(500)}), "a");
    ASSERT_TRUE(honest);
    const std::string hostile = write("b.ttf", {square(500), scribble(6000), scribble(6000)});
    // Measures processor time and not the test clock, so a thread that goes on computing in the
    // background counts too.
    const std::clock_t begin = std::clock();
    for (const char* const text : {"a", "b", "ab"}) {
        const Label* const label = show(hostile, text, 400);
        EXPECT_TRUE(!label || label->getContentSize().width == 0);
    }
    step(10);
    EXPECT_LT(std::clock() - begin, 4 * CLOCKS_PER_SEC);
    clock.advance(std::chrono::seconds(10));
    // The letter b was not in this label before, so it has to be drawn after the costly font has
    // had its turn.
    honest->setString("bab");
    EXPECT_EQ(honest->getContentSize().width, 300);
}

TEST_F(BackgroundFontsTest, ATextGrowsOnlySoMuch) {
    const std::string font = write("a.ttf", {square(500), square(500)}, 60);
    // With 60 copies one letter is 60 times as wide as the size of 100. Unlimited, 1000 letters
    // would reach 6,000,000; the text must stay below 500,000.
    EXPECT_EQ(show(font, "a")->getContentSize().width, 6000);
    EXPECT_LT(show(font, std::string(1000, 'a'))->getContentSize().width, 5 * 1000 * 100);
}

TEST_F(BackgroundFontsTest, AFontFromAServerIsRefusedIfALetterTakesTooLong) {
    EXPECT_TRUE(hasQuickLetters(write("a.ttf", {square(500), scribble(100)}, 60)));
    // A file that is no font passes, since the check refuses slow letters and not other kinds of
    // files.
    EXPECT_TRUE(hasQuickLetters(folder.write("a.png", "no font")));
    std::vector<Words> letters(100, square(500));
    // Sits far from the start, so a check of the first few letters would not find it.
    letters[70] = scribble(8000);
    EXPECT_FALSE(hasQuickLetters(write("b.ttf", letters)));
}

}  // namespace
}  // namespace engine
