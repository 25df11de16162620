/*
 * Checks how a label picks its text and font when a localizer, a change of language, Arabic
 * letters or a merged font are involved. A fake localizer installs itself, answers from a small
 * table and passes a change of language on to its listeners, which labels join while they are in
 * the scene. The tests set records, fonts or text on a label and read back its string, font and
 * size. The sizes are letter count times letter width, so they show which text was laid out in
 * which font.
 */
#include <map>
#include <set>

#include "engine/label/FontMerger.h"
#include "engine/label/Label.h"
#include "engine/label/LabelLocalizer.h"
#include "engine/label/Unicode.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"

namespace engine {
namespace {

/// A localizer with two languages. It "prepares" Arabic text by putting it in brackets.
class TwoLanguages : public LabelLocalizer {
public:
    // The destructor takes this back, so that no pointer to a destroyed localizer stays installed.
    TwoLanguages() { install(this); }
    ~TwoLanguages() override { install(nullptr); }

    // Stores the code before calling the listeners, because they may ask for their texts from
    // within the callback. A listener must not leave the set during the loop, since erasing the
    // current element would invalidate the iterator.
    void setLanguage(const std::string& code) {
        language = code;
        for (I18nListener* listener : listeners)
            listener->onLanguageChanged(code);
    }

    std::string getString(const std::string& key, const LocalizationModelV2&) override { return textOf(key); }
    // The prefix lets a test tell that a text came through this kind of record and not through the
    // other overload.
    std::string getString(const std::string& key, const LocalizationModel& model) override {
        return model.enabled ? "V1 " + key : key;
    }
    // Returns false when the text equals the key, even if the table has an entry: "ten" in English
    // gives "ten". Without a font for the language, `*font` keeps what the caller put there, and
    // only an empty one makes the call fail.
    bool getStringAndFont(const std::string& key, const LocalizationModelV2&, const LocalizationModel&,
                          const LocalizationFonts& fonts, std::string* text, std::string* font) override {
        *text = textOf(key);
        const auto found = fonts.fontByLanguage.find(language);
        if (found != fonts.fontByLanguage.end())
            *font = found->second;
        return *text != key && !font->empty();
    }
    bool usesOptimizedFont(const LocalizationModelV2&, const LocalizationModel&) const override {
        return language == optimized;
    }
    std::string getLanguage() const override { return language; }
    std::string prepareArabic(const std::string& text) override { return "[" + text + "]"; }
    void addListener(I18nListener* listener) override { listeners.insert(listener); }
    void removeListener(I18nListener* listener) override { listeners.erase(listener); }

