/*
 * Checks the two JSON writers, spaced and compact, and the parser with its limits on nesting and
 * size.
 */
#include "engine_ext/JsonText.h"

#include <gtest/gtest.h>

#include <limits>

#include <nlohmann/json.hpp>

using nlohmann::json;

TEST(JsonTextTest, SpacesStandBehindCommasAndColonsOnly) {
    const json value = json::parse(R"({"b":[1,{"x":null},[],{}],"a,:":"1,2:\"3"})");
    EXPECT_EQ(spacedJsonText(value), R"({"a,:": "1,2:\"3", "b": [1, {"x": null}, [], {}]})");
    EXPECT_EQ(compactJsonText(value), R"({"a,:":"1,2:\"3","b":[1,{"x":null},[],{}]})");
    // The ordered type keeps the order of insertion, while the plain one above sorts its keys,
    // which puts `a,:` before `b`.
    EXPECT_EQ(compactJsonText(nlohmann::ordered_json{{"b", 1}, {"a", 2}}), R"({"b":1,"a":2})");
}

TEST(JsonTextTest, WritesWhatJsonCannotHold) {
    const json value = {5.0, 0.1, 1e30, std::numeric_limits<double>::infinity(), "\xff"};
    EXPECT_EQ(compactJsonText(value), "[5,0.10000000000000001,1e+30,null,\"\xef\xbf\xbd\"]");
}

/// Returns a list with the element `count` times.
std::string listOf(const std::string& element, int count) {
    std::string text = "[" + element;
    for (int i = 1; i < count; i++)
        text += "," + element;
    return text + "]";
}

TEST(JsonTextTest, TextsThatAreBrokenTooDeepOrTooLargeAreNull) {
    // The value starts out as something other than null, so a failed parse must reset it and not
    // merely leave it alone.
    json value = 1;
    for (const std::string& text : {std::string("{\"a\":"), std::string(),
                                    std::string(201, '[') + std::string(201, ']'), listOf("0", 500'001)}) {
        EXPECT_FALSE(parseJsonText(text, &value));
        EXPECT_TRUE(value.is_null());
    }
    EXPECT_TRUE(parseJsonText("[1]", &value));
    EXPECT_EQ(value, json({1}));
    EXPECT_TRUE(parseJsonText(std::string(200, '[') + std::string(200, ']'), &value));
    // Each string holds brackets, a comma and an escaped quote. A counter that looked at these
    // characters without skipping strings would go past the limit.
    EXPECT_TRUE(parseJsonText(listOf(R"("[,\"{,")", 499'999), &value))
        << "Texts count once, whatever they hold.";
}
