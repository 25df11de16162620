/*
 * Checks how a language code leads to a text and a font, from the bare matching of codes through
 * the tables on disk to labels that change with the language. The fixture writes tables as
 * property lists into a folder, and the managers find them there by name. Most tests use a manager
 * of their own; labels listen to the shared instance, so the label fixture has to put that one
 * into a known state first.
 */
#include <string>
#include <vector>

#include "engine/files/FileUtils.h"
#include "engine/label/Label.h"
#include "engine_ext/localization/LanguageMatch.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgr.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

// Makes the entry of one key in a table: a map from language code to text.
Value toValue(const Texts& texts) {
    ValueMap map;
    for (const auto& [code, text] : texts)
        map.emplace(code, Value(text));
    return Value(std::move(map));
}

class LocalizationTest : public EngineTest {
protected:
    void writeTable(const std::string& name, const ValueMap& table) {
        ASSERT_TRUE(FileUtils::getInstance()->writeValueMapToFile(table, folder.path() + name));
    }

    TestAssets folder;
    // A manager for each test, so that neither the language nor tables already read carry over
    // from another.
    LocalizationMgrV2 languages;
    const LocalizationModelV2 enabled{true, "texts.plist", "hello"};
    const Texts hello{{"de", "Hallo"}, {"en", "Hello"}, {"pt", "Olá"}};
};

// An exact code wins, then a relative of the same language, then English, and without English
// there is no result. For Chinese the script counts: `zh-Hant-TW` prefers `zh-TW` to a plain `zh`,
// and `zh` to `zh-CN`, but takes `zh-CN` before English. The pairs id and in, he and iw, fil and
// tl are new and old codes of one language. Codes are compared by whole parts, so `fi` doesn't
// find `fil`.
TEST(LanguageMatchTest, FindsTheNearestLanguage) {
    const struct {
        const char* code;
        std::vector<std::string> available;
        const char* found;
    } cases[] = {
        {"pt-BR", {"en", "pt", "pt-BR"}, "pt-BR"},
        {"pt-BR", {"en", "pt"}, "pt"},
        {"pt", {"en", "pt-BR"}, "pt-BR"},
        {"zh-Hant-TW", {"en", "zh", "zh-CN", "zh-TW"}, "zh-TW"},
        {"zh-Hant-TW", {"en", "zh-cn", "zh-tw"}, "zh-tw"},
        {"zh-Hant-TW", {"en", "zh", "zh-CN"}, "zh"},
        {"zh-Hant-TW", {"en", "zh-CN"}, "zh-CN"},
        {"zh-Hant-TW", {"en", "zh-Hans", "zh-Hant"}, "zh-Hant"},
        {"zh-Hant-TW", {"en", "zh-CN", "zh-Hant-HK"}, "zh-Hant-HK"},
        {"id-ID", {"en", "in"}, "in"},
        {"iw", {"en", "he"}, "he"},
        {"fil-PH", {"en", "tl"}, "tl"},
        {"de", {"en", "fr"}, "en"},
        {"de", {"fr"}, "none"},
        {"fi", {"en", "fil"}, "en"},
        {"", {"ar", "en"}, "en"},
    };
    for (const auto& item : cases) {
        Texts texts;
        // Each text is its own code, so the text that is found tells which language was chosen.
        for (const std::string& code : item.available)
            texts[code] = code;
        const std::string* const found = findForLanguage(texts, item.code);
        EXPECT_EQ(found ? *found : "none", item.found) << item.code;
    }
}

TEST_F(LocalizationTest, ATextThatIsNotThereIsItsOwnKey) {
    writeTable("texts.plist", {{"localization", Value(ValueMap{{"hello", toValue(hello)}})}});
    // The file breaks off inside the table, after the key. It must count as unreadable as a whole,
    // just like a missing one.
    folder.write("damaged.plist", "<plist><dict><key>localization</key><dict><key>hello</key>");
    languages.setCurrentLanguageCode("pt-BR");
    EXPECT_EQ(languages.getString(enabled), "Olá");
    EXPECT_EQ(languages.getString("bye", enabled), "bye");
    // A disabled model returns its key, although the table has a text for it.
    EXPECT_EQ(languages.getString({false, "texts.plist", "hello"}), "hello");
    for (const char* file : {"", "missing.plist", "damaged.plist"}) {
        EXPECT_EQ(languages.getString("hello", file), "hello") << file;
        EXPECT_TRUE(languages.getLocalizationKeys({true, file, ""}).empty()) << file;
    }
}

