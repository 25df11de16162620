#include "engine/label/BackgroundFonts.h"

#include <ctime>

#include "engine/label/FontTrial.h"
#include "engine/label/Label.h"
#include "tests/engine/EngineTest.h"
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
    Label* show(const std::string& font, const std::string& text) {
        auto* const label = Label::createWithTTF(text, font, 100);
        if (label)
            scene->addChild(label);
        return label;
    }

    TemporaryFolder folder;
};

TEST_F(BackgroundFontsTest, ATextIsThereAtOnce) {
    const Label* const label = show(write("a.ttf", {square(500), square(500), square(500)}), "abba");
    ASSERT_TRUE(label);
    EXPECT_EQ(label->getContentSize(), Size(400, 100));
}

TEST_F(BackgroundFontsTest, AnEndlessLetterHoldsUpNeitherTheGameNorTextsInOtherFonts) {
    Label* const honest = show(write("a.ttf", {square(500), square(500)}), "a");
    ASSERT_TRUE(honest);
    const std::clock_t begin = std::clock();
    Label* const hostile = Label::createWithTTF("a", write("b.ttf", {square(500), scribble(8000)}), 400);
    ASSERT_TRUE(hostile);
    scene->addChild(hostile);
    EXPECT_EQ(hostile->getContentSize().width, 0);
    step(10);
    EXPECT_LT(std::clock() - begin, 3 * CLOCKS_PER_SEC);

    honest->setString("aaa");
    clock.advance(std::chrono::seconds(10));
    EXPECT_TRUE(stage.stepUntil([&] { return honest->getContentSize().width == 300; }));
}

TEST_F(BackgroundFontsTest, ATextGrowsOnlySoMuch) {
    const std::string font = write("a.ttf", {square(500), square(500)}, 60);
    EXPECT_EQ(show(font, "a")->getContentSize().width, 6000);
    EXPECT_LT(show(font, std::string(1000, 'a'))->getContentSize().width, 5 * 1000 * 100);
}

TEST_F(BackgroundFontsTest, ManyLongTextsAreShownOneAfterTheOther) {
    const std::string font = write("a.ttf", {square(500), square(500)}, 60);
    std::vector<const Label*> labels;
    for (int i = 0; i < 50; ++i)
        labels.push_back(show(font, std::string(10'000, 'a')));
    const auto countShown = [&] {
        return std::count_if(labels.begin(), labels.end(),
                             [](const Label* label) { return label->getContentSize().width > 0; });
    };
    const auto shown = countShown();
    EXPECT_LT(shown, 20);
    clock.advance(std::chrono::seconds(10));
    EXPECT_TRUE(stage.stepUntil([&] { return countShown() > shown; }));
}

TEST_F(BackgroundFontsTest, AFontFromAServerIsRefusedIfALetterTakesTooLong) {
    EXPECT_TRUE(hasQuickLetters(write("a.ttf", {square(500), scribble(100)}, 60)));
    EXPECT_TRUE(hasQuickLetters(folder.write("a.png", "no font")));
    std::vector<Words> letters(100, square(500));
    letters[70] = scribble(8000);
    EXPECT_FALSE(hasQuickLetters(write("b.ttf", letters)));
}

}  // namespace
}  // namespace engine
