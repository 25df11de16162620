/*
 * Checks that a callback waiting for a remote config fetch is used up by one completion, and that
 * a JSON parameter is either parsed or answered with an error text. The test plays the Java side:
 * it counts the fetches asked for and reports their end itself through
 * callbackWithFetchActiveFinished.
 */
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "tests/tools/FakeJavaSide.h"

using testing::ElementsAre;

namespace {

class OrvGoogleRemoteConfigTest : public testing::Test {
protected:
    size_t countFetches() const { return java.callsOf("remoteConfigFetchAndActivate").size(); }

    FakeJavaSide java;
    orvgoogle::OrvGoogleRemoteConfig* const config = orvgoogle::OrvGoogleRemoteConfig::getInstance();
    std::vector<std::string> heard;
};

TEST_F(OrvGoogleRemoteConfigTest, EachCallbackHearsOfTheNextFetchOnly) {
    EXPECT_EQ(countFetches(), 1);
    config->registeFetchCallBack([&] {
        heard.emplace_back("first");
        config->registeFetchCallBack([&] { heard.emplace_back("late"); });
    });
    EXPECT_EQ(countFetches(), 1);
    config->forchFetchAndActive([&] { heard.emplace_back("second"); });
    EXPECT_EQ(countFetches(), 2);

    // One completion serves both waiting callbacks in the order they came. The one registered from
    // inside "first" has to wait for the next completion, and the third finds nobody left.
    config->callbackWithFetchActiveFinished();
    EXPECT_THAT(heard, ElementsAre("first", "second"));
    config->callbackWithFetchActiveFinished();
    config->callbackWithFetchActiveFinished();
    EXPECT_THAT(heard, ElementsAre("first", "second", "late"));
}

TEST_F(OrvGoogleRemoteConfigTest, ReadsJsonOrTellsWhatIsWrong) {
    nlohmann::json value;
    java.answer("getGoogleRemoteConfigString", std::string(R"({"floor": [1]})"));
    EXPECT_EQ(config->getJson("strategy", &value), "");
    EXPECT_EQ(value["floor"][0], 1);
    // A lone brace is no JSON, so the value of the call before is replaced by null.
    java.answer("getGoogleRemoteConfigString", std::string("{"));
    EXPECT_NE(config->getJson("strategy", &value), "");
    EXPECT_TRUE(value.is_null());
}

}  // namespace
