#include "engine_ext/JsonText.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

TEST(JsonTextTest, SpacesStandBehindCommasAndColonsOnly) {
    const auto value = nlohmann::json::parse(R"({"b":[1,{"x":null},[],{}],"a,:":"1,2:\"3"})");
    EXPECT_EQ(spacedJsonText(value), R"({"a,:": "1,2:\"3", "b": [1, {"x": null}, [], {}]})");
    EXPECT_EQ(spacedJsonText("\xff"), "\"\xef\xbf\xbd\"") << "no UTF-8";
}
