#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

namespace {

TEST(DeviceIdUtilsTest, KeepsTheFirstIdThatThePhoneDelivers) {
    const MemorySettings settings;
    FakeJavaSide java;
    java.answer("getLocalSharedDeviceId", std::string("shared"));
    EXPECT_EQ(DeviceIdUtils::getDeviceId(), "");

    // Such an id was drawn by the SDK, so the phone's own is better, and a later one is better still.
    TorvexFile::getInstance()->setDeviceId(std::string(50, 'x'));
    EXPECT_EQ(DeviceIdUtils::getDeviceId(), "shared");

    for (const char* id : {"first", "second"}) {
        TorvexFile::getInstance()->setDeviceId(id);
        EXPECT_EQ(DeviceIdUtils::getDeviceId(), "first");
    }
    EXPECT_EQ(settings.values.at("diu_did_21038"), MemorySettings::Value(std::string("first")));
}

}  // namespace
