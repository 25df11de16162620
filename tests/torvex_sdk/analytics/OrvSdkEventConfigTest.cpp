/*
 * Checks how "sdk_event.json" decides which analytics events go out and with which properties. The
 * list is looked up by event name; checked() then passes an event's properties through the filter
 * and the base properties, as a sender would. The other tests give it missing, damaged or misspelt
 * lists, which must activate nothing or fall back to the packaged list, and be reported.
 */
#include "torvex_sdk/TorvexClass/analytics/OrvSdkEventConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

class OrvSdkEventConfigTest : public testing::Test {
protected:
    /// Returns the properties with which the list lets the event go out.
    static Json checked(const std::string& name, EventProperties properties) {
        // The filter comes first, so that it judges the event's own properties before the base
        // ones are added. The 3 below comes out as "idx" if that is among the chosen base
        // properties.
        OrvSdkEventConfig::checkBaseEventProperties(name, properties);
        OrvSdkEventConfig::addBaseEventProperties(properties, 3);
        return properties;
    }

    FakeClock clock;
    MemorySettings settings;
    TestAssets assets;
    FakeJavaSide java;
};

TEST_F(OrvSdkEventConfigTest, AnEventKeepsTheListedPropertiesOnly) {
    assets.write("sdk_event.json", R"({
        "activated": {"short": ["level_id"], "whole": true},
        "base_properties": ["ver", "time"]
    })");
    EXPECT_TRUE(OrvSdkEventConfig::isSendEvent("short"));
    EXPECT_FALSE(OrvSdkEventConfig::isSendEvent("base_properties"));

    const EventProperties properties{{"level_id", 1}, {"moves", 2}, {"time", "noon"}};
    // "moves" is dropped, as "short" lists just "level_id". "time" stays because it is a base
    // property, and its value "noon" is not replaced by the clock's. "ver" is added.
    EXPECT_EQ(checked("short", properties), Json::parse(R"({"level_id":1,"time":"noon","ver":12})"));
    EXPECT_EQ(checked("whole", properties),
              Json::parse(R"({"level_id":1,"moves":2,"time":"noon","ver":12})"));
}

TEST_F(OrvSdkEventConfigTest, WithoutAChoiceAllBasePropertiesAreAdded) {
    assets.write("sdk_event.json", R"({"activated": {"event": true}})");
    Json base = checked("event", {});
    EXPECT_EQ(jsonString(base, "user_id").size(), 50U);
    // The user's ID differs from run to run, so its length is checked and the rest is compared
    // without it.
    base.erase("user_id");
    EXPECT_EQ(base, Json::parse(R"({"idx":3, "mediation":"inhouse", "time":1700049600, "ver":12, "group":0,
        "local_time":"2023-11-15 12:00:00", "adGroup":0, "group_dynamic":"", "use_special_bind":false})"));
}

TEST_F(OrvSdkEventConfigTest, AMissingListIsReportedAndActivatesNothing) {
    EXPECT_FALSE(OrvSdkEventConfig::isSendEvent("event"));
    EXPECT_EQ(java.callsOf("showDialog").size(), 1U);
}

TEST_F(OrvSdkEventConfigTest, ADamagedUpdateLeavesThePackagedList) {
    TemporaryFolder package;
    engine::FileUtils::getInstance()->setAssetRoot(package.path());
    package.write("sdk_event.json", R"({"activated": {"event": true}})");
    // The comma before the closing brace makes this invalid JSON. The packaged list is used
    // instead, and the log names the damaged file.
    assets.write("sdk_event.json", R"({"activated": {"event": true,}})");
    const LogCapture log;
    EXPECT_TRUE(OrvSdkEventConfig::isSendEvent("event"));
    EXPECT_THAT(log.text(), testing::HasSubstr(assets.path("sdk_event.json")));
}

TEST_F(OrvSdkEventConfigTest, AMisspeltListIsTold) {
    assets.write("sdk_event.json", R"({"active": {"event": true}})");
    const LogCapture log;
    EXPECT_FALSE(OrvSdkEventConfig::isSendEvent("event"));
    EXPECT_THAT(log.text(), testing::HasSubstr("no object \"activated\""));
}

TEST(EventListTest, DamagedPartsCountAsEmpty) {
    // The last text has both parts in the wrong form: an array where an object belongs, and the
    // other way round.
    for (const char* const text : {"null", "[1]", R"({"activated":["event"],"base_properties":{"ver":1}})"}) {
        const OrvSdkEventConfig::EventList list = OrvSdkEventConfig::parse(Json::parse(text));
        EXPECT_TRUE(list.activated.empty()) << text;
        EXPECT_TRUE(list.baseProperties.empty()) << text;
    }
}

}  // namespace
