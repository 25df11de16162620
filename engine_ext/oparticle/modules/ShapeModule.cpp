#include "engine_ext/oparticle/modules/ShapeModule.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine_ext/oparticle/curves/MinMaxCurve.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

using engine::Vec2;
using engine::Vec3;

namespace {

/// Where a particle starts in the node's space, and the direction in which it moves off, of any length.
struct Launch {
    Vec3 offset;
    Vec3 direction;
};

/// Returns a random point on the circle of radius 1.
Vec2 drawCirclePoint(ParticleRandom& random) {
    const float angle = 2 * std::numbers::pi_v<float> * (1 - random.nextFloat());
    return {std::cos(angle), std::sin(angle)};
}

/// Returns a random point on the sphere of radius 1.
Vec3 drawDirection(ParticleRandom& random) {
    const float z = 1 - 2 * random.nextFloat();
    const Vec2 point = drawCirclePoint(random) * std::sqrt(1 - z * z);
    return {point.x, point.y, z};
}

Launch launchFromSphere(const ShapeModule& shape, ParticleRandom& random) {
    const bool isShell = shape.type == ShapeModule::sphereShell || shape.type == ShapeModule::hemisphereShell;
    const bool isHalf = shape.type == ShapeModule::hemisphere || shape.type == ShapeModule::hemisphereShell;
    float radius = shape.radius;
    if (!isShell) {
        // The volume grows with the cube of the radius.
        const float inner = 1 - shape.radiusThickness;
        radius *= std::cbrt(blendMinMax(1, inner * inner * inner, random.nextFloat()));
    }
    Vec3 direction = drawDirection(random);
    if (isHalf)
        direction.z = std::abs(direction.z);
    return {direction * radius, direction};
}

Launch launchFromCone(const ShapeModule& shape, ParticleRandom& random) {
    const bool isShell = shape.type == ShapeModule::coneShell || shape.type == ShapeModule::coneVolumeShell;
    const bool isVolume = shape.type == ShapeModule::coneVolume || shape.type == ShapeModule::coneVolumeShell;
    const float inner = std::max(1 - shape.radiusThickness, 0.001f);
    const float distance = isShell ? 1 : blendMinMax(1, inner, random.nextFloat());
    const Vec2 base = drawCirclePoint(random) * distance;

    // The direction leads through a point of the disc, by default through the one where the particle starts.
    Vec2 aim = base;
    if (shape.randomDirection && !isVolume) {
        aim = drawCirclePoint(random);
        aim *= std::sqrt(1 - random.nextFloat());
    }
    const float angle = engine::degreesToRadians(shape.angle);
    const Vec3 direction(std::sin(angle) * aim.x, std::sin(angle) * aim.y, std::cos(angle));
    const Vec3 offset(shape.radius * base.x, shape.radius * base.y, 0);
    if (!isVolume)
        return {offset, direction};
    return {offset + direction.normalized() * (shape.length * random.nextFloat()), direction};
}

Launch launchFromBox(const ShapeModule& shape, ParticleRandom& random) {
    const float x = shape.boxX * (0.5f - random.nextFloat());
    const float y = shape.boxY * (0.5f - random.nextFloat());
    const float z = shape.boxZ * (0.5f - random.nextFloat());
    return {{x, y, z}, {0, 0, 1}};
}

/// Starts a particle between `arcStart` and `arcStart` + `arcLength`, which are shares of the whole arc.
Launch launchFromCircle(const ShapeModule& shape, ParticleRandom& random, float arcStart, float arcLength) {
    const float angle = engine::degreesToRadians(shape.arc) * (arcStart + arcLength * random.nextFloat());
    const Vec3 direction(std::cos(angle), std::sin(angle), 0);
    const float inner = std::sqrt(engine::notNegative(1 - shape.radiusThickness));
    const float distance = std::sqrt(blendMinMax(inner, 1, random.nextFloat()));
    return {direction * (shape.radius * distance), direction};
}

/// Returns a box whose middle lies on the z axis.
AABB boxAroundAxis(float x, float y, float minZ, float maxZ) {
    return {{-x, -y, minZ}, {x, y, maxZ}};
}

}  // namespace

