// The modules that start particles: how many, where, and with which values.

#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <limits>
#include <numeric>

#include "engine_ext/oparticle/modules/EmissionModule.h"
#include "engine_ext/oparticle/modules/InitialModule.h"
#include "engine_ext/oparticle/modules/ShapeModule.h"
#include "tests/engine_ext/oparticle/ParticleSet.h"
#include "tests/engine_ext/oparticle/SampleCurves.h"
#include "tests/tools/TestColors.h"

namespace OPX {
namespace {

using engine::Mat4, engine::Vec3;

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float nan = std::numeric_limits<float>::quiet_NaN();

/// Plays an emission module in steps of 0.1 seconds and writes down how many particles each of them starts.
class EmissionTest : public testing::Test {
protected:
    // The time continues from one call to the next, so consecutive calls play one continuous run.
    // Tests that need a fresh start set t_ to 0 themselves.
    std::vector<int> emit(int steps, float length = 10) {
        std::vector<int> counts;
        for (int i = 0; i < steps; i++) {
            const float from = t_;
            t_ += 0.1f;
            // The overshoot is kept. With a length of 1.05, a step from 1.0 ends at 0.05, so the
            // module receives an end that lies before the start and has to see the wrap in that.
            if (t_ > length)
                t_ -= length;
            counts.push_back(
                module_.Emit(set_.readOnlyState, emissionState_, velocity_, from, t_, 0.1f, length).total);
        }
        return counts;
    }
    int sum(const std::vector<int>& counts) { return std::accumulate(counts.begin(), counts.end(), 0); }

