/*
 * Checks that stored curves and gradients become the forms that are evaluated, and that a second
 * transfer into the same object leaves nothing of the first.
 */
#include "engine_ext/oparticle/StoredData.h"

#include <gmock/gmock.h>

#include "engine_ext/oparticle/curves/MinMaxCurve.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {
namespace {

using engine::Color4B;

TEST(StoredDataTest, CurvesKeepTheirKeysAndWhatHappensBeyondThem) {
    MinMaxCurveData data;
    data.scalar = 10;
    data.minMaxState = MinMaxCurve::curve;
    data.maxCurve = {{{0, 0, 0, 1}, {0.5f, 0.5f, 1, 1}, {0.75f, 1, 2, 0}, {1, 1, 0, 0}}, 8, 2};
    MinMaxCurve curve;
    TransferMinMaxCurveFromData(&curve, data);
    EXPECT_NEAR(Evaluate(curve, 0.25f, 0), 2.5f, 1e-4f);
    EXPECT_NEAR(Evaluate(curve, 1.25f, 0), 2.5f, 1e-4f) << "it repeats";

    data.maxCurve = {{{0, 0, 0, 1}, {1, 1, 1, 0}}, 8, 8};
    TransferMinMaxCurveFromData(&curve, data);
    EXPECT_TRUE(curve.isOptimizedCurve);
    // With the old keys, the curve would have reached 10 at 0.75.
    EXPECT_NEAR(Evaluate(curve, 0.75f, 0), 7.5f, 1e-4f) << "the new keys replace the old ones";
}

TEST(StoredDataTest, TwoConstantsAreTheFirstKeys) {
    MinMaxCurveData data;
    data.scalar = 2;
    data.minMaxState = MinMaxCurve::randomBetweenConstants;
    data.maxCurve.keyframes = {{0, 5}, {1, 100}};
    data.minCurve.keyframes = {{0, 3}, {1, 100}};
    MinMaxCurve curve;
    TransferMinMaxCurveFromData(&curve, data);
    // The limits are 3 * 2 = 6 and 5 * 2 = 10, selected by the random factors 0 and 1. The second
    // keys of 100 must not matter, even at their own time.
    EXPECT_FLOAT_EQ(Evaluate(curve, 1, 0), 6);
    EXPECT_FLOAT_EQ(Evaluate(curve, 1, 1), 10);
}

TEST(StoredDataTest, GradientsKeepEightKeysOfEachKind) {
    MinMaxGradientData data;
    data.minMaxState = MinMaxGradient::gradient;
    for (uint8_t i = 0; i < 10; i++) {
        data.maxGradient.colorKeys.push_back({static_cast<uint16_t>(i * 1000), {i, 0, 0}});
        data.maxGradient.alphaKeys.push_back({static_cast<uint16_t>(i * 1000), static_cast<uint16_t>(i * 2)});
    }
    MinMaxGradient gradient;
    TransferMinMaxGradientFromData(&gradient, data);
    EXPECT_EQ(gradient.Evaluate(0, 0), (Color4B{0, 0, 0, 0}));
    // Of ten keys, the last two are dropped. Beyond the last kept key its value holds: red 7 and
    // alpha 7 * 2 = 14, not 9 and 18.
    EXPECT_EQ(gradient.Evaluate(1, 0), (Color4B{7, 0, 0, 14}));

    // The numbers of keys may differ.
    data.maxGradient.colorKeys.resize(2);
    TransferMinMaxGradientFromData(&gradient, data);
    EXPECT_EQ(gradient.Evaluate(1, 0), (Color4B{1, 0, 0, 14}));
}

}  // namespace
}  // namespace OPX
