/*
 * Checks when IDFATool answers callers who ask for the advertising id before or after it is in the
 * settings. A test puts the id into in-memory settings at a chosen moment, lets the engine pass a
 * number of seconds, and compares what the callbacks have written into one shared list. The order
 * of storing, asking and stepping decides the result, since the tool looks at the settings when it
 * is asked and then again as time passes.
 */
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"

#include <gmock/gmock.h>

#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class IDFAToolTest : public testing::Test {
protected:
    void storeId() { settings_.values["adsource_idfa_real"] = std::string("id"); }
    void wait(const std::string& name) {
        tool_->getIdfa([this, name](const std::string& id) { answers_.push_back(name + ": " + id); });
    }
    void stepSeconds(int seconds) { engine_.step(seconds, 1); }

    MemorySettings settings_;
    SteppedEngine engine_;
    // Declared after the settings and the engine, so that both exist when the instance is
    // obtained.
    IDFATool* const tool_ = IDFATool::getInstance();
    std::vector<std::string> answers_;
};

TEST_F(IDFAToolTest, AnswersEachCallerOnceTheIdIsThere) {
    wait("first");
    stepSeconds(4);
    wait("second");
    EXPECT_EQ(tool_->getIDFAForUnity(), "");
    storeId();
    // Storing the id calls nobody. The waiting callers are answered by the tool's next look, one
    // second later.
    EXPECT_THAT(answers_, IsEmpty());
    stepSeconds(1);
    EXPECT_THAT(answers_, ElementsAre("first: id", "second: id"));
    wait("third");
    EXPECT_THAT(answers_, ElementsAre("first: id", "second: id", "third: id"));

    // Nobody is answered twice, even if the id is lost and found again.
    settings_.values.clear();
    wait("fourth");
    storeId();
    stepSeconds(2);
    EXPECT_EQ(answers_.size(), 4);
}

TEST_F(IDFAToolTest, LooksForTheIdThirtyTimes) {
    wait("first");
    // This uses up the thirty looks, so the id stored next stays unnoticed for five more seconds.
    stepSeconds(30);
    storeId();
    stepSeconds(5);
    EXPECT_THAT(answers_, IsEmpty());

    // For a later caller it looks only once more.
    settings_.values.clear();
    wait("second");
    stepSeconds(1);
    storeId();
    stepSeconds(5);
    EXPECT_THAT(answers_, IsEmpty());

    // If that look finds the id, everybody is answered.
    settings_.values.clear();
    wait("third");
    storeId();
    stepSeconds(1);
    EXPECT_THAT(answers_, ElementsAre("first: id", "second: id", "third: id"));
}

TEST_F(IDFAToolTest, APlayerWhoHasDeletedTheIdHasNone) {
    settings_.values["adsource_idfa_real"] = std::string("00000000-0000-0000-0000-000000000000");
    wait("first");
    stepSeconds(1);
    EXPECT_EQ(tool_->getIDFAForUnity(), "");
    EXPECT_THAT(answers_, IsEmpty());
}

TEST_F(IDFAToolTest, AnAppThatNeverTellsTheIdIsLogged) {
    const LogCapture log;
    wait("first");
    stepSeconds(29);
    EXPECT_EQ(log.text(), "");
    stepSeconds(1);
    EXPECT_THAT(log.text(), testing::HasSubstr("nativeSetAdvertisingIds"));
}

TEST_F(IDFAToolTest, AnIdThatArrivesLaterIsForEverybodyToo) {
    wait("first");
    stepSeconds(30);
    storeId();
    // No step follows: the call that finds the id itself also answers those who still wait.
    wait("second");
    EXPECT_THAT(answers_, ElementsAre("first: id", "second: id"));
}

}  // namespace
