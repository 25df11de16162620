/*
 * Checks the static runners that rotate and scale nodes, fill progress bars and count in labels.
 * Depending on the runner, the end is reported to a C++ callback, to a tree that waits, to a named
 * tree started afterwards, or to nobody. The tests start animations, move time with step(frames,
 * seconds), and then read both the node and whoever waits for it. The bar and the label are shared
 * by the animations of a test, which is what lets a later one replace an earlier one.
 */
#include "lumora/scripting/ActionRunners.h"

#include "engine/label/Label.h"
#include "engine/sprite/ProgressTimer.h"
#include "tests/lumora/scripting/ScriptTest.h"

namespace lumora {
namespace {

using behaviour::Status;

class ActionRunnersTest : public ScriptTest {
protected:
    engine::ProgressTimer* const bar = add("bar", engine::ProgressTimer::create(nullptr));
    engine::Label* const label = add("label", engine::Label::create());
    QuorvelErrorInfo error;
};

TEST_F(ActionRunnersTest, TellTheGameWhenTheyHaveEnded) {
    std::string ended;
    NodeRotationToQuorvelManager::RunAnimRotationTo(bar, 0.5f, 90, "", [&] { ended += "rotation "; });
    NodeScaleToQuorvelManager::RunAnimScaleTo(bar, 1, 2, "", [&] { ended += "scale "; });
    step(1, 0.5f);
    EXPECT_EQ(ended, "rotation ");
    EXPECT_EQ(bar->getRotation(), 90);
    EXPECT_EQ(bar->getScale(), 1.5f);
    step(1, 0.5f);
    EXPECT_EQ(ended, "rotation scale ");
}

TEST_F(ActionRunnersTest, ATreeWaitsForProgressAndCounts) {
    // The ease squares the elapsed part, so half the time gives a quarter of the way: 20 + 40 *
    // 0.25 = 30.
    ProgressFromToQuorvelManager::ProgressFromToSync(tree.get(), bar, 1, 20, 60, "EaseQuadraticActionIn",
                                                     error);
    step(1, 0.5f);
    EXPECT_EQ(tree->getWaitableState(), Status::Running);
    EXPECT_FLOAT_EQ(bar->getPercentage(), 30);
    step(1, 0.5f);
    EXPECT_EQ(tree->getWaitableState(), Status::Success);

    // Fractions are cut towards zero, not rounded down: -3.7 ends as -3 and not as -4.
    LBNumberIncreaseQuorvelManager::LBNumberIncreaseSync(tree.get(), label, 0.5f, 10.9f, -3.7f, "", error);
    EXPECT_EQ(tree->getWaitableState(), Status::Running);
    step(1, 0.5f);
    EXPECT_EQ(tree->getWaitableState(), Status::Success);
    EXPECT_EQ(label->getString(), "-3");
}

// The ease is accepted but has no effect on a count. With a quadratic EaseIn the first quarter
// would show 3 (60 * 0.0625 = 3.75) instead of 15.
TEST_F(ActionRunnersTest, ACounterCountsEvenlyWithAnyEase) {
    for (const char* const ease : {"", "EaseIn", "EasingBackIn", "EasingElasticOut"}) {
        LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsyn(label, 1, 0, 60, ease);
        std::string shown;
        for (int quarter = 0; quarter < 4; ++quarter) {
            step(1, 0.25f);
            shown += label->getString() + " ";
        }
        EXPECT_EQ(shown, "15 30 45 60 ") << ease;
    }
}

TEST_F(ActionRunnersTest, ATreeRunsAfterProgressAndCounts) {
    // Both animations start this same tree, so the variable counts their ends: 1 after half a
    // second, 2 after a whole one.
    saveTree("done", {"addCustomDataVar('b', 'done', 1)"});
    ProgressFromToQuorvelManager::ProgressFromToAsynWithCallback(manager.get(), bar, 0.5f, 0, 50, "", "done",
                                                                 error);
    LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsynWithCallback(manager.get(), label, 1, 0, 5, "",
                                                                     "done", error);
    step(1, 0.5f);
    EXPECT_EQ(manager->getCustomFloat("done", error), 1);
    step(1, 0.5f);
    EXPECT_EQ(manager->getCustomFloat("done", error), 2);
}

// Every older animation lasts 2 seconds and is replaced after 0.5 by one of 0.5 seconds. Replacing
// takes the node away from the older animation but leaves its clock running, so its callback or
// tree is served at 2 seconds.
TEST_F(ActionRunnersTest, ANewAnimationReplacesTheOlderOfItsKind) {
    saveTree("done", {"addCustomDataVar('b', 'done', 1)"});
    std::string ended;
    ProgressFromToQuorvelManager::ProgressFromToAsyn(bar, 2, 0, 90, "");
    LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsynWithCallback(manager.get(), label, 2, 0, 100, "",
                                                                     "done", error);
    NodeScaleToQuorvelManager::NodeScaleToSync(tree.get(), bar, 2, 3, "", error);
    NodeRotationToQuorvelManager::RunAnimRotationTo(bar, 2, 90, "", [&] { ended += "older "; });
    step(1, 0.5f);

    ProgressFromToQuorvelManager::ProgressFromToAsyn(bar, 0.5f, 20, 40, "");
    LBNumberIncreaseQuorvelManager::LBNumberIncreaseAsyn(label, 0.5f, 25, 50, "");
    NodeScaleToQuorvelManager::NodeScaleToAsyn(bar, 0.5f, 1, "");
    NodeRotationToQuorvelManager::RunAnimRotationTo(bar, 0.5f, 0, "", [&] { ended += "newer "; });
    step(1, 0.5f);
    const auto expectNewerValues = [&] {
        EXPECT_EQ(bar->getPercentage(), 40);
        EXPECT_EQ(label->getString(), "50");
        EXPECT_EQ(bar->getScale(), 1);
        EXPECT_EQ(bar->getRotation(), 0);
    };
    expectNewerValues();
    EXPECT_EQ(ended, "newer ");
    EXPECT_EQ(tree->getWaitableState(), Status::Running);
    EXPECT_EQ(manager->getCustomString("done", error), "");

    // This reaches the 2 seconds of the older animations. The values are checked again because an
    // older one that still wrote at its end would show here, for example as 90 on the bar.
    step(2, 0.5f);
    expectNewerValues();
    EXPECT_EQ(ended, "newer older ") << "what waits for the older goes on when it was due";
    EXPECT_EQ(tree->getWaitableState(), Status::Success);
    EXPECT_EQ(manager->getCustomFloat("done", error), 1);
}

}  // namespace
}  // namespace lumora
