/*
 * Checks that the memory overlay shows, per class, how many objects are alive, and that its labels
 * follow as objects are created and released from frame to frame.
 */
#include "Classes/UI/LyMemCheck.h"

#include "Classes/effects/clear/EfxCandyDie.h"
#include "tests/Classes/MapTest.h"

namespace {

using LyMemCheckTest = MapTest;

TEST_F(LyMemCheckTest, CountsWhatIsAliveInEachFrame) {
    LyMemCheck* const overlay = LyMemCheck::Layer();
    stage.scene()->addChild(overlay);
    const auto text = [&](const char* label) { return overlay->getLabel(label)->getString(); };
    EXPECT_EQ(text("lb_QCoreLayer"), "QCoreLayer:1");
    EXPECT_EQ(text("lb_GameCandy"), "GameCandy:0");

    // The release pool keeps these two for one frame.
    struct Effect : EfxCandyDie {
        // The overrides are empty so that the effect merely exists; it is counted under its base
        // class.
        Effect() : EfxCandyDie(EFX_TYPE{}) {}
        void addEfx() override {}
        void startHits() override {}
    };
    engine::create<Effect>();
    IG_LevelNormal::Layer();
    stage.step();
    EXPECT_EQ(text("lb_EfxCandyDie"), "EfxCandyDie:1");
    EXPECT_EQ(text("lb_GameBoost"), "IG_LevelNormal:1");
    stage.step();
    EXPECT_EQ(text("lb_EfxCandyDie"), "EfxCandyDie:0");
    EXPECT_EQ(text("lb_GameBoost"), "IG_LevelNormal:0");
}

}  // namespace
