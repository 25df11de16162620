/*
 * Checks what TXASSERT does at each level. Only a fatal failure reaches the Java side, as a dialog
 * with a title, the message and one button. The process runs on until dialogCallback reports that
 * the button was pressed.
 */
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using testing::ElementsAre;

namespace {

class TXASSERTTest : public testing::Test {
protected:
    FakeJavaSide java;
};

TEST_F(TXASSERTTest, OnlyAFatalFailureShowsItsMessage) {
    TXASSERT(false, "plain");
    TXASSERT(true, "holds", AssertLevel::Fatal);
    TXASSERT(false, "harmless", AssertLevel::None);
    EXPECT_TRUE(java.calls().empty());

    TXASSERT(false, "找不到app.txt", AssertLevel::Fatal);
    const auto dialogs = java.callsOf("showDialog");
    // Ends the test here if there is no dialog, as the next line reads the first one.
    ASSERT_EQ(dialogs.size(), 1);
    EXPECT_THAT(dialogs[0].arguments,
                ElementsAre(std::string("Assertion failed!"), std::string("找不到app.txt"),
                            std::vector<std::string>{"退出"}));
}

TEST_F(TXASSERTTest, TheButtonEndsTheProcess) {
    TXASSERT(false, "no server", AssertLevel::Fatal);
    // The callback runs in a child process, whose exit code and error output are compared.
    EXPECT_EXIT(TorvexPlatform::getInstance()->dialogCallback(0), testing::ExitedWithCode(EXIT_FAILURE),
                "no server");
    // The dialog was closed in another way.
    TorvexPlatform::getInstance()->dialogCallback(-1);
}

}  // namespace
