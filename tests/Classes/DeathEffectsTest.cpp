/*
 * Plays death effects in a stepped engine, without real time, and measures them from outside: by
 * the number of particles alive and by the distance that a piece of paper covers. Each check
 * compares two runs, a replay with the first play and a fast display with a usual one, and also
 * makes sure that the first run shows something.
 */
#include <gtest/gtest.h>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/clear/EfxPaperDie.h"
#include "engine/base/EngineConfig.h"
#include "engine/particle/ParticleSystem.h"
#include "tests/tools/SampleContent.h"
#include "tests/tools/SteppedEngine.h"

namespace {

// Counts across all particle systems in the process, so leftovers of an earlier round would show
// up here as well.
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
        // Three frames have already run and the cast drops less than one, so this ends past the
        // end of the timeline.
        stage.step(static_cast<int>(effect->iAnimTime("impact") / SteppedEngine::frameSeconds));
        EXPECT_EQ(liveParticles(), 0);
        // Takes the effect off the stage so that the next round adds it anew; the reference above
        // keeps it alive meanwhile.
        effect->removeFromParent();
    }
    EXPECT_GT(counts[0], 0);
    EXPECT_EQ(counts[1], counts[0]);
}

TEST(DeathEffectsTest, ShredsOfPaperFlyAsFarOnAFastDisplay) {
    const SampleContent content;
    // Simulates one second on an engine of its own, in as many frames as the display shows, and
    // returns the distance covered as a vector.
    const auto fly = [](int framesPerSecond) {
        SteppedEngine stage;
        const engine::RefPtr effect(EfxPaperDie::Layer());
        stage.scene()->addChild(effect.get());
        const engine::Node* const shred = effect->getMember<engine::Node>("b1");
        const engine::Vec2 start = shred->getPosition();
        stage.step(framesPerSecond, 1.0f / static_cast<float>(framesPerSecond));
        return shred->getPosition() - start;
    };
    const engine::Vec2 usual = fly(60);
    EXPECT_GT(usual.length(), 10);
    // Motion counted by frames instead of time would carry the shred about twice as far at 120
    // frames.
    EXPECT_LT(usual.distance(fly(120)), 0.1f);
}

}  // namespace
