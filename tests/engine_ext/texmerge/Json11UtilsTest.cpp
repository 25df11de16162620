/*
 * Checks how a JSON document converts its values to numbers, bytes and string sets. A value of the
 * wrong kind gives the caller's default, and a failed parse leaves the content as it was.
 */
#include "engine_ext/texmerge/Json11Utils.h"

#include <gtest/gtest.h>

namespace mtp {
namespace {

TEST(Json11UtilsTest, ReadsNumbersAndBytes) {
    Json11Utils document;
    ASSERT_TRUE(document.initWithString(
        R"({"half": 12.9, "huge": 1e300, "text": "12", "bytes": "AAH/", "no bytes": "?"})"));
    EXPECT_EQ(12, document.getIntegerForKey("half", 5));
    // 1e300 does not fit an int and is clamped to the largest one, not replaced by the default 5.
    EXPECT_EQ(2147483647, document.getIntegerForKey("huge", 5));
    EXPECT_EQ(5, document.getIntegerForKey("text", 5));
    EXPECT_EQ(12.9f, document.getFloatForKey("half", 5));
    EXPECT_EQ(5, document.getFloatForKey("missing", 5));
    EXPECT_EQ((std::vector<uint8_t>{0, 1, 255}), document.getDataForKey("bytes", {7}));
    EXPECT_EQ((std::vector<uint8_t>{7}), document.getDataForKey("no bytes", {7}));
}

TEST(Json11UtilsTest, KeepsItsContentWhenATextIsNotValid) {
    Json11Utils document;
    document.setJsonForKey("b", 1);
    document.setJsonForKey("a", "x");
    const std::string tooDeep = std::string(100'000, '[') + std::string(100'000, ']');
    for (const std::string& text : {std::string(), std::string("{\"b\": 2"), std::string("\xFF"), tooDeep})
        EXPECT_FALSE(document.initWithString(text)) << text.substr(0, 20);
    EXPECT_EQ(R"({"a": "x", "b": 1})", document.dumpString());

    // An array is valid JSON, so parsing succeeds, but it has no keys and replaces the content
    // with an empty object.
    EXPECT_TRUE(document.initWithString("[1]"));
    EXPECT_EQ("{}", document.dumpString());
}

TEST(Json11UtilsTest, MakesASetOfAnArray) {
    std::set<std::string> names = {"old"};
    EXPECT_TRUE(json2SetString({"a", 1, "a"}, &names));
    EXPECT_FALSE(json2SetString({{"b", 1}}, &names));
    // The number 1 enters as an empty string, and "old" stays because the array is added to the
    // set.
    EXPECT_EQ((std::set<std::string>{"", "a", "old"}), names);
}

}  // namespace
}  // namespace mtp