    EmissionModule module_;
    ParticleSet set_;
    // The fraction of a particle left by one step is kept here for the next, so all steps of a
    // test have to share this object.
    ParticleSystemEmissionState emissionState_;
    Vec3 velocity_;
    float t_ = 0;
};

TEST_F(EmissionTest, CarriesFractionsOver) {
    module_.rate = constant(4);
    // Each step adds 4 * 0.1 = 0.4 particles. The sum runs 0.4, 0.8, 1.2, 0.6, 1.0, and a particle
    // starts whenever it reaches 1, which is then taken off.
    EXPECT_EQ(emit(5), (std::vector<int>{0, 0, 1, 0, 1}));
    EXPECT_NEAR(emissionState_.accumulator, 0, 1e-5f);
    EXPECT_NEAR(emissionState_.inverseAmount, 1 / 0.4f, 1e-3f);
    // 1000 steps of 0.4 make 400. One more or less is allowed for rounding and the fraction still
    // waiting.
    EXPECT_NEAR(sum(emit(1000)), 400, 1);
}

TEST_F(EmissionTest, FollowsTheRateOverTheCycle) {
    module_.rate = straight(0, 100);
    // The rate is read at the end of a step: at 0.1 of the cycle it is 10 per second, which makes
    // 1 particle in 0.1 seconds, and at 0.2 it makes 2.
    EXPECT_EQ(emit(1, 1)[0], 1);
    EXPECT_EQ(emit(1, 1)[0], 2);
    module_.rate = between(10, 20);
    // The upper end of a random range counts, 20 * 0.1 = 2.
    EXPECT_EQ(emit(1)[0], 2);
    module_.rate = constant(-5);
    EXPECT_EQ(sum(emit(10)), 0);
}

TEST_F(EmissionTest, FiresBurstsInEachCycle) {
    module_.rate = constant(0);
    module_.m_BurstCount = 2;
    module_.cnt[0] = 7;
    module_.time[1] = 0.32f;
    module_.cnt[1] = 1;
    constexpr float length = 1.05f;
    // The burst at 0.32 belongs to the fourth step, from 0.3 to 0.4.
    EXPECT_EQ(emit(10, length), (std::vector<int>{7, 0, 0, 1, 0, 0, 0, 0, 0, 0}));
    // The first step of the second cycle goes from 1.0 to 0.05 and passes the burst at 0. The
    // steps are now shifted by 0.05, yet the one from 0.25 to 0.35 is again the fourth.
    EXPECT_EQ(emit(10, length), (std::vector<int>{7, 0, 0, 1, 0, 0, 0, 0, 0, 0}));
}

TEST_F(EmissionTest, FiresABurstOnceIfAStepEndsAboutThen) {
    module_.rate = constant(0);
    module_.m_BurstCount = 1;
    module_.cnt[0] = 7;
    // Adding up 0.1 gives no exact multiples, so a burst near 0.2 can fall on either side of a
    // step's end. It must be neither missed nor fired by both steps.
    for (const float time : {0.1995f, 0.19995f, 0.2f, 0.20005f, 0.2005f, 0.3f, 0.7f}) {
        module_.time[0] = time;
        t_ = 0;
        EXPECT_EQ(sum(emit(9)), 7) << time;
    }
}

TEST_F(EmissionTest, CountsDistanceInTheScaleOfTheSystem) {
    module_.m_Type = EmissionModule::overDistance;
    module_.rate = constant(10);
    // The velocity is still zero, so no distance is covered, however much time passes.
    EXPECT_EQ(sum(emit(5)), 0);
    velocity_ = {0, 20, 0};
    set_.readOnlyState.globalScale = {2, 2, 2};
    // A speed of 20 covers 2 units in 0.1 seconds, which is 1 unit in a system scaled by 2. At 10
    // particles per unit this makes 10.
    EXPECT_EQ(emit(1)[0], 10);
}

TEST_F(EmissionTest, StaysWithinBoundsForAnySettings) {
    for (const float odd : {nan, infinity, -infinity, 1e30f, 0.0f, -1.0f}) {
        module_.rate = constant(odd);
        for (const int count : emit(3))
            EXPECT_TRUE(count >= 0 && count <= 1'000'000) << odd;
        module_.rate = straight(10, 20);
        t_ = 0;
        // Here the odd value is the length of the cycle. With -infinity, emit() leaves t_ at
        // infinity, so the constant rate of the next round meets that time too.
        const int count = emit(1, odd)[0];
        EXPECT_TRUE(count >= 0 && count <= 1'000'000) << odd;
        // A NaN or a fraction outside this range would spoil every later step, because the
        // accumulator is carried on.
        EXPECT_TRUE(emissionState_.accumulator >= 0 && emissionState_.accumulator < 1) << odd;
    }
}

TEST(InitialModule, SetsAllStartValues) {
    InitialModule module;
    module.startLifetime = constant(3);
    module.startSize = straight(0, 10);
    module.startRotation = constant(-45);
    module.startColor.maxColor = {200, 100, 50, 255};
    ParticleSet set(3);
    set.readOnlyState.lengthInSec = 4;
    set.readOnlyState.renderScale = 2;
    // The last two arguments are the first particle to set and the time. Time 2 of 4 is the middle
    // of the size curve, so the size is 5 * 2 (the render scale) = 10.
    module.Start(set.readOnlyState, set.particles, Mat4::translation(1, 2, 3), 1, 2);
    // Particle 0 lies before the first index and keeps the lifetime it had.
    EXPECT_THAT(set.particles.lifetime, testing::ElementsAre(1, 3, 3));
    EXPECT_EQ(set.particles.startLifetime[2], 3);
    EXPECT_EQ(set.particles.size[2], 10);
    EXPECT_EQ(set.particles.rotation[2], -45);
    EXPECT_EQ(set.particles.color[2], module.startColor.maxColor);
    EXPECT_EQ(set.particles.position[2], Vec3(1, 2, 3));
    EXPECT_EQ(set.particles.velocity[2], Vec3(0, 0, 1));

    // Inherited values are combined with the module's own: the lifetime is 3 * 0.1 = 0.3, the
    // rotation -45 + 90 = 45, and red is 200 * 127 / 255, rounded to 100.
    module.SetInheritedParams({{127, 255, 0, 255}, 0.5f, 90, 0.1f, 4});
    module.Start(set.readOnlyState, set.particles, Mat4::identity, 2, 2);
    EXPECT_FLOAT_EQ(set.particles.lifetime[2], 0.3f);
    EXPECT_EQ(set.particles.size[2], 10);
    EXPECT_EQ(set.particles.rotation[2], 45);
    EXPECT_EQ(set.particles.color[2], (engine::Color4B{100, 100, 0, 255}));
}

TEST(InitialModule, RepeatsItsRandomValuesForASeed) {
    const auto sizes = [](uint32_t seed) {
        InitialModule module;
        module.startSize = between(1, 100);
        ParticleSet set(20);
        set.readOnlyState.randomSeed = seed;
        // This seeds the module's random numbers, so it has to come before the particles start.
        module.AwakeFromLoad(set.readOnlyState);
        module.Start(set.readOnlyState, set.particles, Mat4::identity, 0, 0);
        return std::vector(set.particles.size.begin(), set.particles.size.end());
    };
    EXPECT_EQ(sizes(1234), sizes(1234));
    EXPECT_NE(sizes(1234), sizes(1235));
    // A seed of 0 asks for different values in every run.
    EXPECT_NE(sizes(0), sizes(0));
}

TEST(InitialModule, PullsParticlesDownInTheWorld) {
    InitialModule module;
    module.gravityModifier = 1;
    ParticleSet set;
    // The node is upside down, so the world's down is up in its own space. That is why the
    // expected sign changes for local particles.
    set.turnNode(180);
    set.readOnlyState.globalScale = {1, 2, 1};
    for (const bool isLocal : {false, true}) {
        set.readOnlyState.moveWithTransform = isLocal;
        set.particles.velocity[0] = {};
        set.particles.animatedVelocity[0] = {1, 1, 1};
        module.Update(set.readOnlyState, set.state, set.particles, 0, 1, 0.5f);
        // The amount is 9.8 * 0.5 seconds * the vertical scale of 2 = 9.8.
        EXPECT_NEAR(set.particles.velocity[0].y, isLocal ? 9.8f : -9.8f, 1e-5f);
        // The animated velocity is expected to be cleared by each update, so that it does not pile
        // up over the frames.
        EXPECT_EQ(set.particles.animatedVelocity[0], Vec3());
    }
}

TEST(InitialModule, GivesBadSettingsNoLife) {
    for (const float odd : {nan, -infinity, -1.0f}) {
        InitialModule module;
        module.startLifetime = module.startSize = constant(odd);
        ParticleSet set;
        // With a length of zero, the position within the cycle would be 0 / 0, in addition to the
        // odd curve values.
        set.readOnlyState.lengthInSec = 0;
        module.Start(set.readOnlyState, set.particles, Mat4::identity, 0, 0);
        EXPECT_EQ(set.particles.lifetime[0], 0);
        EXPECT_EQ(set.particles.size[0], 0);
    }
}

TEST(InitialModule, RegeneratesTheParticlesOfABatch) {
    InitialModule module;
    module.startLifetime = constant(2);
    // The set starts empty and has to be brought to the size of the batch by the call.
    ParticleSet set(0);
    // Particle k is 1 + k * 0.25 seconds old.
    module.GenerateProcedural(set.readOnlyState, set.state, set.particles,
                              {.aliveTime = 1, .emissionGap = 0.25f, .numParticles = 7, .numContinuous = 6});
    // Of a life of 2 seconds, particle 0 has 2 - 1 = 1 left, and particle 5 has 2 - 2.25 = -0.25.
    // Only the first six are spaced by the gap, so the seventh has the plain age of 1 again.
    EXPECT_THAT(set.particles.lifetime, testing::ElementsAre(1, 0.75f, 0.5f, 0.25f, 0, -0.25f, 1));
}

/// Where a particle has started, as the ranges of some figures over many particles.
struct Spread {
    // The limits start the wrong way round, so the first value added replaces both.
    float lowest = infinity;
    float highest = -infinity;
    void add(float value) {
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
    }
};

class ShapeTest : public testing::Test {
protected:
    ShapeTest() { shape_.radius = 2; }

