#include <gtest/gtest.h>

#include "Classes/DarvCore/QCoreLayer.h"
#include "engine/base/EngineConfig.h"
#include "engine/particle/ParticleSystem.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

int liveParticles() {
    int count = 0;
    for (const engine::ParticleSystem* system : engine::ParticleSystem::getAllParticleSystems())
        count += system->getParticleCount();
    return count;
}

// Pooled effects are played many times, and the game does not restart the emitters of all of them.
TEST(DeathEffectsTest, ABurstIsCompleteEachTimeAndOverWhenItsTimelineEnds) {
    EngineConfig::setParticleVisibleReset(true);
    const SampleContent content;
    SteppedEngine stage;
    const engine::RefPtr effect(QCoreLayer::Layer("efx_die_Candy_Rabbit.lumora"));
    ASSERT_TRUE(effect);

    std::vector<int> counts;
    for (int round = 0; round < 2; round++) {
        stage.scene()->addChild(effect.get());
        effect->iPlayAnim("impact");
        stage.step(3);
        counts.push_back(liveParticles());
        stage.step(static_cast<int>(effect->iAnimTime("impact") / SteppedEngine::frameSeconds));
        EXPECT_EQ(liveParticles(), 0);
        effect->removeFromParent();
    }
    EXPECT_GT(counts[0], 0);
    EXPECT_EQ(counts[1], counts[0]);
}

}  // namespace
