/*
 * Checks two helpers for configured events: turning a JSON object into a map with numbers as keys,
 * and matching a whole text against a pattern. Most of the inputs are damaged or excessive, and
 * they have to end in a missing entry or a plain false instead of an exception or a crash. The
 * tests share no state.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"

#include <gmock/gmock.h>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace ad::event;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

TEST(AWEUtilsTest, OnlyMembersWithNumbersAsNamesAreTableEntries) {
    // "7" and "07" name the same number, and the value under "7" has to win. A value that is no
    // number, such as "x", still makes an entry, with 0.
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
    // Nested this deeply, a recursive parser would run out of stack.
    EXPECT_FALSE(AWETextPattern(std::string(1'000'000, '(')).matches("("));
}

TEST(AWETextPatternTest, AListMayNameHundredsOfCampaigns) {
    std::string list = "RIG.*";
    for (int i = 0; i < 700; i++)
        list += "|Sale_with_a_long_name_" + std::to_string(i);
    EXPECT_TRUE(AWETextPattern(list).matches("RIG_7"));
    EXPECT_TRUE(AWETextPattern(list).matches("Sale_with_a_long_name_699"));
    EXPECT_FALSE(AWETextPattern(list).matches("Sale_with_a_long_name_"));
    EXPECT_FALSE(AWETextPattern(list + "|*").matches("RIG_7"));
    EXPECT_FALSE(AWETextPattern(list + std::string(10'000, '|')).matches("RIG_7")) << "It takes memory.";
    // Here the | belongs to a group, a class or an escape, so it must not split the pattern into
    // two names.
    for (const std::string noList : {"a(.|c)d", "a[|]d", R"(a\|d)"})
        EXPECT_TRUE(AWETextPattern(noList).matches("a|d")) << noList;
    for (int i = 0; i < 100; i++)
        list += "|a{90000}";
    EXPECT_FALSE(AWETextPattern(list).matches("RIG_7")) << "It takes gigabytes.";
}

TEST(AWETextPatternTest, AnyTextIsSafe) {
    const AWETextPattern pattern("(a|[^b])*");
    EXPECT_TRUE(pattern.matches(std::string(1000, 'a')));
    EXPECT_FALSE(pattern.matches(std::string(10'000'000, 'a')));
    EXPECT_TRUE(pattern.matches(std::string("\0\xff\x80\n", 4)));
}
