#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <iostream>
#include <string>

#include "host/JavaMachine.h"

/// Runs the JVM with its JNI checks on. Any warning that they print fails the test.
class JavaTest : public testing::Test {
protected:
    // Not in SetUp(): the library sends its log to Java from then on, unless a member captures it later.
    JavaTest() {
        testing::internal::CaptureStdout();
        isStarted();
    }
    // Not SetUpTestSuite(): a failure there skips the tests, and CTest counts that as a pass.
    void SetUp() override { ASSERT_TRUE(isStarted()); }

    void TearDown() override {
        const std::string printed = testing::internal::GetCapturedStdout();
        std::cout << printed;
        EXPECT_THAT(printed, testing::Not(testing::HasSubstr("WARNING")))
            << "The checks of native calls complain.";
    }

private:
    /// Starts the JVM with the first call. A process can start only one, even when its tests are repeated.
    static bool isStarted() {
        static const bool started =
            JavaMachine::start(BRISVALE_JAVA_CLASSES, true) && JavaMachine::loadLibrary("/libengine.so");
        return started;
    }
};
