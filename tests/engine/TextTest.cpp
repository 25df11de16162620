/*
 * Checks the engine's basic text functions: conversion between Unicode encodings, Base64, MD5,
 * formatting, and the splitting and trimming of texts and paths. The tests share no state, and
 * several run through a table of inputs. For bad input they also check that nothing is left in the
 * result.
 */
#include <gtest/gtest.h>

#include "engine/base/Base64.h"
#include "engine/base/Md5.h"
#include "engine/base/Strings.h"
#include "engine/base/Utf8.h"

namespace engine {
namespace {

TEST(Utf8Test, CharactersOfEveryLengthGoBothWays) {
    // The four characters take one, two, three and four bytes in UTF-8.
    const std::string text = "A\u00e9\u4e2d\U0001F36C";
    std::u32string codePoints;
    ASSERT_TRUE(utf8ToUtf32(text, &codePoints));
    EXPECT_EQ(codePoints, U"A\u00e9\u4e2d\U0001F36C");
    std::string back;
    ASSERT_TRUE(utf32ToUtf8(codePoints, &back));
    EXPECT_EQ(back, text);
}

TEST(Utf8Test, OneBadSequenceFailsTheWholeText) {
    const char* const cases[] = {
        "ok\xC3",            // truncated
        "ok\xC3(",           // without its second byte
        "\x80",              // starts with a continuation byte
        "\xC0\xAF",          // overlong encoding of "/"
        "\xE0\x80\xAF",      //
        "\xED\xA0\x80",      // surrogate
        "\xF4\x90\x80\x80",  // above U+10FFFF
        "\xFF",              //
    };
    for (const char* text : cases) {
        // Filled beforehand, so the test notices if a failed call leaves the old text or the part
        // before the error.
        std::u32string codePoints = U"old";
        EXPECT_FALSE(utf8ToUtf32(text, &codePoints)) << testing::PrintToString(text);
        EXPECT_TRUE(codePoints.empty());
    }
    std::string text = "old";
    EXPECT_FALSE(utf32ToUtf8(std::u32string(1, 0xD800), &text));
    EXPECT_TRUE(text.empty());
}

TEST(Utf8Test, UnpairedSurrogatesBecomeReplacementCharacters) {
    // The first unit is a low surrogate without a high one. The first 0xD83C is followed by
    // another high surrogate and stands alone, the second pairs with 0xDF6C, and the last has
    // nothing after it: three replacements in all.
    const std::u16string units = {0xDC00, u'a', 0xD83C, 0xD83C, 0xDF6C, 0xD83C};
    EXPECT_EQ(utf16ToUtf8(units), "\uFFFDa\uFFFD\U0001F36C\uFFFD");
}

TEST(Utf8Test, ATextIsCutBetweenCharacters) {
    // A bad byte does not fail the text here: it is replaced and counts as one character, so the
    // limit of 3 is reached at the "ä".
    EXPECT_EQ(firstCharacters("\U0001F36C\xFFä\U0001F36C", 3), "\U0001F36C\uFFFDä");
    EXPECT_EQ(firstCharacters("\U0001F36C\U0001F36C", 1), "\U0001F36C");
    EXPECT_EQ(firstCharacters("ab", 3), "ab");
}

std::vector<uint8_t> bytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

TEST(Base64Test, GoesBothWaysAtEveryRemainder) {
    // One or two bytes left over need two or one padding signs, three need none. The last pair
    // covers the signs "+" and "/".
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF\xFE", "+//+"}};
    for (const auto& [plain, encoded] : cases) {
        const std::vector<uint8_t> bytes = bytesOf(plain);
        EXPECT_EQ(encodeBase64(bytes.data(), bytes.size()), encoded);
        EXPECT_EQ(decodeBase64(encoded), bytes);
    }
}

TEST(Base64Test, LinesMayBeBroken) {
    for (const char* text : {"Zm9v\n", "Zm9\r\nv\r\n", " Z m\t9v", "Zm9v\n\n"})
        EXPECT_EQ(decodeBase64(text), bytesOf("foo")) << text;
    EXPECT_EQ(decodeBase64("Zg=\n=\n"), bytesOf("f"));
}

TEST(Base64Test, BadTextGivesNothing) {
    // In turn: missing or incomplete padding, padding without enough data, a form feed, which is
    // not among the accepted blanks, a sign of the URL alphabet, and data after the padding.
    for (const char* text : {"Zg", "Zg=", "Z===", "====", "Zm9v\f", "Zm-v", "Zg==Zg=="})
        EXPECT_TRUE(decodeBase64(text).empty()) << text;
}

TEST(Md5Test, DigestsOfBytesAndFiles) {
    EXPECT_EQ(md5("abc", 3), "900150983cd24fb0d6963f7d28e17f72");
    // An empty file has the digest of no bytes, while a file that cannot be opened gives an empty
    // text.
    EXPECT_EQ(md5OfFile("/dev/null"), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5OfFile("/no/such/file"), "");
}

TEST(StringsTest, FormatTakesTextsOfAnyLength) {
    EXPECT_EQ(format("%s-%d", "a", 5), "a-5");
    const std::string longText(1000, 'x');
    EXPECT_EQ(format("%s", longText.c_str()), longText);
}

TEST(StringsTest, PartsOfTexts) {
    // Empty parts are kept, even at the end: three commas give four parts.
    EXPECT_EQ(split("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(lastPathComponent("a/b/c.plist"), "c.plist");
    EXPECT_EQ(lastPathComponent("c.plist"), "c.plist");
    EXPECT_EQ(lastPathComponent("a/"), "");
    // The slash stays with the directory, so directory and last component joined give the path
    // again.
    EXPECT_EQ(directoryOf("a/b/c.plist"), "a/b/");
    EXPECT_EQ(directoryOf("c.plist"), "");
    EXPECT_EQ(trim("\r\n a b\t\n"), "a b");
    EXPECT_EQ(trim(" \n"), "");
    EXPECT_EQ(trim(""), "");
}

}  // namespace
}  // namespace engine