TEST_F(LocalizationTest, AnOrderedTableKeepsItsOrder) {
    // A table may also be a list of maps with one key each, which keeps an order that a map would
    // lose.
    const auto element = [](const char* key, const char* text) {
        return Value(ValueMap{{key, toValue({{"en", text}})}});
    };
    writeTable("texts.plist",
               {{"localization", Value(ValueVector{element("z", "last"), element("a", "first")})},
                {"lans", Value(ValueVector{Value("en"), Value("de")})}});
    EXPECT_EQ(languages.getLocalizationKeys(enabled), (std::vector<std::string>{"z", "a"}));
    EXPECT_EQ(languages.getLanguageCodes(enabled), (std::vector<std::string>{"en", "de"}));
    EXPECT_EQ(languages.getString("z", enabled), "last");
    // Only the keys follow the table. The values don't: `last` belongs to `z`, the first element,
    // yet comes second.
    EXPECT_EQ(languages.getLocalizationValues(enabled), (std::vector<std::string>{"first", "last"}));
}

TEST_F(LocalizationTest, TextAndFontBelongToOneLanguage) {
    writeTable("texts.plist", {{"localization", Value(ValueMap{{"hello", toValue(hello)}})}});
    const LocalizationFonts fonts{
        true, {{"de", "de.fnt"}, {"de-AT", "at.fnt"}, {"en", "en.fnt"}, {"fr", "fr.fnt"}, {"pt", ""}}};
    // A language is used only if it has both a text and a font that isn't empty. French has no
    // text and Portuguese an empty font, so both fall back to English for the two together.
    // Austrian German has a font of its own but only the general German text, so it takes the
    // German font as well.
    const struct {
        const char *code, *text, *font;
    } cases[] = {
        {"de", "Hallo", "de.fnt"},
        {"fr", "Hello", "en.fnt"},
        {"pt", "Hello", "en.fnt"},
        {"de-AT", "Hallo", "de.fnt"},
    };
    for (const auto& item : cases) {
        languages.setCurrentLanguageCode(item.code);
        std::string text, font;
        EXPECT_TRUE(languages.getStringAndFont("hello", enabled, {}, fonts, &text, &font));
        EXPECT_EQ(text + " " + font, std::string(item.text) + " " + item.font) << item.code;
    }
    std::string text, font = "old.fnt";
    // For an unknown key the text becomes the key, and the font that was passed in is left as it
    // was.
    EXPECT_FALSE(languages.getStringAndFont("bye", enabled, {}, fonts, &text, &font));
    EXPECT_EQ(text + " " + font, "bye old.fnt");

    languages.setCurrentLanguageCode("de-AT");
    // This call looks for the font alone, so Austrian German gets its own here, unlike above. A
    // model that names no table leaves the default font.
    EXPECT_EQ(languages.getBMFontPath("default.fnt", fonts, enabled, {}), "at.fnt");
    EXPECT_EQ(languages.getBMFontPath("default.fnt", fonts, {true, "", ""}, {}), "default.fnt");
}

TEST_F(LocalizationTest, OnlyListedLanguagesUseTheOptimizedFont) {
    languages.setOptLans({"ar", "zh-TW"});
    languages.setCurrentLanguageCode("ar-SA");
    // The listed `ar` covers `ar-SA`. One enabled model of either kind is enough, but with both
    // disabled the answer is no, whatever the language.
    EXPECT_TRUE(languages.getIsUseOptiomizationFont(enabled, {}));
    EXPECT_TRUE(languages.getIsUseOptiomizationFont({}, {true, false, "", ""}));
    EXPECT_FALSE(languages.getIsUseOptiomizationFont({}, {}));
    // The list has no fallback: simplified Chinese isn't served by `zh-TW`, though it is the same
    // language.
    for (const char* const other : {"en", "zh-Hans-CN"}) {
        languages.setCurrentLanguageCode(other);
        EXPECT_FALSE(languages.getIsUseOptiomizationFont(enabled, {})) << other;
    }
}

TEST_F(LocalizationTest, AListenerMayRemoveTheOthers) {
    struct Listener : I18nListener {
        void onLanguageChanged(const std::string& code) override {
            heard = code;
            // Whichever listener is told first removes the other, which must then hear nothing,
            // even though the round of calls has already begun. Two calls would give `frfr`.
            for (Listener* other : others)
                languages->removeListener(other);
        }
        std::string heard;
        std::vector<Listener*> others;
        LocalizationMgrV2* languages = nullptr;
    } a, b;
    a.others = {&b};
    b.others = {&a};
    a.languages = b.languages = &languages;
    languages.addListener(&a);
    languages.addListener(&b);
    languages.setCurrentLanguageCode("fr");
    EXPECT_EQ(a.heard + b.heard, "fr") << "one of the two";
}

