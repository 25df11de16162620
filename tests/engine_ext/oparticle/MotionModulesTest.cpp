// The modules that change how particles move and spin.

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine_ext/oparticle/modules/ClampVelocityModule.h"
#include "engine_ext/oparticle/modules/ForceModule.h"
#include "engine_ext/oparticle/modules/RotationBySpeedModule.h"
#include "engine_ext/oparticle/modules/RotationModule.h"
#include "engine_ext/oparticle/modules/VelocityModule.h"
#include "tests/engine_ext/oparticle/ParticleSet.h"
#include "tests/engine_ext/oparticle/SampleCurves.h"

namespace OPX {
namespace {

using engine::Vec3;

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float nan = std::numeric_limits<float>::quiet_NaN();

void expectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-4f) {
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
    EXPECT_NEAR(actual.z, expected.z, tolerance);
}

// The node's quarter turn takes its x axis to the world's y. A vector is turned only when curves
// and particles use different spaces: forward for world particles with local curves, backward for
// local particles with world curves. The length of 2 in the rows shows that the scale is applied
// per curve axis before the turn; applied afterwards, it would be 3 in the two turned rows.
TEST(VelocityAndForce, AreTurnedIntoTheSpaceOfTheParticles) {
    const struct {
        bool areParticlesLocal, areCurvesInWorld;
        Vec3 expected;  // of a vector along x, on a node that is turned by a quarter
    } cases[] = {
        {true, false, {2, 0, 0}},
        {true, true, {0, -2, 0}},
        {false, false, {0, 2, 0}},
        {false, true, {2, 0, 0}},
    };
    for (const auto& [areParticlesLocal, areCurvesInWorld, expected] : cases) {
        ParticleSet set;
        set.turnNode(90);
        set.readOnlyState.moveWithTransform = areParticlesLocal;
        set.readOnlyState.globalScale = {2, 3, 4};

        VelocityModule velocity;
        ForceModule force;
        for (VectorCurves* const curves :
             {static_cast<VectorCurves*>(&velocity), static_cast<VectorCurves*>(&force)}) {
            curves->x = constant(1);
            curves->y = curves->z = constant(0);
            curves->inWorldSpace = areCurvesInWorld;
        }
        velocity.Update(set.readOnlyState, set.state, set.particles, 0, 1);
        expectNear(set.particles.animatedVelocity[0], expected);
        // Velocity curves set the animated velocity directly, whereas a force is integrated: half
        // a second of it gives half the vector.
        force.Update(set.readOnlyState, set.state, set.particles, 0, 1, 0.5f);
        expectNear(set.particles.velocity[0], expected * 0.5f);
    }
}

/// A curve in every form that is evaluated in its own way.
TEST(VelocityModule, FollowsCurvesOfAllKinds) {
    // The factor 2 multiplies the keys, so this curve is worth 2 × 3 = 6 at the age used below.
    const MinMaxCurve late =
        minMaxCurve(MinMaxCurve::curve, 2, {{0.1f, 3}, {1, 3}});  // has no polynomial form
    const MinMaxCurve random =
        minMaxCurve(MinMaxCurve::randomBetweenCurves, 1, {{0, 9}, {1, 9}}, {{0, 5}, {1, 5}});
    ParticleSet set(200);
    // At a quarter of its life, a particle reads 2 from a straight curve that runs from 0 to 8.
    set.setAge(0.25f);
    const auto velocitiesOf = [&](const MinMaxCurve& x, const MinMaxCurve& y) {
        VelocityModule module;
        module.x = x;
        module.y = y;
        module.z = x;
        // The velocities are zeroed first so that no earlier combination of curves can leak into
        // the next result.
        set.particles.animatedVelocity.assign(200, {});
        module.Update(set.readOnlyState, set.state, set.particles, 0, 200);
        return set.particles.animatedVelocity;
    };
    expectNear(velocitiesOf(constant(4), constant(5))[7], {4, 5, 4});
    expectNear(velocitiesOf(straight(0, 8), constant(5))[7], {2, 5, 2});
    expectNear(velocitiesOf(straight(0, 8), late)[7], {2, 6, 2});
    // A plain curve in the group makes the random ones take their maximum.
    expectNear(velocitiesOf(straight(0, 8), random)[7], {2, 9, 2});
    // The range from 1 to 3 yields its maximum here as well, because the plain curve shares the
    // group with it.
    expectNear(velocitiesOf(between(1, 3), late)[7], {3, 6, 3});

    // The random y curve has to keep its spread between 5 and 9 beside these two x curves, unlike
    // beside the straight one above. Two hundred particles are enough to come within 0.2 of both
    // ends.
    for (const MinMaxCurve& x : {between(0, 1), late}) {
        float lowest = infinity, highest = 0;
        for (const Vec3 velocity : velocitiesOf(x, random)) {
            lowest = std::min(lowest, velocity.y);
            highest = std::max(highest, velocity.y);
        }
        EXPECT_NEAR(lowest, 5, 0.2f);
        EXPECT_NEAR(highest, 9, 0.2f);
    }
}

TEST(ForceModule, CanDrawItsRandomValuesAnewInEachStep) {
    ForceModule module;
    module.x = module.y = module.z = between(1, 2);
    ParticleSet set;
    const auto step = [&] {
        // The force adds to the velocity, so it has to be reset before two steps can be compared.
        set.particles.velocity[0] = {};
        module.Update(set.readOnlyState, set.state, set.particles, 0, 1, 1);
        return set.particles.velocity[0];
    };
    const Vec3 first = step();
    // Without randomizePerFrame a particle gets the same random values again in the next step,
    // though x and y differ from one another.
    EXPECT_EQ(step(), first);
    EXPECT_NE(first.x, first.y);
    module.randomizePerFrame = true;
    EXPECT_NE(step(), step());
}

// Compares the closed-form update, which jumps straight to an age, with many small steps of the
// ordinary one. Both sets start as copies, so that the random force along z draws the same values
// for the same particle.
TEST(ProceduralUpdate, ArrivesWhereTheStepsLead) {
    VelocityModule velocity;
    velocity.x = straight(0, 4);
    velocity.y = straight(1, 2);
    ForceModule force;
    force.x = straight(6, 0);
    force.y = constant(-3);
    // The minimum curve is a constant 0 and the maximum has four keys with a change of sign, so
    // the closed form must join several segments correctly.
    force.z =
        minMaxCurve(MinMaxCurve::randomBetweenCurves, 2, {{0, 1}, {0.3f, 2}, {0.6f, -1}, {1, 4}}, {{0, 0}});
    RotationModule rotation;
    rotation.curve = straight(0, 90);

    ParticleSet stepped(3);
    stepped.particles.startLifetime = stepped.particles.lifetime = {2, 3, 4};
    ParticleSet direct = stepped;
    constexpr int steps = 2000;
    for (int i = 0; i < steps; i++) {
        // Each particle lives through three quarters of its life.
        ParticleSystemParticles& particles = stepped.particles;
        for (size_t p = 0; p < 3; p++) {
            // The step is a share of the particle's own lifetime, so the three reach the same
            // relative age although they live 2, 3 and 4 seconds.
            const float dt = particles.startLifetime[p] * 0.75f / steps;
            // Animated velocity and rotational speed are rebuilt in each step, so they must be
            // cleared before the modules run. The plain velocity is not cleared, because it
            // accumulates the force.
            particles.animatedVelocity[p] = {};
            particles.rotationalSpeed[p] = 0;
            rotation.Update(particles, p, p + 1);
            velocity.Update(stepped.readOnlyState, stepped.state, particles, p, p + 1);
            force.Update(stepped.readOnlyState, stepped.state, particles, p, p + 1, dt);
            particles.lifetime[p] -= dt;
            particles.position[p] =
                particles.position[p] + (particles.velocity[p] + particles.animatedVelocity[p]) * dt;
            particles.rotation[p] += particles.rotationalSpeed[p] * dt;
        }
    }
    direct.setAge(0.75f);
    rotation.UpdateProcedural(direct.particles);
    velocity.UpdateProcedural(direct.readOnlyState, direct.state, direct.particles);
    force.UpdateProcedural(direct.readOnlyState, direct.state, direct.particles);
    // The 4 is the longest lifetime in the set, so the boxes have to cover the slowest-ageing
    // particle too.
    const AABB slow = velocity.CalculateProceduralBounds(engine::Mat4::identity, 4);
    const AABB fast = force.CalculateProceduralBounds(engine::Mat4::identity, 4);
    for (size_t p = 0; p < 3; p++) {
        const Vec3 position = direct.particles.position[p];
        expectNear(position, stepped.particles.position[p], 0.05f);
        expectNear(direct.particles.velocity[p], stepped.particles.velocity[p], 0.05f);
        expectNear(direct.particles.animatedVelocity[p], stepped.particles.animatedVelocity[p], 0.05f);
        // For the lifetime of 4, the speed grows as 90 × t / 4 and three seconds of it add up to
        // 90 / 4 × 9 / 2 = 101.25.
        EXPECT_NEAR(direct.particles.rotation[p], stepped.particles.rotation[p], 0.5f);
        // Each module bounds its own share of the motion, so the limits are added before they are
        // compared with the position.
        EXPECT_LE(position.x, slow.max.x + fast.max.x);
        EXPECT_GE(position.y, slow.min.y + fast.min.y);
    }
}

TEST(RotationModules, AddTheirSpeeds) {
    ParticleSet set(2);
    set.setAge(0.5f);
    set.particles.velocity = {{0, 3, 0}, {40, 0, 0}};
    set.particles.animatedVelocity[0] = {0, 3, 0};
    set.readOnlyState.globalScale = {2, 2, 2};
    RotationModule overLife;
    overLife.curve = straight(0, 100);
    RotationBySpeedModule bySpeed;
    bySpeed.curve = straight(10, 20);
    bySpeed.range = {1, 5};
    overLife.Update(set.particles, 0, 2);
    bySpeed.Update(set.readOnlyState, set.particles, 0, 2);
    // Half of the straight curve over life gives 50. The plain and animated velocities add up to
    // 6, which the scale of 2 reduces to 3, the middle of the range from 1 to 5 and so 15 on the
    // second curve.
    EXPECT_FLOAT_EQ(set.particles.rotationalSpeed[0], 50 + 15);
    // A speed of 40 / 2 = 20 lies beyond the range and is held at its end, which gives 20.
    EXPECT_FLOAT_EQ(set.particles.rotationalSpeed[1], 50 + 20);
}

class ClampVelocity : public testing::Test {
protected:
    ClampVelocity() {
        // Drag is switched off so that the limit acts alone until a test sets drag again. The
        // starting speed is 5, from the 3-4-5 triangle.
        module_.drag = constant(0);
        set_.particles.velocity[0] = {3, 4, 0};
    }
    /// Returns the total velocity after a step of `dt` seconds.
    Vec3 step(float dt = 1 / 30.0f) {
        module_.Update(set_.readOnlyState, set_.state, set_.particles, 0, 1, dt);
        return set_.particles.velocity[0] + set_.particles.animatedVelocity[0];
    }

