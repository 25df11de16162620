/*
 * Slows particles in two independent passes: first a speed limit, on each axis or on the speed as
 * a whole, then drag, which starts from the velocities the limit has left. Both measure a
 * particle's own and animated velocity together and write the result back through the own velocity
 * alone. Each pass picks a curve mode before its loop. The random draws come from the particle's
 * stored seed, so a particle with an unchanged seed keeps its place between minimum and maximum
 * from step to step.
 */
#include "engine_ext/oparticle/modules/ClampVelocityModule.h"

#include <cmath>
#include <numbers>

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

using engine::Vec3;

namespace {

// The offsets differ so that a particle's limit and its drag do not come from the same draw.
constexpr uint32_t limitSeedOffset = 0x13371337;
constexpr uint32_t dragSeedOffset = 0x53271233;

/// Returns the speed after it has lost `share` of what is above `limit`.
float limited(float speed, float limit, float share) {
    limit = engine::notNegative(limit);
    // With speed 10, limit 4 and share 0.25 this gives 4 * 0.25 + 10 * 0.75 = 8.5. A share of 1
    // gives the limit itself.
    return speed > limit ? limit * share + speed * (1 - share) : speed;
}

/// Changes the particle's own velocity so that its total velocity becomes `velocity`.
void setTotalVelocity(ParticleSystemParticles& particles, size_t i, Vec3 velocity) {
    particles.velocity[i] = velocity - particles.animatedVelocity[i];
}

}  // namespace

void ClampVelocityModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                                 const ParticleSystemState& state, ParticleSystemParticles& particles,
                                 size_t from, size_t to, float dt) const {
    if (dampen > 0) {
        // The power makes the result independent of how time is cut into steps. With a dampen of
        // 0.75, a step of 1/30 s keeps 0.25 of the excess, and two steps of 1/60 s keep 0.5 * 0.5,
        // the same.
        const float share = 1 - std::pow(1 - engine::toFraction(dampen), dt * 30);
        if (separateAxis)
            limitAxes(readOnlyState, state, particles, from, to, share);
        else
            limitSpeed(readOnlyState, particles, from, to, share);
    }
    // A scalar of 0 turns the drag off whatever the kind of its curve.
    if (drag.scalar != 0)
        applyDrag(particles, from, to, dt);
}

void ClampVelocityModule::limitAxes(const ParticleSystemReadOnlyState& readOnlyState,
                                    const ParticleSystemState& state, ParticleSystemParticles& particles,
                                    size_t from, size_t to, float share) const {
    const TransformationMatrices matrices = GetTransformationMatrices(readOnlyState, state, inWorldSpace);
    const Vec3 scale = readOnlyState.globalScale;
    // The kind of the x curve decides for all three.
    const bool areOptimized = x.isOptimizedCurve && y.isOptimizedCurve && z.isOptimizedCurve;
    const bool isConstant = x.minMaxState == MinMaxCurve::constant;
    // If x is constant, y and z are read as their scalars too, even if they are curves. Otherwise
    // the polynomial forms are used only if all three curves have them.
    const auto mode = isConstant || areOptimized ? chooseMode(x) : ParticleSystemCurveEvalMode::general;
    withCurveReaders(mode, [&](auto read) {
        const auto limitX = read(x), limitY = read(y), limitZ = read(z);
        for (size_t i = from; i < to; i++) {
            const float t = ageOf(particles, i);
            // The three axes take successive draws from this generator, so the order of the calls
            // below decides which axis gets which value.
            ParticleRandom random(particles.randomSeed[i] + limitSeedOffset);
            const auto limitAxis = [&](float velocity, const auto& limitOf, float axisScale) {
                const float limit = limitOf(t, random.nextFloat()) * std::abs(axisScale);
                return std::copysign(limited(std::abs(velocity), limit, share), velocity);
            };
            // The limits hold along the axes of the curves' space, so the velocity is turned into
            // that space and back again afterwards.
            Vec3 velocity = transformDirection(matrices.toCurves, totalVelocityOf(particles, i));
            velocity.x = limitAxis(velocity.x, limitX, scale.x);
            velocity.y = limitAxis(velocity.y, limitY, scale.y);
            velocity.z = limitAxis(velocity.z, limitZ, scale.z);
            setTotalVelocity(particles, i, transformDirection(matrices.toParticles, velocity));
        }
    });
}

void ClampVelocityModule::limitSpeed(const ParticleSystemReadOnlyState& readOnlyState,
                                     ParticleSystemParticles& particles, size_t from, size_t to,
                                     float share) const {
    // The limit applies to the speed without the node's scale. With a scale of 2, a velocity of
    // length 10 counts as 5; a limit of 4 and a share of 1 then multiply it by 4 / 5, to length 8.
    const Vec3 unscale = inverseScale(readOnlyState.globalScale);
    withCurveReaders(chooseMode(magnitude), [&](auto read) {
        const auto limit = read(magnitude);
        for (size_t i = from; i < to; i++) {
            const float r = ParticleRandom(particles.randomSeed[i] + limitSeedOffset).nextFloat();
            const Vec3 velocity = totalVelocityOf(particles, i);
            const float speed = scaled(velocity, unscale).length();
            const float newSpeed = limited(speed, limit(ageOf(particles, i), r), share);
            // This holds only for a speed above a limit of at least 0, so the division is never by
            // 0, and slower particles are not written at all.
            if (newSpeed < speed)
                setTotalVelocity(particles, i, velocity * (newSpeed / speed));
        }
    });
}

void ClampVelocityModule::applyDrag(ParticleSystemParticles& particles, size_t from, size_t to,
                                    float dt) const {
    withCurveReaders(chooseMode(drag), [&](auto read) {
        const auto dragAt = read(drag);
        for (size_t i = from; i < to; i++) {
            const float r = ParticleRandom(particles.randomSeed[i] + dragSeedOffset).nextFloat();
            const Vec3 velocity = totalVelocityOf(particles, i);
            const float speed = velocity.length();
            float loss = dragAt(ageOf(particles, i), r) * dt;
            // The area is that of a circle with the size as its diameter: size 2 gives pi. Both
            // multipliers apply if both are set.
            if (multiplyDragByParticleSize)
                loss *= std::numbers::pi_v<float> * particles.size[i] * particles.size[i] / 4;
            if (multiplyDragByParticleVelocity)
                loss *= speed * speed;
            // A loss greater than the speed stops the particle instead of reversing it. A resting
            // particle is skipped, as it has no direction to scale.
            if (speed > 0)
                setTotalVelocity(particles, i, velocity * (engine::notNegative(speed - loss) / speed));
        }
    });
}

}  // namespace OPX
