#pragma once

#include <gtest/gtest.h>

#include <string>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

/// A new player who starts the app at noon, and the statistics server.
class GTUserTest : public testing::Test {
protected:
    GTUserTest() {
        device.write("package/app.txt", "version = 3\n[server]\nuser_statistics = " + server.url() +
                                            "\n[is_test_open]\nlog_custom_for_gt_use_count = false\n");
        device.write("package/sdk_event.json",
                     R"({"activated": {"ANA_kLevelEnd": true}, "base_properties": ["none"]})");
    }

    /// Returns the text of the record that the next start of the app would load.
    static std::string storedText() { return engine::create<gtuser2::GTDataUser>()->toJsonString(); }
    /// Returns a member of that record. Days have their numbers as names.
    static Json stored(const std::string& name) {
        Json record;
        EXPECT_TRUE(parseJsonText(storedText(), &record));
        return jsonAt(record, name);
    }

    static constexpr const char* recordKey = "user_data_gt_214_201";

    HttpServer server;
    FakeDevice device;
    MemorySettings settings;
    FakeJavaSide java;
    LogCapture log;
    SteppedEngine engine;
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
};
