#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Utf8.h"
#include "engine_ext/localization/CArabicReshaper.h"
#include "engine_ext/localization/CArabicTransformer.h"

namespace {

std::string utf8(std::u32string_view text) {
    std::string result;
    EXPECT_TRUE(engine::utf32ToUtf8(text, &result));
    return result;
}

std::u32string utf32(const std::string& text) {
    std::u32string result;
    EXPECT_TRUE(engine::utf8ToUtf32(text, &result));
    return result;
}

/// Returns the code points as a string, to make failure messages readable.
std::string spell(std::u32string_view text) {
    std::string result;
    char number[16];
    for (const char32_t c : text) {
        std::snprintf(number, sizeof number, "%04X ", static_cast<unsigned>(c));
        result += number;
    }
    return result;
}

std::string reshape(std::u32string_view text, const CReshaperConfig& config = {}) {
    return spell(utf32(CArabicReshaper(config).reshape(utf8(text))));
}

TEST(CArabicReshaperTest, DrawsEachLetterForItsPlace) {
    const struct {
        const char* what;
        std::u32string_view text, drawn;
    } cases[] = {
        {"nothing", U"", U""},
        {"alone", U"\u0628", U"\uFE8F"},
        {"three joined letters", U"\u0628\u0628\u0628", U"\uFE91\uFE92\uFE90"},
        {"alef ends a group", U"\u0628\u0627\u0628", U"\uFE91\uFE8E\uFE8F"},
        {"hamza joins nobody", U"\u0628\u0621\u0628", U"\uFE8F\uFE80\uFE8F"},
        {"other characters part words", U"\u0628 a\u0628", U"\uFE8F a\uFE8F"},
        {"tatweel joins both sides", U"\u0628\u0640\u0628", U"\uFE91\u0640\uFE90"},
        {"a joiner joins and goes", U"\u0628\u200D \u0628", U"\uFE91 \uFE8F"},
        {"lam with alef", U"\u0644\u0627", U"\uFEFB"},
        {"lam with alef, joined", U"\u0628\u0644\u0627", U"\uFE91\uFEFC"},
        {"two ligatures", U"\u0644\u0627 \u0644\u0622", U"\uFEFB \uFEF5"},
        {"the longest ligature", U"\u0627\u0644\u0644\u0647", U"\uFDF2"},
        {"marks come one letter early", U"\u0628\u064E\u0628\u064F", U"\u064E\uFE91\u064F\uFE90"},
        {"a mark without letter", U"\u064E\u0628", U"\uFE8F"},
        {"a joiner before a ligature", U"\u0628\u200D\u0644\u0627", U"\uFE91\uFEFC"},
        {"a joiner within a ligature", U"\u0644\u200D\u0627", U"\uFEDF\uFE8E"},
        {"a joiner after a mark", U"\u0644\u064E\u200D\u0627", U"\u064E\uFEDF\uFE8E"},
        {"a joiner before a mark", U"\u0644\u200D\u064E\u0627", U"\u064E\uFEDF\uFE8E"},
        {"a non-joiner", U"\u0644\u200C\u0627", U"\uFEDD\u200C\uFE8D"},
    };
    for (const auto& item : cases)
        EXPECT_EQ(reshape(item.text), spell(item.drawn)) << item.what;
}

TEST(CArabicReshaperTest, FollowsItsConfiguration) {
    const std::u32string_view word = U"\u0628\u064E\u0640\u0628";
    CReshaperConfig config;
    config.shiftHarakatPosition = false;
    EXPECT_EQ(reshape(word, config), spell(U"\uFE91\u064E\u0640\uFE90"));
    config.deleteHarakat = config.deleteTatweel = true;
    EXPECT_EQ(reshape(word, config), spell(U"\uFE91\uFE90"));
    config.useUnshapedInsteadOfIsolated = true;
    EXPECT_EQ(reshape(U"\u0628", config), spell(U"\u0628"));
    config.supportZwj = false;
    EXPECT_EQ(reshape(U"\u0628\u200D", config), spell(U"\u0628"));
    config.supportLigatures = false;
    EXPECT_EQ(reshape(U"\u0644\u0627", config), spell(U"\uFEDF\uFE8E"));
    config = {};
    config.ligatures = {"RIAL SIGN"};
    EXPECT_EQ(reshape(U"\u0631\u064A\u0627\u0644", config), spell(U"\uFDFC"));
}

TEST(CArabicReshaperTest, TheSecondLanguageHasLettersOfItsOwn) {
    CArabicReshaper reshaper;
    reshaper.setLanguage("ARABICV2");
    EXPECT_EQ(spell(utf32(reshaper.reshape(utf8(U"\u0628 \u0628\u06CE\u06D5")))),
              spell(U"\u0628 \uFE91\uE006\uE000"));
}

TEST(CArabicTransformerTest, PutsEachLineInDrawingOrder) {
    const struct {
        std::u32string_view text, drawn;
    } cases[] = {
        {U"", U""},
        {U"12", U"12"},
        {U"\u0628\u0628 12", U"12 \uFE90\uFE91"},
        {U"\u0628\u0628\nab", U"\uFE90\uFE91\nab"},
        {U"\n\u0628(\n", U"\n)\uFE8F\n"},
        {U"\u0644\u200D\u0627", U"\uFE8E\uFEDF"},
        // A mark goes with its letter, also if a joiner stands between them.
        {U"\u0628\u064E\u0628", U"\uFE90\u064E\uFE91"},
        {U"\u0628\u200D\u064E\u0628", U"\uFE90\u064E\uFE91"},
        {U"\u0628\u200C\u064E\u0628", U"\uFE8F\u064E\uFE8F\u200C"},
    };
    for (const auto& item : cases)
        EXPECT_EQ(spell(utf32(CArabicTransformer::TransformToString(utf8(item.text)))), spell(item.drawn))
            << spell(item.text);
}

TEST(CArabicTransformerTest, LongTextsKeepEveryLetter) {
    const std::u32string text(5000, U'\u0628');
    EXPECT_EQ(utf32(CArabicTransformer::TransformToString(utf8(text))).size(), text.size());
}

TEST(CArabicTransformerTest, TextThatIsNotValidStays) {
    EXPECT_EQ(CArabicTransformer::TransformToString("\xD8"), "\xD8");
}

/// The letter forms from the shaping library must match those in our own tables.
TEST(CArabicTransformerTest, BothWaysToJoinLettersAgree) {
    for (const auto& [letter, forms] : CArabicLetters::getArabicLetter()) {
        if (letter < 0x0621 || letter > 0x064A)
            continue;
        const std::u32string word = {U'\u0628', letter, U'\u0628'};
        std::u32string drawn = utf32(CArabicTransformer::TransformToString(utf8(word)));
        std::reverse(drawn.begin(), drawn.end());
        EXPECT_EQ(reshape(word), spell(drawn)) << spell(word);
    }
}

}  // namespace
