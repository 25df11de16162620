/*
 * Checks the protection against fonts whose letters take very long or grow very large. A font is
 * first judged by hasQuickLetters, and labels then limit the size of a text and the time spent on
 * drawing. The fonts are built in a temporary folder, and time limits are measured with
 * std::clock, which counts processor time.
 */
#include "engine/label/FontTrial.h"

#include <ctime>

#include "engine/label/Label.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/TrueTypeFont.h"

using namespace trueType;

namespace engine {
namespace {

/// Fonts that have come from a server.
class FontTrialTest : public EngineTest {
protected:
    std::string write(const std::string& name, const std::vector<Words>& letters, int copies = 0) const {
        return folder.write(name, makeFont(letters, 1000, Damage::None, copies));
    }
    // Returns null if no label can be made. Otherwise the scene holds the label.
    Label* show(const std::string& font, const std::string& text, float size = 100) {
        auto* const label = Label::createWithTTF(text, font, size);
        if (label)
            scene->addChild(label);
        return label;
    }

    TemporaryFolder folder;
};

TEST_F(FontTrialTest, AFontIsRefusedIfALetterTakesTooLong) {
    EXPECT_TRUE(hasQuickLetters(write("a.ttf", {square(500), scribble(100)}, 60)));
    EXPECT_TRUE(hasQuickLetters(folder.write("a.png", "no font")));
    std::vector<Words> letters(1000, square(500));
    // One slow letter among a thousand must suffice, so looking at the first few would not do.
    letters[700] = scribble(6000);
    EXPECT_FALSE(hasQuickLetters(write("b.ttf", letters)));
    const std::string large = makeFont({square(500), scribble(800)}, 64);
    EXPECT_FALSE(hasQuickLetters(folder.write("c.ttf", large))) << "It cannot be drawn in the first size.";
}

// Hinting any letter would draw the endless one, and take gigabytes.
TEST_F(FontTrialTest, AFontWhoseLettersDoubleIsRefusedBeforeAnyIsDrawn) {
    const std::string font = folder.write("a.ttf", makeDoublingFont());
    const std::clock_t begin = std::clock();
    EXPECT_FALSE(hasQuickLetters(font));
    EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC / 10);
}

TEST_F(FontTrialTest, ATextGrowsOnlySoMuch) {
    const std::string font = write("a.ttf", {square(500), square(500)}, 60);
    EXPECT_EQ(show(font, "a")->getContentSize().width, 6000);
    // One letter is 6,000 wide at size 100, so a thousand would make 6,000,000. The text must stay
    // below 500,000.
    EXPECT_LT(show(font, std::string(1000, 'a'))->getContentSize().width, 5 * 1000 * 100);
}

// Each of them would pass the trial.
TEST_F(FontTrialTest, ManySlowLettersHoldTheGameUpForTwoSecondsAndAreDrawnLater) {
    const std::string text = "abcdefghijklmnopqrstuvwxyz";
    std::vector<Words> letters(text.size() + 1, composite(0, 1));
    letters[0] = scribble(1000);
    const std::string font = write("a.ttf", letters);
    const std::clock_t begin = std::clock();
    // All 26 letters at 300 each would make 7,800. A smaller width shows that some were left out.
    EXPECT_LT(show(font, text, 300)->getContentSize().width, 300 * text.size());
    // A letter that was left out has no width, while "a" was drawn in time and keeps its 300.
    EXPECT_EQ(show(font, "z", 300)->getContentSize().width, 0);
    EXPECT_EQ(show(font, "a", 300)->getContentSize().width, 300);
    EXPECT_LT(std::clock() - begin, 4 * CLOCKS_PER_SEC);
    // Moves the engine's clock on instead of waiting, after which the missing letter is drawn.
    clock.advance(std::chrono::seconds(20));
    EXPECT_EQ(show(font, "z", 300)->getContentSize().width, 300);
}

}  // namespace
}  // namespace engine
