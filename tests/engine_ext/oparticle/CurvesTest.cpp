/*
 * Compares each way of evaluating a curve with an independent calculation. Key curves are checked
 * against a local Hermite formula, and then serve as the reference for the polynomial forms and
 * their integrals, which are checked against running sums. MinMaxCurve comes last, as it picks
 * between constants and curves by its state and a random number. The remaining cases cover root
 * finding and input such as empty curves, coinciding keys and times that are not finite.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "tests/engine_ext/oparticle/SampleCurves.h"

namespace OPX {
namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float nan = std::numeric_limits<float>::quiet_NaN();

/// Interpolates between two keys with the Hermite basis functions.
float hermite(const Keyframe& left, const Keyframe& right, float t) {
    const float length = right.time - left.time;
    // The basis functions need a position from 0 to 1. Slopes are per unit of time, so they are
    // multiplied by the length below to fit that scale.
    const float s = (t - left.time) / length;
    const float s2 = s * s, s3 = s2 * s;
    return (2 * s3 - 3 * s2 + 1) * left.value + (s3 - 2 * s2 + s) * length * left.outSlope +
           (3 * s2 - 2 * s3) * right.value + (s3 - s2) * length * right.inSlope;
}

// Uneven spacing and slopes that differ on the two sides of a key make a wrong segment or a
// swapped slope show up. The three segments are also more than the optimized form takes.
const std::vector<Keyframe> wavy = {{0, 1, 0, -2}, {0.3f, -1, 0.5f, 3}, {0.7f, 2, -1, 0}, {1, 0.5f, 4, 0}};

TEST(AnimationCurve, InterpolatesInAnyOrderOfTimes) {
    const AnimationCurve curve = keyCurve(wavy);
    for (int i = 0; i < 1000; i++) {
        // 377 and 1000 share no factor, so this visits every thousandth once but in jumps: 0,
        // 0.377, 0.754, 0.131. A segment remembered from the previous call is therefore often the
        // wrong one, before or after the right one.
        const float t = static_cast<float>(i * 377 % 1000) / 1000;
        const size_t left = t < 0.3f ? 0 : t < 0.7f ? 1 : 2;
        ASSERT_NEAR(curve.Evaluate(t), hermite(wavy[left], wavy[left + 1], t), 1e-5f) << t;
        ASSERT_EQ(curve.EvaluateWithoutCache(t), curve.Evaluate(t)) << t;
    }
}

TEST(AnimationCurve, ContinuesOutsideItsKeys) {
    constexpr int clamp = 0, repeat = 2, pingPong = 4;
    const struct {
        int code;
        float before, after;  // the times within the curve that stand for -0.25 and 1.25
    } cases[] = {{clamp, 0, 1}, {repeat, 0.75f, 0.25f}, {pingPong, 0.25f, 0.75f}};
    for (const auto& [code, before, after] : cases) {
        AnimationCurve curve = keyCurve({{0, 5}, {1, 6}});
        // Both expectations are read inside the curve while the codes are still untouched. For
        // example, repeat maps -0.25 to 0.75, and pingPong mirrors it to 0.25.
        const float expectedBefore = curve.Evaluate(before);
        const float expectedAfter = curve.Evaluate(after);
        curve.SetPreInfinity(code);
        EXPECT_FLOAT_EQ(curve.Evaluate(-0.25f), expectedBefore) << code;
        // Only the side before the first key has been changed so far, so the other side must still
        // hold the last value.
        EXPECT_FLOAT_EQ(curve.Evaluate(1.25f), 6) << code;
        curve.SetPostInfinity(code);
        EXPECT_FLOAT_EQ(curve.Evaluate(1.25f), expectedAfter) << code;
    }
}

TEST(AnimationCurve, FindsTheKeysAroundATime) {
    const AnimationCurve curve = keyCurve({{0.2f, 1}, {0.4f, 2}, {0.4f, 3}, {0.8f, 4}, {1, 5}});
    const struct {
        float time;
        // An index of -1 means that no key lies before the time, and the last key twice means that
        // none follows. At 0.4, where two keys coincide, the later one (2) is the left one.
        int left, right;
    } cases[] = {{0.1f, -1, 0}, {0.2f, 0, 1}, {0.3f, 0, 1}, {0.4f, 2, 3}, {0.9f, 3, 4}, {1, 4, 4}, {7, 4, 4}};
    for (const auto& [time, left, right] : cases) {
        AnimationCurve::Cache hint;
        // The hint may only speed up the search, so each possible starting index has to lead to
        // the same pair.
        for (hint.index = 0; hint.index < 5; hint.index++) {
            // No key has the index 9, so a result that was not written is noticed.
            int lhs = 9, rhs = 9;
            curve.FindIndexForSampling(hint, time, &lhs, &rhs);
            EXPECT_EQ(std::pair(lhs, rhs), std::pair(left, right)) << time << " from " << hint.index;
        }
    }
}

TEST(AnimationCurve, StepsHoldTheLeftValue) {
    const AnimationCurve curve =
        keyCurve({{0, 1, 0, Keyframe::stepSlope}, {0.5f, 2}, {1, 3, Keyframe::stepSlope, 0}});
    EXPECT_EQ(curve.Evaluate(0.49f), 1);
    EXPECT_EQ(curve.Evaluate(0.99f), 2);
    EXPECT_EQ(curve.Evaluate(1), 3);
}

TEST(AnimationCurve, StaysFiniteAtOddTimesAndKeys) {
    EXPECT_EQ(AnimationCurve().Evaluate(0.5f), 0);
    EXPECT_EQ(keyCurve({{0.5f, 7}}).Evaluate(-3), 7);
    for (const int code : {0, 2, 4}) {
        AnimationCurve curve = keyCurve({{0, 1}, {0.5f, 2}, {0.5f, 3}, {1, 4}});
        // Both keys share one time, so the curve has a length of zero, which repeating or
        // mirroring cannot divide by.
        AnimationCurve instant = keyCurve({{1, 1}, {1, 2}});
        for (AnimationCurve* const each : {&curve, &instant}) {
            each->SetPreInfinity(code);
            each->SetPostInfinity(code);
            for (const float t : {0.5f, 1.0f, -infinity, infinity, nan, 1e30f, -1e30f}) {
                const float value = each->Evaluate(t);
                // The keys lie between 1 and 4. Comparisons with NaN are false, so this rejects
                // NaN as well.
                EXPECT_TRUE(value >= 1 && value <= 4) << t << " gives " << value;
            }
        }
    }
}

TEST(PolynomialCurves, EqualTheKeyCurveAndItsIntegrals) {
    const std::vector<Keyframe> curves[] = {
        {{0.4f, 3}}, {{0, 1, 0, 1}, {1, 0, -3, 0}}, {{0, -1, 0, 6}, {0.4f, 1, 0, -8}, {1, 2}},
        wavy,        {{0.2f, -2}, {0.9f, 3}},
    };
    for (const std::vector<Keyframe>& keys : curves) {
        const AnimationCurve curve = keyCurve(keys);
        OptimizedPolynomialCurve optimized;
        const bool isOptimized = optimized.BuildOptimizedCurve(curve, 2);
        // The optimized form takes two pieces at most. The wavy curve has three segments, and the
        // one from 0.2 to 0.9 also comes to three, as it needs a level piece before its first key
        // and after its last.
        EXPECT_EQ(isOptimized, keys.size() <= 3 && keys.back().time != 0.9f);
        MinMaxOptimizedPolyCurves integrals{optimized, optimized};
        integrals.max.Integrate();
        integrals.min.DoubleIntegrate();
        PolynomialCurve integral;
        ASSERT_TRUE(integral.BuildCurve(curve, 2));
        // Integrating changes a curve in place, so the copy has to be taken first.
        PolynomialCurve doubleIntegral = integral;
        integral.Integrate();
        doubleIntegral.DoubleIntegrate();

        constexpr int steps = 4000;
        // Both integrals are 0 at time 0, so their extremes start there too.
        double sum = 0, doubleSum = 0, lowest = 0, highest = 0;
        for (int i = 0; i < steps; i++) {
            const float t = static_cast<float>(i) / steps;
            const float value = 2 * curve.Evaluate(t);
            if (isOptimized) {
                ASSERT_NEAR(optimized.Evaluate(t), value, 1e-4f) << t;
                ASSERT_NEAR(integrals.max.EvaluateIntegrated(t), sum, 2e-3) << t;
                ASSERT_NEAR(integrals.min.EvaluateDoubleIntegrated(t), doubleSum, 2e-3) << t;
            }
            ASSERT_NEAR(integral.EvaluateIntegrated(t), sum, 2e-3) << t;
            ASSERT_NEAR(doubleIntegral.EvaluateDoubleIntegrated(t), doubleSum, 2e-3) << t;
            // The sums are compared before they grow, so at step i they cover the time up to t.
            // The double sum goes first, because it has to add the single integral as it was at t,
            // without the value of this step.
            doubleSum += sum / steps;
            sum += value / steps;
            lowest = std::min(lowest, sum);
            highest = std::max(highest, sum);
        }
        const engine::Vec2 range = integral.FindMinMaxIntegrated();
        EXPECT_NEAR(range.x, lowest, 2e-3);
        EXPECT_NEAR(range.y, highest, 2e-3);
        if (isOptimized) {
            EXPECT_NEAR(integrals.max.FindMinMaxIntegrated().x, lowest, 2e-3);
            EXPECT_NEAR(integrals.max.FindMinMaxIntegrated().y, highest, 2e-3);
        }
    }
}

// Eight pieces fit. Nine even keys from 0 to 1 make eight segments and ten make nine. Eight keys
// from 0.1 to 0.9 make only seven, but the level pieces at both ends bring them to nine.
TEST(PolynomialCurve, LeavesOutACurveOfTooManySegments) {
    const auto evenKeys = [](int count, float first, float last) {
        std::vector<Keyframe> keys;
        for (int i = 0; i < count; i++)
            keys.push_back(
                {first + (last - first) * static_cast<float>(i) / static_cast<float>(count - 1), 1});
        return keyCurve(keys);
    };
    EXPECT_TRUE(PolynomialCurve().BuildCurve(evenKeys(9, 0, 1), 1));
    for (const AnimationCurve& curve : {evenKeys(10, 0, 1), evenKeys(8, 0.1f, 0.9f), evenKeys(1000, 0, 1)}) {
        PolynomialCurve polynomial;
        EXPECT_FALSE(polynomial.BuildCurve(curve, 1));
        // A curve that could not be built must still be usable, and counts as zero.
        polynomial.Integrate();
        EXPECT_EQ(polynomial.FindMinMaxIntegrated(), engine::Vec2(0, 0));
    }
}

// Besides three separate roots, the cases have a triple root, (x - 1)^3, and leading zeros that
// reduce the equation to a quadratic, a linear or a constant one.
TEST(CubicPolynomial, FindsAllRealRoots) {
    const struct {
        double a, b, c, d;
        std::vector<float> roots;
    } cases[] = {
        {1, 0, -1, 0, {-1, 0, 1}}, {2, -12, 22, -12, {1, 2, 3}}, {1, 0, 0, 1, {-1}}, {1, -3, 3, -1, {1}},
        {0, 1, 0, -1, {-1, 1}},    {0, 0, 2, -1, {0.5f}},        {0, 0, 0, 5, {}},   {0, 1, 0, 1, {}},
    };
    for (const auto& [a, b, c, d, expected] : cases) {
        float found[3];
        std::vector<float> roots(found, found + CubicPolynomialRootsGeneric(found, a, b, c, d));
        std::sort(roots.begin(), roots.end());
        // A multiple root may be reported several times. Only equal neighbours are removed, which
        // is why the roots are sorted first.
        roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
        ASSERT_EQ(roots.size(), expected.size()) << a << " " << b << " " << c << " " << d;
        for (size_t i = 0; i < roots.size(); i++)
            EXPECT_NEAR(roots[i], expected[i], 1e-5f);
    }
}

TEST(MinMaxCurve, EvaluatesByState) {
    EXPECT_EQ(Evaluate(MinMaxCurve(), 0.3f, 0.6f), 1);
    const std::vector<Keyframe> rising = {{0, 0, 0, 1}, {1, 1, 1, 0}};
    const std::vector<Keyframe> level = {{0, 3}, {1, 3}};
    const std::vector<Keyframe> late = {{0.2f, 3}, {1, 3}};  // has no polynomial form
    const struct {
        MinMaxCurve curve;
        // These are the results for the random numbers 0 and 1, so the first can be the larger
        // one. With a scalar of 2, the level curve gives 3 * 2 = 6 at 0 and the rising one 0.25 *
        // 2 = 0.5 at 1.
        float lowest, highest;  // at the time 0.25
    } cases[] = {
        {minMaxCurve(MinMaxCurve::constant, 2, rising), 2, 2},
        {minMaxCurve(MinMaxCurve::curve, 2, rising, level), 0.5f, 0.5f},
        {minMaxCurve(MinMaxCurve::randomBetweenCurves, 2, rising, level), 6, 0.5f},
        {minMaxCurve(MinMaxCurve::randomBetweenCurves, 2, rising, late), 6, 0.5f},
        {minMaxCurve(MinMaxCurve::randomBetweenConstants, 0.5f, {{0, 2}}, {{0, 4}}), 2, 1},
        {minMaxCurve(MinMaxCurve::randomBetweenConstants, 1, {}), 0, 0},
    };
    for (const auto& [curve, lowest, highest] : cases) {
        EXPECT_FLOAT_EQ(Evaluate(curve, 0.25f, 0), lowest);
        EXPECT_FLOAT_EQ(Evaluate(curve, 0.25f, 1), highest);
        EXPECT_FLOAT_EQ(Evaluate(curve, 0.25f, 0.5f), (lowest + highest) / 2);
    }
}

TEST(MinMaxCurve, HoldsItsEndsOutsideTheCycle) {
    const MinMaxCurve curve = straight(2, 5);
    EXPECT_EQ(Evaluate(curve, 7, 1), 5);
    EXPECT_EQ(Evaluate(curve, infinity, 1), 5);
    EXPECT_EQ(Evaluate(curve, -infinity, 1), 2);
    // NaN is neither before nor after the cycle, and is expected to count as its start.
    EXPECT_EQ(Evaluate(curve, nan, 1), 2);
}

TEST(MinMaxCurve, EstimatesItsRange) {
    const std::vector<Keyframe> overshooting = {{0, 0, 0, 6}, {1, 1}};
    float highest = 0;
    for (int i = 0; i < 1000; i++)
        highest = std::max(highest, keyCurve(overshooting).Evaluate(static_cast<float>(i) / 1000));
    const engine::Vec2 range = minMaxCurve(MinMaxCurve::curve, 1, overshooting).FindMinMax();
    EXPECT_EQ(range.x, 0);
    EXPECT_NEAR(range.y, highest, 1e-4f);
    // The keys alone would suggest a maximum of 1. Arriving flat at the last key, the curve is
    // 4t^3 - 9t^2 + 6t, which peaks at 1.25 in the middle.
    EXPECT_GT(range.y, 1.05f);

    EXPECT_EQ(MinMaxCurve().FindMinMax(), engine::Vec2(1, 1));
    EXPECT_EQ(between(2, 6).FindMinMax(), engine::Vec2(2, 6));
}

}  // namespace
}  // namespace OPX