void ShapeModule::AwakeFromLoad(const ParticleSystemReadOnlyState& readOnlyState) {
    // With a fixed seed this is the stream of the start values. Scenes are designed with that.
    random_ = ParticleRandom(readOnlyState.randomSeed ? readOnlyState.randomSeed : GetGlobalRandomSeed());
}

void ShapeModule::Start(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemParticles& particles,
                        const engine::Mat4& matrix, size_t first) {
    // A circle can divide its arc evenly among the particles. Each starts in a part of its share, which
    // begins at the same place for all of them.
    const bool dividesArc = type == circle && burstSpread;
    const float shareStart = dividesArc ? (1 - spreadSpaceThickness) * random_.nextFloat() : 0;
    const float share = 1 / static_cast<float>(particles.array_size() - first);
    const Vec3 scale = withoutFlips(readOnlyState.globalScale);

    for (size_t i = first; i < particles.array_size(); i++) {
        Launch launch;
        switch (type) {
            case sphere:
            case sphereShell:
            case hemisphere:
            case hemisphereShell:
                launch = launchFromSphere(*this, random_);
                break;
            case cone:
            case coneShell:
            case coneVolume:
            case coneVolumeShell:
                launch = launchFromCone(*this, random_);
                break;
            case box:
                launch = launchFromBox(*this, random_);
                break;
            case circle:
                launch = dividesArc ? launchFromCircle(*this, random_,
                                                       (static_cast<float>(i - first) + shareStart) * share,
                                                       spreadSpaceThickness * share)
                                    : launchFromCircle(*this, random_, 0, 1);
                break;
            default:
                return;
        }
        // The flat cones have drawn their directions already.
        if (randomDirection && type != cone && type != coneShell)
            launch.direction = drawDirection(random_);
        particles.velocity[i] = transformDirection(matrix, launch.direction.normalized());
        particles.position[i] =
            particles.position[i] + transformDirection(matrix, scaled(launch.offset, scale));
    }
}

void ShapeModule::CalculateProceduralBounds(AABB& bounds, Vec3 scale, Vec2 reach) const {
    const float tilt = std::sin(engine::degreesToRadians(angle));
    const float height = length * std::cos(engine::degreesToRadians(angle));
    const float topRadius = radius + length * tilt;
    AABB places = bounds;
    AABB directions = boxAroundAxis(1, 1, -1, 1);
    switch (type) {
        case sphere:
        case sphereShell:
            places = boxAroundAxis(radius, radius, -radius, radius);
            break;
        case hemisphere:
        case hemisphereShell:
            places = boxAroundAxis(radius, radius, 0, radius);
            directions = boxAroundAxis(1, 1, 0, 1);
            break;
        case cone:
        case coneShell:
            places = boxAroundAxis(radius, radius, 0, 0);
            directions = boxAroundAxis(tilt, tilt, 0, 1);
            break;
        case coneVolume:
        case coneVolumeShell:
            places = boxAroundAxis(topRadius, topRadius, 0, height);
            directions = boxAroundAxis(tilt, tilt, 0, 1);
            break;
        case box:
            places = boxAroundAxis(boxX / 2, boxY / 2, -boxZ / 2, boxZ / 2);
            directions = boxAroundAxis(0, 0, 0, 1);
            break;
        case circle:
            places = boxAroundAxis(radius, radius, 0, 0);
            directions = boxAroundAxis(1, 1, 0, 0);
            break;
        default:
            break;
    }
    if (randomDirection && type != cone && type != coneShell)
        directions = boxAroundAxis(1, 1, -1, 1);

    for (const float distance : {reach.x, reach.y}) {
        AABB way;
        way.Include(directions.min * distance);
        way.Include(directions.max * distance);
        bounds.Include(scaled(places.min, scale) + way.min);
        bounds.Include(scaled(places.max, scale) + way.max);
    }
}

}  // namespace OPX
