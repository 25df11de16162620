#pragma once

#include "Classes/effects/particles/CurlNoise.h"
#include "Classes/effects/particles/ParticleSystemModule.h"

/// Pushes the particles of a system in gravity mode along a swirling field.
class NoiseModule : public ParticleSystemModule {
public:
    NoiseModule() : ParticleSystemModule(ParticleSystemModuleFlag::noise) {}

    /// Returns how far a particle at `position` is pushed in 1/60 of a second. Replaces the process-wide
    /// curl settings.
    engine::Vec3 generateNoise(engine::Vec3 position) const {
        CurlNoise::SetCurlSettings(settings);
        return CurlNoise::ComputeCurlWithoutObstacles(position) * strength;
    }

    CurlNoise::CurlSettings settings{.octaves = 1};
    float strength = 1;
};
