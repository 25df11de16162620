/*
 * Checks that a particle set can use a block of the caller's as its arrays, laid one after
 * another, and moves to memory of its own when it grows.
 */
#include "engine_ext/oparticle/ParticleSystemParticles.h"

#include <gmock/gmock.h>

namespace OPX {
namespace {

using testing::ElementsAre;

TEST(ParticleSystemParticlesTest, ASetLiesInTheCallersMemoryUntilItGrows) {
    // Two particles without rotational speeds, and room for the emit accumulators of one sub-emitter.
    constexpr size_t arrayCount = 3 * 3 + 7;
    float block[2 * arrayCount] = {1, 2, 3, 4, 5, 6};
    static_assert(sizeof(block) <= 2 * ParticleSystemParticles::GetParticleSize());
    block[2 * arrayCount - 1] = 9;

    ParticleSystemParticles particles;
    particles.array_resize(5);
    particles.SetUsesEmitAccumulator(1);
    particles.array_assign_external(block, 2);
    EXPECT_EQ(particles.array_size(), 2u);
    EXPECT_EQ(particles.position[1], engine::Vec3(4, 5, 6));
    EXPECT_THAT(particles.emitAccumulator[0], ElementsAre(0, 9));
    // Swapping writes through to the block. After growing, the values are kept, but changes no
    // longer reach the block, whose first number stays 4.
    particles.element_swap(0, 1);
    EXPECT_EQ(block[0], 4);

    particles.array_resize(3);
    particles.position[0] = {};
    EXPECT_EQ(particles.position[1], engine::Vec3(1, 2, 3));
    EXPECT_EQ(block[0], 4);
}

}  // namespace
}  // namespace OPX
