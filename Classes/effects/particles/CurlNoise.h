#pragma once

#include "engine/math/Geometry.h"

/// A smooth random flow that has neither sources nor sinks, so that particles swirl in it without bunching
/// up. Main thread only.
namespace CurlNoise {

struct CurlSettings {
    float frequency = 1;
    int octaves = 2;
    /// The factors by which the frequency and the weight change from one octave to the next.
    float lacunarity = 2;
    float persistence = 0.5f;
};

/// Replaces the process-wide settings of ComputeCurlWithoutObstacles().
void SetCurlSettings(const CurlSettings& settings);
/// Returns the flow at `position`.
engine::Vec3 ComputeCurlWithoutObstacles(engine::Vec3 position);

/// Improved gradient noise in three dimensions.
namespace PerlinNoise3 {

/// Finer octaves than this many are lost in a float's precision, and are left out.
constexpr int maxOctaves = 24;

struct Sample {
    float value = 0;
    /// The derivative of the value with respect to the position.
    engine::Vec3 gradient;
};

/// Returns the noise at `position` times `frequency`.
Sample EvaluateNoise(engine::Vec3 position, float frequency);
/// Returns the weighted mean of several octaves of noise. The first octave is always included.
Sample Noise(engine::Vec3 position, float frequency, int octaves, float lacunarity, float persistence);

}  // namespace PerlinNoise3

}  // namespace CurlNoise
