#pragma once

#include <array>

/// A curve with one sample for each whole percent from 0 to 100, usually of a particle's life.
struct ParticleCurve {
    static constexpr int lastPercent = 100;
    static constexpr int sampleCount = lastPercent + 1;

    /// Returns the curve of a value that changes at the same rate all the time.
    static ParticleCurve even() {
        ParticleCurve curve;
        for (int percent = 0; percent <= lastPercent; percent++)
            curve.samples[percent] = static_cast<float>(percent);
        return curve;
    }

    /// Returns how far a value has come at `percent`, if the samples are percentages of its whole `change`.
    float apply(float start, float change, int percent) const {
        return start + change * static_cast<float>(samples[percent] * 0.01);
    }

    std::array<float, sampleCount> samples{};
};