    ClampVelocityModule module_;
    ParticleSet set_;
};

TEST_F(ClampVelocity, LimitsTheSpeedInTheScaleOfTheSystem) {
    module_.magnitude = constant(1);
    set_.readOnlyState.globalScale = {2, 2, 2};
    module_.dampen = 0.5f;
    expectNear(step(0), {3, 4, 0});
    // The limit of 1 becomes 2 under the scale, so the speed of 5 is 3 too high. A dampen of 0.5
    // removes half of that in a thirtieth of a second, leaving 3.5; a step of no length removes
    // nothing.
    expectNear(step(), Vec3(3, 4, 0) * (3.5f / 5));
    module_.dampen = 1;
    expectNear(step(), Vec3(3, 4, 0) * (2 / 5.0f));
    // Once the speed is at the limit, another step leaves it alone.
    expectNear(step(), Vec3(3, 4, 0) * (2 / 5.0f));
}

TEST_F(ClampVelocity, CountsTheAnimatedVelocityButKeepsIt) {
    module_.magnitude = constant(1);
    set_.particles.animatedVelocity[0] = {3, 4, 0};
    // The total speed of 10 is cut to 1. Since the animated part stays at (3, 4, 0), the plain
    // velocity has to turn into (-2.4, -3.2, 0).
    expectNear(step(), {0.6f, 0.8f, 0});
    expectNear(set_.particles.animatedVelocity[0], {3, 4, 0});
}

TEST_F(ClampVelocity, CanLimitEachAxisOfTheNodeOrTheWorld) {
    module_.separateAxis = true;
    module_.x = constant(1);
    module_.y = constant(2);
    set_.readOnlyState.moveWithTransform = false;
    set_.turnNode(90);
    const ParticleSystemParticles before = set_.particles;
    // The node's x axis points along the world's y, so the limit of 1 holds for the world's y and
    // the limit of 2 for its x.
    expectNear(step(), {2, 1, 0});
    set_.particles = before;
    set_.particles.velocity[0].x = -3;
    module_.inWorldSpace = true;
    // Limits apply to the size of a component and keep its sign, so -3 becomes -1.
    expectNear(step(), {-1, 2, 0});

    // A particle that moves along the node's x axis has only that limit.
    module_.inWorldSpace = false;
    set_.turnNode(45);
    set_.particles.velocity[0] = {3, 3, 0};
    expectNear(step(), {std::sqrt(0.5f), std::sqrt(0.5f), 0});
}

TEST_F(ClampVelocity, DragStopsParticlesButNeverTurnsThem) {
    module_.dampen = 0;
    module_.drag = constant(2);
    // Plain drag takes drag × time off the speed: 5 - 2 × 1 = 3.
    expectNear(step(1), Vec3(3, 4, 0) * (3 / 5.0f));
    module_.multiplyDragByParticleVelocity = true;
    // With the velocity factor the loss grows with the square of the speed: 2 × 3² × 0.1 = 1.8,
    // from 3 down to 1.2.
    expectNear(step(0.1f), Vec3(3, 4, 0) * (1.2f / 5));
    module_.multiplyDragByParticleVelocity = false;
    module_.multiplyDragByParticleSize = true;
    set_.particles.size[0] = 0.5f;
    // The size is taken as the diameter of a disc: its area of π × 0.25² times the drag of 2 is
    // 0.392699.
    expectNear(step(1), Vec3(3, 4, 0) * ((1.2f - 0.392699f) / 5));
    set_.particles.size[0] = 50;
    // Here the loss is far greater than the speed that is left, so the particle stops instead of
    // going backwards.
    expectNear(step(1), {});
}

TEST_F(ClampVelocity, StaysFiniteForAnySettings) {
    module_.drag = constant(1);
    for (const float odd : {nan, infinity, 3.0f, 0.0f, -1.0f}) {
        for (const bool separateAxis : {false, true}) {
            module_.separateAxis = separateAxis;
            module_.dampen = odd;
            module_.x = module_.magnitude = constant(odd);
            set_.particles.velocity[0] = {3, 4, 0};
            // A NaN length fails this comparison too, so the check covers both broken numbers and
            // a particle that gains speed.
            EXPECT_LE(step().length(), 5) << odd;
        }
    }
}

}  // namespace
}  // namespace OPX
