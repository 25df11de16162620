/*
 * Checks that the QJAVA calls reach the app under the expected method names and signatures, and
 * that both yes-or-no questions are answered with true until the app says otherwise.
 */
#include "Classes/DarvCore/QJAVA.h"

#include <gtest/gtest.h>

#include "tests/tools/RecordingBridge.h"

namespace {

TEST(QJAVATest, AnswersYesUnlessTheAppSaysNo) {
    RecordingBridge java;
    EXPECT_TRUE(QJAVA::isNetwork());
    EXPECT_TRUE(QJAVA::Java_isMaxVersion());
    java.answer("Java_IsNetwork", false);
    java.answer("Java_isMaxVersion", false);
    EXPECT_FALSE(QJAVA::isNetwork());
    EXPECT_FALSE(QJAVA::Java_isMaxVersion());
}

TEST(QJAVATest, CallsTheMethodsThatTheAppHas) {
    const RecordingBridge java;
    QJAVA::ShowRateDialog();
    QJAVA::ShowRateGame();
    QJAVA::ShowAdDeclare();
    QJAVA::Java_showUpdateVersionDialog();
    QJAVA::reportLog("");

    // Joining the calls in order makes a missing, extra or reordered call fail as well.
    std::string calls;
    for (const RecordingBridge::Call& call : java.calls())
        calls += call.method + call.signature + " ";
    EXPECT_EQ(
        "Java_showEvaluateDialog()V Java_showEvaluateGame()V Java_showAdDeclare()V "
        "Java_showUpdateVersionDialog()V Java_reportLog(Ljava/lang/String;)V ",
        calls);
}

}  // namespace
