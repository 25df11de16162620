/*
 * Checks that JSON can be read without testing types first: a missing or mistyped value comes out
 * as empty, zero or null, and numbers are fitted into the target type.
 */
#include "torvex_sdk/TorvexClass/tools/Json.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <utility>

namespace {

Json parse(const std::string& text) {
    Json value;
    // A text that cannot be parsed fails the test here but still returns a value, so the caller
    // goes on.
    EXPECT_TRUE(parseJsonText(text, &value)) << text;
    return value;
}

TEST(JsonTest, WhatIsMissingOrOfAnotherTypeIsEmpty) {
    const Json reply = parse(R"({"text": "a", "number": 7.9, "list": [1, "b"], "object": {"on": true}})");
    EXPECT_EQ(jsonString(reply, "text"), "a");
    EXPECT_EQ(jsonInt(reply, "number"), 7);
    EXPECT_EQ(jsonString(jsonAt(reply, "list"), 1), "b");
    EXPECT_TRUE(jsonBool(jsonAt(reply, "object"), "on"));
    EXPECT_EQ(jsonArray(reply, "list").size(), 2);

    EXPECT_EQ(jsonString(reply, "number"), "");
    EXPECT_EQ(jsonInt(reply, "text"), 0);
    EXPECT_EQ(jsonDouble(reply, "missing"), 0);
    EXPECT_TRUE(jsonArray(reply, "object").empty());
    EXPECT_TRUE(jsonObject(reply, "list").empty());
    // The list has 2 elements, so index 2 is one past its end and gives null.
    EXPECT_TRUE(jsonAt(jsonAt(reply, "list"), 2).is_null());
    EXPECT_TRUE(jsonAt(jsonAt(reply, "text"), "deeper").is_null());
}

template <typename Value>
concept GivesMember = requires(Value&& value) {
    // Asks just whether the call compiles. For Value = Json the argument is a temporary, for const
    // Json& it is an lvalue.
    jsonAt(std::forward<Value>(value), "key");
};
template <typename Value>
concept GivesElements = requires(Value&& value) {
    jsonArray(std::forward<Value>(value));
};
template <typename Value>
concept GivesMembers = requires(Value&& value) {
    jsonObject(std::forward<Value>(value));
};
static_assert(GivesMember<const Json&> && GivesElements<const Json&> && GivesMembers<const Json&>);
static_assert(!GivesMember<Json> && !GivesElements<Json> && !GivesMembers<Json>, "a reference would dangle");

TEST(JsonTest, NumbersStayInTheRangeOfTheirType) {
    // Values outside the range stop at its nearest end: 3000000000 becomes the highest int but
    // stays whole as int64_t. The last number is 2^64 - 1, too large for either type.
    const Json numbers = parse("[3000000000, -3000000000, 1e300, -1e300, 18446744073709551615]");
    constexpr int highest = std::numeric_limits<int>::max();
    constexpr int lowest = std::numeric_limits<int>::min();
    const int expected[] = {highest, lowest, highest, lowest, highest};
    for (size_t i = 0; i < numbers.size(); i++)
        EXPECT_EQ(jsonInt(numbers, i), expected[i]) << numbers[i];
    EXPECT_EQ(jsonInt64(numbers, 0), 3'000'000'000);
    EXPECT_EQ(jsonInt64(numbers, 2), std::numeric_limits<int64_t>::max());
    EXPECT_EQ(jsonInt64(numbers, 4), std::numeric_limits<int64_t>::max());
    EXPECT_EQ(jsonInt(Json(std::numeric_limits<double>::quiet_NaN())), 0);
}

}  // namespace