    /// Starts particles and returns the spread of a figure, which is computed from offset and direction.
    Spread spreadOf(const std::function<float(Vec3, Vec3)>& figure, size_t count = 5000) {
        // The particles start at the origin and at rest and the matrix is the identity, so
        // position and velocity afterwards are just the offset and direction the shape has chosen.
        // The fixed seed makes the result repeatable.
        ParticleSet set(count);
        set.readOnlyState.randomSeed = 1;
        shape_.AwakeFromLoad(set.readOnlyState);
        shape_.Start(set.readOnlyState, set.particles, Mat4::identity, 0);
        Spread spread;
        for (size_t i = 0; i < count; i++)
            spread.add(figure(set.particles.position[i], set.particles.velocity[i]));
        return spread;
    }
    void expectSpread(const std::function<float(Vec3, Vec3)>& figure, float lowest, float highest) {
        const Spread spread = spreadOf(figure);
        // Random samples come close to the ends of a range but rarely reach them, so 3% of its
        // width is allowed. A range of width zero leaves only the rounding error.
        const float tolerance = (highest - lowest) * 0.03f + 1e-4f;
        EXPECT_NEAR(spread.lowest, lowest, tolerance) << "type " << shape_.type;
        EXPECT_NEAR(spread.highest, highest, tolerance) << "type " << shape_.type;
    }

