/*
 * Pins down the edge cases of the QS text helpers: filling placeholders, splitting, and converting
 * between numbers and text.
 */
#include "Classes/DarvCore/QS.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

TEST(QSTest, ReplacesPlaceholders) {
    // A single value fills only the first placeholder.
    EXPECT_EQ(QS::replace("level # of #", "#", 12), "level 12 of #");
    EXPECT_EQ(QS::replace("got %d", "%d", 7), "got 7");
    // A placeholder cut off by the end of the text is still replaced.
    EXPECT_EQ(QS::replace("cut %", "%d", 7), "cut 7");
    EXPECT_EQ(QS::replace("none", "#", 7), "none");

    EXPECT_EQ(QS::replace("#/#", "#", {"3", "5"}), "3/5");
    // Each character of "#@" is a placeholder of its own. The values are used in order, and
    // placeholders left over become empty.
    EXPECT_EQ(QS::replace("#/@/#", "#@", {"3"}), "3//");
    EXPECT_EQ(QS::replace("plain", "#", {"3", "5"}), "plain");
}

TEST(QSTest, SplitsAtEachDelimiter) {
    EXPECT_THAT(QS::split1("a,,b,", ","), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(QS::split1("", ","), ElementsAre(""));
    EXPECT_THAT(QS::split1("a,b", ""), ElementsAre("a,b"));
    EXPECT_THAT(QS::split2Int("1;2,x", ";,"), ElementsAre(1, 2, 0));
    EXPECT_THAT(QS::split2float("0.5|-2", "|"), ElementsAre(0.5f, -2));

    std::vector<std::string> pieces = {"first"};
    QS::split("a,b", ",", pieces);
    EXPECT_THAT(pieces, ElementsAre("first", "a", "b"));
}

TEST(QSTest, WritesAndReadsNumbers) {
    EXPECT_EQ(QS::_2S(7, 3), "007");
    EXPECT_EQ(QS::_2S(1234, 3), "1234");
    // The zeros go before the sign: "-5" has two characters, so one zero is added.
    EXPECT_EQ(QS::_2S(-5, 3), "0-5");
    EXPECT_EQ(QS::_2S(0.5f, 0), "0.5");
    EXPECT_EQ(QS::_2S(~0ull, 0), "18446744073709551615");
    EXPECT_EQ(QS::_num("a-1.5b"), -1.5);
    EXPECT_EQ(QS::_num("none"), 0);
    EXPECT_EQ(QS::_fS("%s: %02d", "time", 5), "time: 05");
    // The format asks for 200000 characters, but the result is cut at 102399.
    EXPECT_EQ(QS::_fS("%0200000d", 1).size(), 102399u);
}

}  // namespace
