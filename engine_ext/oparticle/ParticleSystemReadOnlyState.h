#pragma once

#include <cstdint>

#include "engine/math/Geometry.h"

namespace engine {
class Node;
}

namespace OPX {

/// The settings of a particle system as a whole. The simulation only reads them, apart from `globalScale`.
class ParticleSystemReadOnlyState {
public:
    enum ScalingMode : int32_t { hierarchy, local, none };

    /// Returns the factor between a particle's size setting and its size on screen.
    float GetRenderScale() const { return renderScale; }
    /// Computes `globalScale` for the system's current place in the scene.
    void SetGlobalScale(const engine::Node& system);

    /// Length of one cycle in seconds.
    float lengthInSec = 5;
    /// Seconds before the first cycle.
    float startDelay = 0;
    /// Speed of the system's clock. It stands still if this is negative.
    float speed = 1;
    /// Seeds the random streams. 0 means a different seed for each system.
    uint32_t randomSeed = 0;
    /// Whether the cycle repeats.
    bool looping = true;
    /// Whether a new play starts without the delay.
    bool prewarm = false;
    /// A ScalingMode. Any other value counts as `none`.
    int32_t scalingMode = hierarchy;
    bool playOnAwake = true;
    /// Whether the particles' positions and velocities are in the node's space, so that they follow the node,
    /// or in world space.
    bool moveWithTransform = true;
    float renderScale = 1;
    /// The scale of speeds, gravity and offsets on each axis. Recomputed in every frame.
    engine::Vec3 globalScale{0, 0, 0};
};

}  // namespace OPX