    ShapeModule shape_;
};

float distanceOf(Vec3 offset, Vec3) {
    return offset.length();
}
float distanceFromAxis(Vec3 offset, Vec3) {
    return std::hypot(offset.x, offset.y);
}
float heightOf(Vec3 offset, Vec3) {
    return offset.z;
}
/// Returns the angle between the direction and the z axis in degrees.
float tiltOf(Vec3, Vec3 direction) {
    // The cosine is read straight from z, which holds only for directions of length 1.
    return engine::radiansToDegrees(std::acos(direction.z));
}
float speedOf(Vec3, Vec3 direction) {
    return direction.length();
}
/// Returns 1 if a particle moves straight away from the emitter.
float outwardnessOf(Vec3 offset, Vec3 direction) {
    // Only the offset is normalized. The result is therefore 1 only if the direction has the
    // length 1 as well as the same heading.
    return offset.normalized().dot(direction);
}

TEST_F(ShapeTest, SpheresEmitOutwards) {
    const struct {
        int type;
        float thickness, nearest, lowest;
    } cases[] = {
        {ShapeModule::sphere, 0.5f, 1, -2},      {ShapeModule::sphere, 0, 2, -2},
        {ShapeModule::sphereShell, 1, 2, -2},    {ShapeModule::hemisphere, 0.5f, 1, 0},
        {ShapeModule::hemisphereShell, 1, 2, 0},
    };
    for (const auto& [type, thickness, nearest, lowest] : cases) {
        shape_.type = type;
        // The thickness is the share of the radius that is filled from the outside: with 0.5, a
        // radius of 2 starts at 1. The shell types stay at 2 even with a thickness of 1.
        shape_.radiusThickness = thickness;
        expectSpread(distanceOf, nearest, 2);
        expectSpread(heightOf, lowest, 2);
        expectSpread(outwardnessOf, 1, 1);
        expectSpread(speedOf, 1, 1);
    }
}

TEST_F(ShapeTest, ConesEmitFromTheirBaseOrVolume) {
    shape_.angle = 30;
    shape_.length = 4;
    const float top = 4 * std::cos(engine::degreesToRadians(30));
    const struct {
        int type;
        // A volume of length 4 widens by 4 * sin(30) = 2, from a radius of 2 to 4. Its particles
        // reach the full height of 4 only along the axis. Those on the shell are all tilted, and
        // end at 4 * cos(30), about 3.46.
        float nearest, farthest, height, smallestTilt;
    } cases[] = {
        {ShapeModule::cone, 0, 2, 0, 0},
        {ShapeModule::coneShell, 2, 2, 0, 30},
        {ShapeModule::coneVolume, 0, 4, 4, 0},
        {ShapeModule::coneVolumeShell, 2, 4, top, 30},
    };
    for (const auto& [type, nearest, farthest, height, smallestTilt] : cases) {
        shape_.type = type;
        expectSpread(distanceFromAxis, nearest, farthest);
        expectSpread(heightOf, 0, height);
        expectSpread(tiltOf, smallestTilt, 30);
    }
}

TEST_F(ShapeTest, BoxEmitsForwardsFromItsVolume) {
    shape_.type = ShapeModule::box;
    shape_.boxX = 2;
    shape_.boxY = 4;
    shape_.boxZ = 0;
    // The sizes are full widths around the centre, so 2 reaches from -1 to 1.
    expectSpread([](Vec3 offset, Vec3) { return offset.x; }, -1, 1);
    expectSpread([](Vec3 offset, Vec3) { return offset.y; }, -2, 2);
    expectSpread(heightOf, 0, 0);
    expectSpread(tiltOf, 0, 0);
}

TEST_F(ShapeTest, CircleEmitsFromAnArc) {
    shape_.type = ShapeModule::circle;
    shape_.arc = 90;
    shape_.radiusThickness = 0;
    expectSpread(distanceOf, 2, 2);
    expectSpread([](Vec3 offset, Vec3) { return std::atan2(offset.y, offset.x); }, 0, 1.5708f);
    expectSpread(outwardnessOf, 1, 1);
    // The circle lies in the xy plane and its directions stay in it, at right angles to the z
    // axis.
    expectSpread(tiltOf, 90, 90);
}

TEST_F(ShapeTest, CircleCanSpreadABatchEvenly) {
    shape_.type = ShapeModule::circle;
    shape_.burstSpread = true;
    shape_.spreadSpaceThickness = 0;
    ParticleSet set(5);
    // The batch starts at index 1, so four particles share the circle. They are a quarter turn
    // apart, which makes the directions of neighbours perpendicular.
    shape_.Start(set.readOnlyState, set.particles, Mat4::identity, 1);
    for (size_t i = 1; i < 4; i++)
        EXPECT_NEAR(set.particles.velocity[i].dot(set.particles.velocity[i + 1]), 0, 1e-5f);
    EXPECT_EQ(set.particles.velocity[0], Vec3());
}

TEST_F(ShapeTest, CanEmitInRandomDirections) {
    shape_.randomDirection = true;
    shape_.angle = 30;
    for (const int type :
         {ShapeModule::sphere, ShapeModule::box, ShapeModule::coneVolume, ShapeModule::circle}) {
        shape_.type = type;
        expectSpread(tiltOf, 0, 180);
    }
    shape_.type = ShapeModule::coneShell;
    // On a cone, random directions stay within its angle. They fill the range from 0 to 30
    // degrees, where the shell otherwise gives 30 alone.
    expectSpread(tiltOf, 0, 30);
}

TEST_F(ShapeTest, TurnsAndScalesWithTheNode) {
    shape_.type = ShapeModule::coneShell;
    shape_.angle = 0;
    ParticleSet set;
    set.readOnlyState.globalScale = {3, 3, 3};
    set.particles.position[0] = {10, 0, 0};
    // The turn lays the cone's axis along x, so the base ring is now perpendicular to x and leaves
    // that coordinate at 10.
    shape_.Start(set.readOnlyState, set.particles, Mat4::rotation({0, 90, 0}), 0);
    EXPECT_NEAR(set.particles.position[0].x, 10, 1e-4f);
    // The offset is added to the position the particle already has, and grows with the scale: 2 *
    // 3 = 6. The direction below keeps its length of 1.
    EXPECT_NEAR((set.particles.position[0] - Vec3(10, 0, 0)).length(), 6, 1e-4f);
    EXPECT_NEAR(std::abs(set.particles.velocity[0].x), 1, 1e-5f);
}

TEST_F(ShapeTest, LeavesParticlesAloneWithoutAShape) {
    // These numbers stand for no shape, so the particles must stay at the origin and at rest.
    for (const int type : {6, -1, 11}) {
        shape_.type = type;
        expectSpread(distanceOf, 0, 0);
        expectSpread(speedOf, 0, 0);
    }
}

TEST_F(ShapeTest, AFixedSeedGivesThePlacesThatASceneWasDesignedWith) {
    shape_.type = ShapeModule::box;
    ParticleSet set;
    set.readOnlyState.randomSeed = 5;
    shape_.AwakeFromLoad(set.readOnlyState);
    shape_.Start(set.readOnlyState, set.particles, Mat4::identity, 0);
    ParticleRandom random(5);
    // One random number is drawn per axis, in the order x, y, z. Another order or an additional
    // draw would move the particles of every scene with a fixed seed.
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z})
        EXPECT_FLOAT_EQ(set.particles.position[0].*axis, 0.5f - random.nextFloat());
}

