/*
 * Checks that lists survive being stored as one text with "*" between the elements.
 */
#include "torvex_sdk/TorvexClass/tools/ListText.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ListTextTest, ListsAreStoredAsTexts) {
    // Floats keep six significant digits, so 1234567 is stored rounded.
    EXPECT_EQ(vector2StringNoParen<float>({1.5f, 2, 1234567}), "1.5*2*1.23457e+06");
    EXPECT_EQ(vector2StringNoParen<std::string>({"a", " ", "b c"}), "a* *b c");
    EXPECT_EQ(vector2StringNoParen<int>({}), "");

    // A "*" at the end adds no element, and what is no number is read as 0.
    EXPECT_THAT(string2Vector<float>("1.5*2*x*"), ElementsAre(1.5f, 2, 0));
    EXPECT_THAT(string2Vector<int>("5*9*"), ElementsAre(5, 9));
    EXPECT_THAT(string2Vector<int>("*7"), ElementsAre(0, 7));
    EXPECT_THAT(string2Vector<std::string>("a* *b c"), ElementsAre("a", " ", "b c"));
    EXPECT_THAT(string2Vector<int>(""), IsEmpty());
}

TEST(ListTextTest, AnyTextCanBePartOfAList) {
    const std::vector<std::string> texts = {"*", "a*b c+d", "100%", "%2A", "", "a+b", " "};
    EXPECT_EQ(string2Vector<std::string>(vector2StringNoParen(texts)), texts);
    // A "%" without two hex digits behind it stays as it is.
    EXPECT_THAT(string2Vector<std::string>("100%*5% of it*a+b"), ElementsAre("100%", "5% of it", "a+b"))
        << "Older versions of the app have stored texts as they are.";
}