    std::string language = "en";
    std::string optimized;
    std::set<I18nListener*> listeners;

private:
    // Joins language and key with a blank, so "de" and "ten" find "zehn". A key without an entry
    // comes back unchanged, which counts as a miss.
    std::string textOf(const std::string& key) const {
        static const std::map<std::string, std::string> texts = {
            {"en score", "Score #!1 of #!2"},
            {"de score", "#!1 von #!2 Punkten"},
            {"en ten", "ten"},
            {"de ten", "zehn"},
        };
        const auto found = texts.find(language + " " + key);
        return found == texts.end() ? key : found->second;
    }
};

class LabelLocalizationTest : public EngineTest {
protected:
    BlockFonts blocks;
    BitmapFontFolder bitmapFonts;
    TwoLanguages languages;
    const LocalizationModelV2 enabled{true, "texts.plist", "score"};
    // Declared after the localizer, so it is created when that is installed and released before
    // that goes.
    RefPtr<Label> label = Label::create();
};

}  // namespace

TEST_F(LabelLocalizationTest, ALabelWithoutRecordsShowsWhatItIsGiven) {
    label->setLocalizationString("score");
    EXPECT_EQ(label->getString(), "score");
    label->setLocalizationModel({true, false, "", "score"});
    EXPECT_EQ(label->getString(), "V1 score");
    label->setLocalizationModelV2(enabled);
    EXPECT_EQ(label->getString(), "Score #!1 of #!2");
    // The table has no such key, so the second record yields nothing new and the label falls back
    // to the first one, which is still set.
    label->setLocalizationString("unknown");
    EXPECT_EQ(label->getString(), "V1 unknown");
}

TEST_F(LabelLocalizationTest, FillsTheFirstOfEachPlaceHolder) {
    label->setString("Score #!1 of #!2 #!1");
    label->updatePlaceHolderContent("A", "B", "", "");
    EXPECT_EQ(label->getString(), "Score A of B #!1");
    // The places are filled one after the other, so inserted text can be filled again: "#!1"
    // becomes "#!2", and that is now the first "#!2", which becomes "D".
    label->updatePlaceHolderContent("#!2", "D", "", "");
    EXPECT_EQ(label->getString(), "Score D of #!2 #!1") << "starts from the unfilled text";
}

TEST_F(LabelLocalizationTest, AChangeOfLanguageReachesLabelsInTheScene) {
    label->setLocalizationModelV2(enabled);
    label->setLocalizationString("score");
    // The contents are looked up as keys too, which is why "ten" turns into "zehn" after the
    // change to German.
    label->updatePlaceHolderContent("5", "ten", "", "");
    EXPECT_EQ(label->getString(), "Score 5 of ten");

    languages.setLanguage("de");
    EXPECT_EQ(label->getString(), "Score 5 of ten") << "not in the scene yet";
    // Being in the scene makes the label a listener, and leaving it ends that. The language is
    // sent again because the first change passed the label by.
    scene->addChild(label.get());
    languages.setLanguage("de");
    EXPECT_EQ(label->getString(), "5 von zehn Punkten");
    label->removeFromParent();
    EXPECT_TRUE(languages.listeners.empty());
}

TEST_F(LabelLocalizationTest, TheBitmapFontFollowsTheLanguage) {
    const std::string narrow = bitmapFonts.write("narrow.fnt", U"ten", 5);
    const std::string wide = bitmapFonts.write("wide.fnt", U"zehn", 8);
    scene->addChild(label.get());
    label->setDefaultFont(narrow);
    label->setLocalizationFonts({true, {{"en", narrow}, {"de", wide}}});
    label->setLocalizationModelV2(enabled);
    label->setLocalizationString("ten");
    // Three letters of width 5 give 15. After the change, the four letters of "zehn" at width 8
    // give 32.
    EXPECT_EQ(label->getContentSize(), Size(15, 10));
    languages.setLanguage("de");
    EXPECT_EQ(label->getBMFontFilePath(), wide);
    EXPECT_EQ(label->getContentSize(), Size(32, 10));
}

TEST_F(LabelLocalizationTest, AnOptimizedLanguageTakesTheConfiguredFont) {
    scene->addChild(label.get());
    label->setLocalizationModelV2(enabled);
    label->setDefaultFont(bitmapFonts.write("a.fnt", U"ten", 5));
    const FontOptConfig config{"Some Font", {1, 2, 3, 255}, 20, {}, 0};
    label->setFontOptConfig(config);
    label->setLocalizationString("ten");
    // Must be set before the change of language, which is the moment when the label chooses its
    // font anew.
    languages.optimized = "de";
    languages.setLanguage("de");
    EXPECT_EQ(label->getLabelType(), Label::LabelType::SystemFont);
    EXPECT_EQ(label->getSystemFontName(), "Some Font");
    EXPECT_EQ(label->getTextColor(), config.fontColor);
    // "zehn" has four letters of the configured size 20, hence 80 by 20.
    EXPECT_EQ(label->getContentSize(), Size(80, 20));

    languages.setLanguage("en");
    languages.optimized = "none";
    // With the record switched off and no optimized language, the label returns to its default
    // bitmap font: three letters of width 5.
    label->setLocalizationModelV2({false, "", ""});
    label->setLocalizationString("ten");
    EXPECT_EQ(label->getLabelType(), Label::LabelType::BMFont);
    EXPECT_EQ(label->getContentSize(), Size(15, 10));
}

TEST_F(LabelLocalizationTest, ArabicTextIsPreparedForBitmapFonts) {
    const std::string font = bitmapFonts.write("a.fnt", U"[]مرحبا", 5);
    label->setString("مرحبا");
    EXPECT_EQ(label->getString(), "مرحبا");
    EXPECT_EQ(label->getStringLength(), 5) << "A system font shapes it.";

    // Taking a bitmap font prepares the text already set. The two brackets make seven letters, and
    // 7 * 5 = 35.
    ASSERT_TRUE(label->setBMFontFilePath(font));
    EXPECT_EQ(label->getString(), "[مرحبا]") << "also when the font comes after the text";
    EXPECT_EQ(label->getContentSize(), Size(35, 10));
    label->setString("مرحبا");
    EXPECT_EQ(label->getString(), "[مرحبا]");
}

// The letters change their forms as the label takes the bitmap font.
TEST_F(LabelLocalizationTest, AMergedFontThatLacksThePreparedLettersIsNotTaken) {
    struct Merger : FontMerger {
        Merger() { install(this); }
        ~Merger() override { install(nullptr); }
        // Names the reduced font for raw text and the requested one for prepared text. The reduced
        // font has no brackets, so a label that kept it could not show "[مر]".
        std::string findFont(const std::string&, const std::string& font, const std::string& text) override {
            return text.starts_with('[') ? font : reduced;
        }
        void loadPage(const std::string&, const std::string&) override {}
        std::string reduced;
    } merger;
    merger.reduced = bitmapFonts.write("reduced.fnt", U"مر", 5);
    const std::string full = bitmapFonts.write("full.fnt", U"[]مر", 5);
    label->setMergeID("map");
    label->setString("مر");
    ASSERT_TRUE(label->setBMFontFilePath(full));
    EXPECT_EQ(label->getBMFontFilePath(), full);
    // Four letters of width 5, so both brackets were found in the full font.
    EXPECT_EQ(label->getContentSize(), Size(20, 10));
}

TEST_F(LabelLocalizationTest, PreparedTextIsNotPreparedAgain) {
    ASSERT_TRUE(label->setBMFontFilePath(bitmapFonts.write("a.fnt", U"a", 5)));
    // Both strings hold presentation forms, the shapes that preparing would produce. The second
    // begins with an ordinary question mark, so looking at the first character alone would not do.
    for (const char* const text : {"\uFEE1\uFEAE", "؟\uFEE1\uFEAE"}) {
        label->setString(text);
        EXPECT_EQ(label->getString(), text);
    }
    // The sign is a presentation form as well, but the letters after it are still unshaped.
    label->setString("ﷺ مر");
    EXPECT_EQ(label->getString(), "[ﷺ مر]") << "A sign for several words is no prepared text.";
}

TEST_F(LabelLocalizationTest, AByteOrderMarkDoesNotDecideTheScript) {
    ASSERT_TRUE(label->setTTFConfig({"blocks.ttf", 20}));
    // The mark U+FEFF lies at the end of a block of Arabic forms, yet the Cyrillic letters after
    // it must decide.
    label->setString("\uFEFFПривет");
    EXPECT_EQ(label->getLabelType(), Label::LabelType::SystemFont);
}

TEST(UnicodeTest, ScriptsEndWhereTheirBlocksEnd) {
    EXPECT_TRUE(isArabicUnicode(0x600) && isArabicUnicode(0x6F0));
    EXPECT_FALSE(isArabicUnicode(0x5FF) || isArabicUnicode(0x6F1));
    EXPECT_TRUE(isRussianUnicode(0x400) && isRussianUnicode(0x52F));
    EXPECT_FALSE(isRussianUnicode(0x3FF) || isRussianUnicode(0x530));
    // The values sit at the edges of the accepted ranges, and the list below holds neighbours just
    // outside, such as 0x2FDF and 0x2FE0. The cast prints a failing code as a number.
    for (const char32_t c : {0x2E80, 0x2FDF, 0x2FF0, 0x9FBF, 0xAC00, 0xFAFF, 0xFE4F, 0x1F004, 0x1F682})
        EXPECT_TRUE(isCJKUnicode(c)) << uint32_t(c);
    for (const char32_t c : {0x2E7F, 0x2FE0, 0x9FC0, 0xD7B0, 0xFB00, 0xFE50, 0x1F683})
        EXPECT_FALSE(isCJKUnicode(c)) << uint32_t(c);
}

}  // namespace engine