TEST_F(ShapeTest, WithoutAFixedSeedPlacesAreUnrelatedToStartValues) {
    constexpr size_t count = 4000;
    InitialModule initial;
    initial.startSize = between(0, 1);
    ParticleSet set(count);
    shape_.type = ShapeModule::circle;
    initial.AwakeFromLoad(set.readOnlyState);
    shape_.AwakeFromLoad(set.readOnlyState);
    initial.Start(set.readOnlyState, set.particles, Mat4::identity, 0, 0);
    shape_.Start(set.readOnlyState, set.particles, Mat4::identity, 0);
    float mean = 0;
    // If the two modules drew the same numbers, size and direction would rise and fall together.
    // For independent values over a full circle, this mean scatters by about 0.003 around zero,
    // well inside the tolerance.
    for (size_t i = 0; i < count; i++)
        mean += (set.particles.size[i] - 0.5f) * set.particles.velocity[i].y / count;
    EXPECT_NEAR(mean, 0, 0.02f);
}

TEST_F(ShapeTest, ItsBoundsFitTheShape) {
    shape_.angle = 30;
    shape_.length = 4;
    const float top = 4 * std::cos(engine::degreesToRadians(30)) + 3;
    const struct {
        int type;
        // The farthest travel of 3 is added to the shape along its directions. A sphere gets 2 + 3
        // = 5, a cone's base 2 + 3 * sin(30) = 3.5 and a cone's volume 2 + (4 + 3) * sin(30) =
        // 5.5.
        float side, lowest, highest;
    } cases[] = {
        {ShapeModule::sphere, 5, -5, 5},       {ShapeModule::hemisphere, 5, 0, 5},
        {ShapeModule::cone, 3.5f, 0, 3},       {ShapeModule::coneVolume, 5.5f, 0, top},
        {ShapeModule::box, 0.5f, -0.5f, 3.5f}, {ShapeModule::circle, 5, 0, 0},
    };
    for (const auto& [type, side, lowest, highest] : cases) {
        shape_.type = type;
        AABB box;
        shape_.CalculateProceduralBounds(box, {1, 1, 1}, {1, 3});
        EXPECT_NEAR(box.min.x, -side, 1e-5f) << type;
        EXPECT_NEAR(box.max.y, side, 1e-5f) << type;
        EXPECT_NEAR(box.min.z, lowest, 1e-5f) << type;
        EXPECT_NEAR(box.max.z, highest, 1e-5f) << type;
    }
}

TEST_F(ShapeTest, EmitsFromASinglePointInAllDirections) {
    shape_.type = ShapeModule::sphere;
    // Without a radius the offset is zero and has no direction to normalize, so the direction must
    // come from elsewhere.
    shape_.radius = 0;
    expectSpread(speedOf, 1, 1);
    expectSpread(tiltOf, 0, 180);
}

}  // namespace
}  // namespace OPX
