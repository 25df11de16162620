/*
 * Checks the noise and the flow derived from it by mathematical properties, with one fixed
 * reference value as an anchor. Slopes and outflow are measured by central differences, sampling
 * one small step to either side of a place along each axis. The tolerances allow for the error of
 * that method and of float arithmetic.
 */
#include "Classes/effects/particles/CurlNoise.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace CurlNoise;
using engine::Vec3;

namespace {

constexpr Vec3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
constexpr Vec3 places[] = {{0.3f, 0.6f, 0.9f}, {-7.2f, 3.4f, -0.5f}, {12.8f, -20.1f, 5.3f}};
constexpr float step = 0.01f;

TEST(CurlNoiseTest, MatchesTheReferenceValueAndRepeats) {
    EXPECT_NEAR(PerlinNoise3::EvaluateNoise({3.14f, 42, 7}, 1).value, 0.13692f, 1e-5f);
    // The pattern repeats every 256 units on an axis, for negative coordinates too.
    EXPECT_NEAR(PerlinNoise3::EvaluateNoise({3.14f, 42 - 256, 7 + 512}, 1).value, 0.13692f, 1e-5f);
}

TEST(CurlNoiseTest, TheGradientIsTheSlopeOfTheValue) {
    const auto noise = [](Vec3 place) { return PerlinNoise3::Noise(place, 0.4f, 3, 2, 0.5f); };
    for (const Vec3 place : places) {
        for (const Vec3 axis : axes) {
            // Three octaves from frequency 0.4 reach 1.6, so a gradient that left out the factor
            // of its octave's frequency would miss this slope.
            const float rise = noise(place + axis * step).value - noise(place - axis * step).value;
            EXPECT_NEAR(noise(place).gradient.dot(axis), rise / (2 * step), 0.002f);
        }
    }
}

TEST(CurlNoiseTest, OctavesAreAveragedByWeight) {
    const float coarse = PerlinNoise3::EvaluateNoise(places[0], 1).value;
    const float fine = PerlinNoise3::EvaluateNoise(places[0], 3).value;
    EXPECT_FLOAT_EQ(PerlinNoise3::Noise(places[0], 1, 0, 3, 0.25f).value, coarse);
    // The second octave has three times the frequency and a quarter of the weight; dividing by 1 +
    // 0.25 keeps the sum in the range of one octave.
    EXPECT_FLOAT_EQ(PerlinNoise3::Noise(places[0], 1, 2, 3, 0.25f).value, (coarse + fine / 4) / 1.25f);
    // The frequency triples with each octave and would overflow a float by octave 81, so the count
    // must not be taken literally.
    EXPECT_TRUE(std::isfinite(PerlinNoise3::Noise(places[0], 1, 2'000'000'000, 3, 0.25f).value));
}

TEST(CurlNoiseTest, TheFlowHasNoSources) {
    SetCurlSettings({.frequency = 0.5f});
    for (const Vec3 place : places) {
        float outflow = 0;
        for (const Vec3 axis : axes)
            outflow += (ComputeCurlWithoutObstacles(place + axis * step) -
                        ComputeCurlWithoutObstacles(place - axis * step))
                           .dot(axis);
        EXPECT_NEAR(outflow / (2 * step), 0, 0.01f);
        // A flow of zero would also have no outflow, so the flow itself must be noticeable.
        EXPECT_GT(ComputeCurlWithoutObstacles(place).length(), 0.1f);
    }
}

}  // namespace
