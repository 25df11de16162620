/*
 * Evaluates gradients directly, through their optimized form, and as part of a MinMaxGradient. One
 * rainbow gradient is the sample for nearly all tests, which change its keys where they need to.
 * The direct result is checked against fixed colours, and the optimized one mostly against the
 * direct one.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine_ext/oparticle/curves/MinMaxGradient.h"
#include "tests/tools/TestColors.h"

namespace OPX {
namespace {

using engine::Color4B, engine::white;

constexpr float nan = std::numeric_limits<float>::quiet_NaN();

/// Red to green to blue, opaque until the middle and clear at the end.
GradientNEW rainbow() {
    GradientNEW gradient;
    gradient.m_NumColorKeys = 3;
    gradient.key[0] = {255, 0, 0, 255};
    gradient.key[1] = {0, 255, 0, 255};
    gradient.key[2] = {0, 0, 255, 0};
    // Times run from 0 to 65535, so this is a quarter. Colour and alpha share the keys but have
    // separate times: the second alpha key is at the middle.
    gradient.ctime[1] = 16384;
    gradient.ctime[2] = GradientNEW::endTime;
    gradient.m_NumAlphaKeys = 3;
    gradient.atime[1] = 32768;
    gradient.atime[2] = GradientNEW::endTime;
    return gradient;
}

Color4B evaluateOptimized(const GradientNEW& gradient, float t) {
    OptimizedGradient optimized;
    gradient.InitializeOptimized(&optimized);
    return optimized.Evaluate(t);
}

TEST(Gradient, BlendsColorsAndAlphaBetweenTheirKeys) {
    const struct {
        float t;
        Color4B expected;
    } cases[] = {
        {-1, {255, 0, 0, 255}},       {nan, {255, 0, 0, 255}},   {0, {255, 0, 0, 255}},
        {0.125f, {127, 127, 0, 255}}, {0.25f, {0, 255, 0, 255}}, {0.625f, {0, 128, 126, 192}},
        {1, {0, 0, 255, 0}},          {7, {0, 0, 255, 0}},
    };
    for (const auto& [t, expected] : cases)
        EXPECT_EQ(rainbow().Evaluate(t), expected) << t;
}

TEST(Gradient, IsTheSameWhenOptimized) {
    for (int i = 0; i <= 1000; i++) {
        const float t = static_cast<float>(i) / 1000;
        const Color4B exact = rainbow().Evaluate(t);
        const Color4B fast = evaluateOptimized(rainbow(), t);
        for (const auto channel : {&Color4B::r, &Color4B::g, &Color4B::b, &Color4B::a})
            ASSERT_NEAR(exact.*channel, fast.*channel, 2) << t;
    }
}

TEST(Gradient, NeedsTwoKeys) {
    EXPECT_EQ(GradientNEW().Evaluate(0.3f), white);
    GradientNEW gradient = rainbow();
    gradient.m_NumColorKeys = 1;
    // A single colour key counts as none and gives white, but alpha still follows its own three
    // keys.
    EXPECT_EQ(gradient.Evaluate(1), (Color4B{255, 255, 255, 0}));
    gradient.m_NumColorKeys = 0;
    gradient.m_NumAlphaKeys = 0;
    EXPECT_EQ(gradient.Evaluate(1), white);
    EXPECT_EQ(evaluateOptimized(gradient, 1), white);
}

TEST(Gradient, TakesTheLaterOfTwoKeysAtTheSameTime) {
    GradientNEW gradient = rainbow();
    // 30000 / 65535 is about 0.458, between the two times tested below.
    gradient.ctime[1] = gradient.ctime[0] = 30000;
    for (const auto evaluate :
         {+[](const GradientNEW&gradient, float t) { return gradient.Evaluate(t); }, evaluateOptimized}) {
        EXPECT_EQ(evaluate(gradient, 0.45f).r, 255);
        EXPECT_EQ(evaluate(gradient, 0.46f).r, 0);
        EXPECT_NEAR(evaluate(gradient, 0.46f).g, 255, 5);
    }
}

TEST(MinMaxGradient, EvaluatesByState) {
    MinMaxGradient gradient;
    gradient.minColor = {0, 0, 0, 0};
    gradient.maxColor = {255, 128, 0, 255};
    gradient.maxGradient = rainbow();
    const struct {
        MinMaxGradient::State state;
        // The random number as a byte: 0 gives the minimum, and 128 about the middle.
        uint8_t r;
        Color4B expected;  // at the start
    } cases[] = {
        {MinMaxGradient::constant, 0, {255, 128, 0, 255}},
        {MinMaxGradient::gradient, 0, {255, 0, 0, 255}},
        {MinMaxGradient::randomBetweenColors, 0, {0, 0, 0, 0}},
        {MinMaxGradient::randomBetweenColors, 128, {127, 64, 0, 127}},
        {MinMaxGradient::randomBetweenGradients, 0, white},
        {MinMaxGradient::randomBetweenGradients, 128, {255, 127, 127, 255}},
    };
    for (const auto& [state, r, expected] : cases) {
        gradient.minMaxState = state;
        EXPECT_EQ(gradient.Evaluate(0, r), expected) << state << " " << +r;
    }
}

}  // namespace
}  // namespace OPX
