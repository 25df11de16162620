/*
 * Checks the easing curves as plain functions and then the actions that use them. One test walks
 * through a table with a sample of each curve and also asks for the exact ends, another passes
 * rates and periods that make no sense. The action tests run an ease on a node in frames of fixed
 * length and look at where the node is.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

struct Curve {
    const char* name;
    // Being a plain function pointer, this also takes a lambda without captures, which is how
    // curves with further parameters get into the table with those parameters fixed.
    float (*function)(float);
    float at;
    float value;
};

// The curves named InOut are sampled at 0.25 or 0.75, because they all pass through 0.5 in the
// middle, where a wrong shape would not show. For example quadraticInOut gives 2 * 0.25 * 0.25 =
// 0.125. Values of the back and elastic curves may lie below 0 or above 1.
constexpr Curve curves[] = {
    {"sineIn", tween::sineIn, 0.5f, 0.292893f},
    {"sineOut", tween::sineOut, 0.5f, 0.707107f},
    {"sineInOut", tween::sineInOut, 0.25f, 0.146447f},
    {"quadraticIn", tween::quadraticIn, 0.25f, 0.0625f},
    {"quadraticOut", tween::quadraticOut, 0.25f, 0.4375f},
    {"quadraticInOut", tween::quadraticInOut, 0.25f, 0.125f},
    {"cubicIn", tween::cubicIn, 0.5f, 0.125f},
    {"cubicOut", tween::cubicOut, 0.5f, 0.875f},
    {"cubicInOut", tween::cubicInOut, 0.25f, 0.0625f},
    {"quarticIn", tween::quarticIn, 0.5f, 0.0625f},
    {"quarticOut", tween::quarticOut, 0.5f, 0.9375f},
    {"quarticInOut", tween::quarticInOut, 0.75f, 0.96875f},
    {"quinticIn", tween::quinticIn, 0.5f, 0.03125f},
    {"quinticOut", tween::quinticOut, 0.5f, 0.96875f},
    {"quinticInOut", tween::quinticInOut, 0.25f, 0.015625f},
    {"exponentialIn", tween::exponentialIn, 0.5f, 0.03125f},
    {"exponentialOut", tween::exponentialOut, 0.5f, 0.96875f},
    {"exponentialInOut", tween::exponentialInOut, 0.25f, 0.015625f},
    {"circleIn", tween::circleIn, 0.5f, 0.133975f},
    {"circleOut", tween::circleOut, 0.5f, 0.866025f},
    {"circleInOut", tween::circleInOut, 0.25f, 0.066987f},
    {"backIn", tween::backIn, 0.5f, -0.087698f},
    {"backOut", tween::backOut, 0.5f, 1.087698f},
    {"backInOut", tween::backInOut, 0.25f, -0.099682f},
    {"bounceIn", tween::bounceIn, 0.5f, 0.234375f},
    {"bounceOut", tween::bounceOut, 0.5f, 0.765625f},
    {"bounceInOut", tween::bounceInOut, 0.25f, 0.117188f},
    {"easeIn", [](float t) { return tween::easeIn(t, 3); }, 0.5f, 0.125f},
    {"easeOut", [](float t) { return tween::easeOut(t, 2); }, 0.5f, 0.707107f},
    {"easeInOut", [](float t) { return tween::easeInOut(t, 2); }, 0.75f, 0.875f},
    {"elasticIn", [](float t) { return tween::elasticIn(t, 0.3f); }, 0.5f, -0.015625f},
    {"elasticOut", [](float t) { return tween::elasticOut(t, 0.3f); }, 0.5f, 1.015625f},
    {"elasticInOut", [](float t) { return tween::elasticInOut(t, 0.3f); }, 0.25f, -0.007813f},
    {"bezierByTime", [](float t) { return tween::bezierByTime(0.25f, 0.1f, 0.25f, 1, t); }, 0.5f, 0.802403f},
    // Here x(t) is only quadratic, which the formula for cubic equations cannot solve.
    {"square bezierByTime", [](float t) { return tween::bezierByTime(0, 0.2f, 1 / 3.0f, 0.9f, t); }, 0.5f,
     0.785355f},
};

TEST(EaseTest, EveryCurveHasItsShapeAndItsExactEnds) {
    for (const Curve& curve : curves) {
        SCOPED_TRACE(curve.name);
        // The ends are compared without tolerance, so that an action stops exactly on its target.
        // Some formulas miss them by themselves: 2^(10 * (t - 1)) is about 0.001 at t = 0, not 0.
        EXPECT_EQ(curve.function(0), 0);
        EXPECT_EQ(curve.function(1), 1);
        EXPECT_NEAR(curve.function(curve.at), curve.value, 1e-5);
    }
}

TEST(EaseTest, UnusableRatesAndPeriodsGiveTheUsualCurve) {
    using Parametric = float (*)(float, float);
    constexpr Parametric rated[] = {tween::easeIn, tween::easeOut, tween::easeInOut};
    constexpr Parametric elastic[] = {tween::elasticIn, tween::elasticOut, tween::elasticInOut};
    // NaN needs its own case, since it compares false with everything and would slip through a
    // check such as rate <= 0. The fallbacks are a rate of 2 and a period of 0.3.
    for (const float unusable : {0.0f, -1.0f, std::numeric_limits<float>::quiet_NaN()}) {
        for (const Parametric curve : rated)
            EXPECT_EQ(curve(0.3f, unusable), curve(0.3f, 2));
        for (const Parametric curve : elastic)
            EXPECT_EQ(curve(0.3f, unusable), curve(0.3f, 0.3f));
    }
}

class EaseActionTest : public EngineTest {};

TEST_F(EaseActionTest, BendsTheInnerActionAndEndsWithIt) {
    Node* node = Node::create();
    scene->addChild(node);
    node->runAction(EaseQuadraticIn::create(MoveTo::create(1, {100, 0})));
    // Two steps make half of the action's second, and 0.5 * 0.5 = 0.25 of the 100 points gives 25.
    step(2, 0.25f);
    EXPECT_FLOAT_EQ(node->getPositionX(), 25);
    step(2, 0.25f);
    // After four steps the second is over: the position is exact, and the ease has been removed
    // together with its inner action.
    EXPECT_EQ(node->getPositionX(), 100);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0u);
}

TEST_F(EaseActionTest, WithoutAnInnerActionThereIsNoEase) {
    // Nothing to bend means no object, so a caller has to expect null from create.
    EXPECT_EQ(EaseSineIn::create(nullptr), nullptr);
    EXPECT_EQ(EaseElasticOut::create(nullptr, 0.3f), nullptr);
}

}  // namespace
}  // namespace engine
