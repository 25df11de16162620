#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <gmock/gmock.h>

#include "tests/tools/TemporaryFolder.h"
#include "torvex_sdk/TorvexClass/tools/GTFiles.h"

using testing::ElementsAre;

namespace {

TEST(GTStringsTest, SplitsAtAnyOfTheDelimiters) {
    EXPECT_THAT(split1("a,b,,c", ","), ElementsAre("a", "b", "", "c"));
    EXPECT_THAT(split1(",a;", ",;"), ElementsAre("", "a", ""));
    EXPECT_THAT(split1("", ","), ElementsAre(""));
    EXPECT_THAT(split1("a,b", ""), ElementsAre("a,b"));

    std::vector<std::string> pieces = {"before"};
    rt_split("a,b", ",", pieces);
    EXPECT_THAT(pieces, ElementsAre("before", "a", "b"));
}

TEST(GTStringsTest, ReplacesEachOccurrenceOnceAndDeletesUntilNoneIsLeft) {
    EXPECT_EQ(replaceString("aaa", "aa", "b"), "ba");
    EXPECT_EQ(replaceString("x.y.z", ".", "..") + GTReplace("x.y", ".", ""), "x..y..zxy");
    EXPECT_EQ(replaceString("abc", "", "-"), "abc");
    EXPECT_EQ(deleteSubString("aabb", "ab"), "");
    EXPECT_EQ(deleteSubString("a--b", "-"), "ab");
    EXPECT_EQ(deleteSubString("abc", ""), "abc");
}

TEST(GTStringsTest, ReadsTheNumberAtTheStart) {
    EXPECT_EQ(string2Int(" -12abc"), -12);
    EXPECT_EQ(string2Int("abc"), 0);
    EXPECT_FLOAT_EQ(string2Float("1.5 "), 1.5F);
    EXPECT_EQ(string2Float(""), 0);
}

TEST(GTStringsTest, CutsALongFormattedText) {
    EXPECT_EQ(GTFormat("%d,%s", 7, "x"), "7,x");
    EXPECT_EQ(GTFormat("%s", std::string(200'000, 'x').c_str()), std::string(102'399, 'x'));
}

TEST(GTFilesTest, WritingReplacesTheFile) {
    const TemporaryFolder folder;
    const std::string path = folder.path("file");
    EXPECT_EQ(readFileWithPath(path), "");
    write_string_to_file_append(path, "first");
    write_string_to_file_append(path, "a\nb");
    EXPECT_EQ(folder.read("file"), "a\nb\n");
    EXPECT_EQ(readFileWithPath(path), "ab");
}

}  // namespace