TEST_F(LocalizationTest, StringTablesHaveTheNearestLanguageToo) {
    // This is the table that is read when a model names none. Its keys stand at the top level,
    // without the `localization` map of the other tables.
    writeTable("OrvLocalization.plist",
               {{"hello", toValue({{"en", "Hello"}, {"fr", "Salut"}, {"zh-cn", "你好"}, {"zh-tw", "您好"}})},
                {"foreign", toValue({{"fr", "Oui"}})}});
    writeTable("own.plist", {{"hello", toValue({{"en", "Hi"}})}});
    LocalizationMgr texts;
    // The key `foreign` has only a French text, so English finds nothing and returns the key.
    const struct {
        const char *code, *key, *text;
    } cases[] = {
        {"fr-CA", "hello", "Salut"},  {"de-DE", "hello", "Hello"},  {"de", "hello", "Hello"},
        {"en", "foreign", "foreign"}, {"zh-Hans", "hello", "你好"}, {"zh-Hant", "hello", "您好"},
        {"fr", "bye", "bye"},
    };
    for (const auto& item : cases) {
        texts.setCurrentLanguageCode(item.code);
        EXPECT_EQ(texts.getString({true, false, "", item.key}), item.text) << item.code;
    }
    // The second flag selects the table named in the model. If it is set and the name is empty,
    // the key is returned and the default table isn't used instead.
    EXPECT_EQ(texts.getString({true, true, "own.plist", "hello"}), "Hi");
    EXPECT_EQ(texts.getString({true, true, "", "hello"}), "hello");
    EXPECT_EQ(texts.getString({false, false, "", "hello"}), "hello");
}

class LocalizedLabelTest : public LocalizationTest {
protected:
    LocalizedLabelTest() {
        installLocalizationHooks();
        // The shared manager outlives each test, and each writes its table under the same name, so
        // tables read earlier have to be dropped.
        LocalizationMgrV2::getInstance()->clearAllCache();
        LocalizationMgrV2::getInstance()->setCurrentLanguageCode("en");
        writeTable("texts.plist", {{"localization", Value(ValueMap{{"hello", toValue(hello)}})}});
        scene->addChild(label.get());
        label->setLocalizationModelV2(enabled);
    }
    ~LocalizedLabelTest() override { LabelLocalizer::install(nullptr); }

    BlockFonts blocks;
    BitmapFontFolder fonts;
    RefPtr<Label> label = Label::create();
};

TEST_F(LocalizedLabelTest, LabelsInTheSceneFollowTheLanguage) {
    label->setLocalizationString("hello");
    EXPECT_EQ(label->getString(), "Hello");
    // There is no text for Austria, so the label takes the German one.
    LocalizationMgrV2::getInstance()->setCurrentLanguageCode("de-AT");
    EXPECT_EQ(label->getString(), "Hallo");
}

TEST_F(LocalizedLabelTest, TheDefaultFontReturnsAfterALanguageWithItsOwnFont) {
    const std::string standard = fonts.write("standard.fnt", U"Helo", 5);
    // Each font has just the letters of its own greeting. English isn't in the list of fonts
    // below, so returning to it must restore the default font.
    const std::string german = fonts.write("german.fnt", U"Halo", 8);
    label->setDefaultFont(standard);
    label->setLocalizationFonts({true, {{"de", german}}});
    label->setLocalizationString("hello");
    LocalizationMgrV2::getInstance()->setCurrentLanguageCode("de");
    EXPECT_EQ(label->getBMFontFilePath(), german);
    LocalizationMgrV2::getInstance()->setCurrentLanguageCode("en");
    EXPECT_EQ(label->getBMFontFilePath(), standard);
}

TEST_F(LocalizedLabelTest, TheDefaultFontServesWhereNoLanguageHasOne) {
    const std::string font = fonts.write("a.fnt", U"Helo12", 5);
    label->setDefaultFont(font);
    // The first text is no key of the table and the second is one. Both must be shown in the
    // default font.
    for (const char* text : {"12", "hello"}) {
        label->setLocalizationString(text);
        EXPECT_EQ(label->getLabelType(), Label::LabelType::BMFont) << text;
        EXPECT_EQ(label->getBMFontFilePath(), font) << text;
    }
}

}  // namespace
}  // namespace engine
