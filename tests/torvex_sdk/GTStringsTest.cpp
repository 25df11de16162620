/*
 * Pins down the edge cases of the string, number and file helpers.
 */
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <gmock/gmock.h>

#include "tests/tools/TemporaryFolder.h"

using testing::ElementsAre;

namespace {

TEST(GTStringsTest, SplitsAtAnyOfTheDelimiters) {
    // Neighbouring delimiters and those at either end yield empty pieces; without delimiters the
    // text stays whole.
    EXPECT_THAT(split1("a,b,,c", ","), ElementsAre("a", "b", "", "c"));
    EXPECT_THAT(split1(",a;", ",;"), ElementsAre("", "a", ""));
    EXPECT_THAT(split1("", ","), ElementsAre(""));
    EXPECT_THAT(split1("a,b", ""), ElementsAre("a,b"));

    std::vector<std::string> pieces = {"before"};
    rt_split("a,b", ",", pieces);
    EXPECT_THAT(pieces, ElementsAre("before", "a", "b"));
}

TEST(GTStringsTest, DeletesUntilNoneIsLeft) {
    // Removing the inner "ab" of "aabb" joins a new "ab", which is removed too.
    EXPECT_EQ(deleteSubString("aabb", "ab"), "");
    EXPECT_EQ(deleteSubString("a--b", "-"), "ab");
    EXPECT_EQ(deleteSubString("abc", ""), "abc");
}

TEST(GTStringsTest, ReplacesWhatDoesNotOverlap) {
    // The search goes on after the replaced part: the first two letters become "b", the third
    // remains.
    EXPECT_EQ(replaceString("aaa", "aa", "b"), "ba");
    EXPECT_EQ(replaceString("x.y.z", ".", ""), "xyz");
    EXPECT_EQ(GTReplace("a'b", "'", "''"), "a''b");
    EXPECT_EQ(replaceString("abc", "x", "y"), "abc");
    EXPECT_EQ(replaceString("abc", "", "y"), "abc");
}

TEST(GTStringsTest, WritesAndReadsFiles) {
    const TemporaryFolder folder;
    const std::string path = folder.path("text");
    EXPECT_EQ(readFileWithPath(path), "");
    EXPECT_EQ(write_string_to_file_append(path, "replaced by the next one"), 0);
    // This replaces the earlier text and adds a line feed; reading drops line feeds but keeps the
    // carriage return.
    EXPECT_EQ(write_string_to_file_append(path, "a\r\nb"), 0);
    EXPECT_EQ(folder.read("text"), "a\r\nb\n");
    EXPECT_EQ(readFileWithPath(path), "a\rb");
    EXPECT_EQ(write_string_to_file_append(folder.path("missing/text"), "a"), -1);
}

TEST(GTStringsTest, ReadsAndWritesNumbers) {
    EXPECT_EQ(string2Int(" -12abc"), -12);
    EXPECT_EQ(string2Int("abc"), 0);
    EXPECT_FLOAT_EQ(string2Float("1.5 "), 1.5F);
    EXPECT_EQ(string2Float(""), 0);
    // Zeros fill up to width 4 in front of the sign; longer numbers are not cut.
    EXPECT_EQ(rt_num2string(-7, 4), "00-7");
    EXPECT_EQ(rt_num2string(12345, 4), "12345");
}

}  // namespace
