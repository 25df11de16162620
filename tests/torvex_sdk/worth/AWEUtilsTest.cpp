#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"

#include <gmock/gmock.h>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad::event;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(AWEUtilsTest, ListsAreStoredAsTexts) {
    EXPECT_EQ(vector2StringNoParen<float>({1.5f, 2, 1234567}), "1.5*2*1.23457e+06");
    EXPECT_EQ(vector2StringNoParen<std::string>({"a", " ", "b c"}), "a* *b c");
    EXPECT_EQ(vector2StringNoParen<int>({}), "");

    EXPECT_THAT(string2Vector<float>("1.5*2*x*"), ElementsAre(1.5f, 2, 0));
    EXPECT_THAT(string2Vector<int>("5*9*"), ElementsAre(5, 9));
    EXPECT_THAT(string2Vector<int>("*7"), ElementsAre(0, 7));
    EXPECT_THAT(string2Vector<std::string>("a* *b c"), ElementsAre("a", " ", "b c"));
    EXPECT_THAT(string2Vector<int>(""), IsEmpty());
}

TEST(AWEUtilsTest, AnyTextCanBePartOfAList) {
    const std::vector<std::string> texts = {"*", "a*b c+d", "100%", "%2A", "", "a+b", " "};
    EXPECT_EQ(string2Vector<std::string>(vector2StringNoParen(texts)), texts);
    EXPECT_THAT(string2Vector<std::string>("100%*5% of it*a+b"), ElementsAre("100%", "5% of it", "a+b"))
        << "Older versions of the app have stored texts as they are.";
}

TEST(AWEUtilsTest, OnlyMembersWithNumbersAsNamesAreTableEntries) {
    const Json table = {{"7", 1.5}, {"-1", 2},          {"07", 2.5}, {"7th", 3},
                        {"", 4},    {"99999999999", 5}, {"8", "x"}};
    EXPECT_THAT(_jsonObject2IntFloatMap(table), ElementsAre(Pair(-1, 2), Pair(7, 1.5f), Pair(8, 0)));
    EXPECT_THAT(_jsonObject2IntIntMap(table), ElementsAre(Pair(-1, 2), Pair(7, 1), Pair(8, 0)));
    EXPECT_THAT(_jsonObject2IntFloatMap(Json::array({1, 2})), IsEmpty());
}

TEST(AWETextPatternTest, DescribesWholeTexts) {
    const AWETextPattern pattern("RIG.*|MIG");
    EXPECT_TRUE(pattern.matches("RIG_7"));
    EXPECT_FALSE(pattern.matches("MIG_7"));
    EXPECT_FALSE(pattern.matches("x RIG"));
    EXPECT_FALSE(AWETextPattern("(").matches("("));
    EXPECT_FALSE(AWETextPattern(std::string(1'000'000, '(')).matches("("));
}

TEST(AWETextPatternTest, AnyTextIsSafe) {
    const AWETextPattern pattern("(a|[^b])*");
    EXPECT_TRUE(pattern.matches(std::string(1000, 'a')));
    EXPECT_FALSE(pattern.matches(std::string(10'000'000, 'a')));
    EXPECT_TRUE(pattern.matches(std::string("\0\xff\x80\n", 4)));
}
