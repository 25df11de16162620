/*
 * Checks how a Value reads as each other type, and how it behaves when it is copied, moved or
 * assigned from a part of itself.
 */
#include "engine/base/Value.h"

#include <gtest/gtest.h>

#include <limits>

namespace engine {
namespace {

TEST(ValueTest, EveryReadingConverts) {
    // Fractions are cut towards zero, so -2.75 gives -2. The truth of a number is taken before
    // that cut: 0.1 is true although it reads as 0. Text gives the number it starts with, after
    // blanks and a sign, and 0 if there is none. The word "true" is true without being a number.
    const struct {
        Value value;
        int32_t asInt;
        float asFloat;
        bool asBool;
        const char* asString;
    } cases[] = {
        {Value(), 0, 0, false, ""},
        {Value(uint8_t{200}), 200, 200, true, "200"},
        {Value(-7), -7, -7, true, "-7"},
        {Value(-2.75f), -2, -2.75f, true, "-2.75"},
        {Value(0.1f), 0, 0.1f, true, "0.1"},
        {Value(true), 1, 1, true, "true"},
        {Value(false), 0, 0, false, "false"},
        {Value("12.9"), 12, 12.9f, true, "12.9"},
        {Value(" +5 px"), 5, 5, true, " +5 px"},
        {Value("true"), 0, 0, true, "true"},
        {Value("0"), 0, 0, false, "0"},
        {Value("candy"), 0, 0, false, "candy"},
        {Value(static_cast<const char*>(nullptr)), 0, 0, false, ""},
        {Value(ValueVector{Value(1)}), 0, 0, false, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.asString);
        EXPECT_EQ(c.value.asInt(), c.asInt);
        EXPECT_FLOAT_EQ(c.value.asFloat(), c.asFloat);
        EXPECT_EQ(c.value.asBool(), c.asBool);
        EXPECT_EQ(c.value.asString(), c.asString);
    }
}

TEST(ValueTest, NumbersThatDoNotFit) {
    // Bytes wrap around, 300 - 256 = 44, while integers stop at their limits and NaN becomes 0. A
    // bare cast of such floats to an integer would be undefined in C++.
    EXPECT_EQ(Value(300).asByte(), 44);
    EXPECT_EQ(Value(1e20f).asInt(), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(Value("-99999999999").asInt(), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(Value(std::numeric_limits<float>::quiet_NaN()).asInt(), 0);
}

TEST(ValueTest, EmptyIsNotAnEmptyText) {
    EXPECT_TRUE(Value().isNull());
    EXPECT_FALSE(Value("").isNull());
    EXPECT_FALSE(Value() == Value(""));
}

TEST(ValueTest, CopiesAreApart) {
    Value value;
    // An empty value becomes a map or a vector when it is asked to make one, so nothing has to be
    // set up first.
    value.makeMap()["position"].makeVector().emplace_back(3);
    const Value copy = value;
    EXPECT_TRUE(copy == value);
    value.makeMap()["position"].makeVector().emplace_back(4);
    // The copy reaches down to the inner vector; with shared contents the size would be 2.
    EXPECT_EQ(copy.asValueMap().at("position").asValueVector().size(), 1u);
    EXPECT_FALSE(copy == value);
}

TEST(ValueTest, CanBeReplacedByItsOwnEntry) {
    Value value(
        ValueVector{Value(ValueVector{Value(1), Value("a text that is too long to be stored in place")})});
    // The source lives inside the target, so it has to be secured before the old vector is
    // destroyed. The move below needs the same care.
    value = value.asValueVector()[0];
    ASSERT_EQ(value.asValueVector().size(), 2u);
    value = std::move(value.makeVector()[1]);
    EXPECT_EQ(value.asString(), "a text that is too long to be stored in place");
}

TEST(ValueTest, MovedFromValueIsUsable) {
    Value value(ValueMap{{"a", Value(1)}});
    const Value taken = std::move(value);
    // A moved value reads as an empty map and can be filled again without any effect on the one
    // that took its contents.
    EXPECT_TRUE(value.asValueMap().empty());
    value.makeMap()["b"] = Value(2);
    EXPECT_EQ(taken.asValueMap().size(), 1u);
}

}  // namespace
}  // namespace engine
