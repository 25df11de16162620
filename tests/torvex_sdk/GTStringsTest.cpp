#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <gmock/gmock.h>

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

TEST(GTStringsTest, DeletesUntilNoneIsLeft) {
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

}  // namespace
